#include "engine/draw/breaks.h"

#include "engine/app.h"
#include "engine/codec.h"
#include "engine/draw/letters.h"

#include <algorithm>
#include <sstream>
#include <thai/thbrk.h>

namespace eng {
namespace {

bool isOneOf(std::uint32_t letter, std::u32string_view all) { return all.find(letter) != all.npos; }

bool isWide(std::uint32_t c) { return (c >= 0x2E80 && c < 0xFE00) || (c >= 0xFF00 && c < 0xFFF0); }
bool isDigit(std::uint32_t c) { return c >= '0' && c <= '9'; }
bool opens(std::uint32_t c) { return isOneOf(c, U"（《〈「『【〔“‘([{第"); }
bool repeats(char old) { return old == '\xE6' || old == '\xCF'; }  // ๆ and ฯ belong to the word before them
bool staysWithLast(std::uint32_t c) { return isOneOf(c, U"，。！？：；）％、》〉」』】〕”’…—·)]}%!?.,:;ๆฯ"); }

}

struct Breaks::Words {
    ThBrk* list{th_brk_new(nullptr)};

    ~Words() {
        if (list) th_brk_delete(list);
    }
};

Breaks::Breaks() = default;
Breaks::~Breaks() = default;

const std::vector<std::string>& Breaks::wholeWords() {
    if (!whole_) {
        whole_.emplace();
        std::istringstream file(readFile(App::current().setup().assets + "/WholeWords.txt").value_or(""));
        for (std::string word; file >> word; whole_->push_back(word)) std::ranges::replace(word, '_', ' ');
    }
    return *whole_;
}

bool Breaks::between(std::uint32_t letter, std::uint32_t next) {
    if (staysWithLast(next)) return false;
    if (letter == ' ' || letter == 0x200B) return true;
    if (letter == '-') return !isDigit(next) && next != ' ';
    if (opens(letter)) return false;
    if (isWide(letter)) return true;
    return isWide(next) && !isDigit(letter);  // 3天 is one thing
}

std::size_t Breaks::whole(std::string_view text, std::size_t end) {
    constexpr std::size_t longest = 24;  // bytes
    const std::size_t first = end > longest ? end - longest : 0;
    const auto around = text.substr(first, 2 * longest);
    std::size_t torn = end;  // where the word begins that this end would tear
    for (const std::string& word : wholeWords())
        for (auto at = around.find(word); at != around.npos && first + at < torn; at = around.find(word, at + 1))
            if (first + at + word.size() > end) torn = first + at;
    if (torn == end) return end;

    std::size_t before = 0;
    std::uint32_t last = 0;
    for (std::size_t at = 0; at <= torn;) {
        const std::size_t begin = at;
        const auto code = nextGlyph(text, at).code;
        if (last && between(last, code)) before = begin;
        last = code;
    }
    return before;
}

std::size_t Breaks::thai(std::string_view text, std::size_t most) {
    if (!words_) {
        words_ = std::make_unique<Words>();
        if (!words_->list) log(Level::Error, "there is no list of Thai words: lines break between any letters");
    }
    // Each letter takes three bytes, and one in the old code that the list is written in.
    constexpr std::size_t bytes = 3;
    std::string old;
    for (std::size_t at = 0; at + bytes <= text.size(); at += bytes) {
        const std::uint32_t c = (text[at] & 0x0Fu) << 12 | (text[at + 1] & 0x3Fu) << 6 | (text[at + 2] & 0x3Fu);
        if (!isThai(c)) break;
        old += static_cast<char>(c - 0xE00 + 0xA0);
    }
    std::vector<int> ends(old.size());
    const int count = words_->list ? th_brk_find_breaks(words_->list, reinterpret_cast<const thchar_t*>(old.c_str()),
                                                        ends.data(), ends.size())
                                   : 0;
    std::vector<bool> isWithin(old.size());  // a word that the list doesn't know
    for (const std::string& word : wholeWords())
        for (auto at = text.find(word); at != text.npos && at < old.size() * bytes; at = text.find(word, at + 1))
            std::fill_n(isWithin.begin() + std::ptrdiff_t(at / bytes) + 1,
                        std::min(word.size() / bytes, old.size() - at / bytes) - 1, true);
    std::size_t last = 0;
    for (int i = 0; i < count; i++)
        if (const auto end = std::size_t(ends[std::size_t(i)]);
            end * bytes <= most && end < old.size() && !isWithin[end] && !repeats(old[end]))
            last = end * bytes;
    return last;
}

}
