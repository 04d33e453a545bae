#include "engine/draw/letters.h"

#include "engine/app.h"
#include "engine/assets.h"
#include "engine/text.h"

#include <cmath>
#include <fcntl.h>
#include <filesystem>
#include <iterator>
#include <SDL_ttf.h>
#include <sstream>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace eng {
namespace {

constexpr int emojiSize = 109;    // the only size that the colour font has
constexpr int measureSize = 200;  // large, so that whole pixels are exact enough
constexpr auto emojiFile = "NotoColorEmoji.ttf";
constexpr auto usualFiles = "DejaVuSans.ttf wqy-microhei.ttc Loma.ttf";

std::uint32_t decode(std::string_view text, std::size_t& at) {
    const auto byte = [&](std::size_t i) { return i < text.size() ? std::uint8_t(text[i]) : 0u; };
    const std::uint32_t first = byte(at++);
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    std::uint32_t code = more ? first & (0x3F >> more) : first;
    for (int i = 0; i < more && (byte(at) & 0xC0) == 0x80; i++) code = code << 6 | (byte(at++) & 0x3F);
    return code;
}

bool isMark(std::uint32_t c) {
    return (c >= 0x300 && c < 0x370) || c == 0xE31 || (c >= 0xE33 && c <= 0xE3A) || (c >= 0xE47 && c <= 0xE4E) ||
           (c >= 0x20D0 && c < 0x2100) || (c >= 0xFE00 && c < 0xFE10) || (c >= 0x1F3FB && c <= 0x1F3FF);
}

bool isFlagLetter(std::uint32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; }

// Without letters from beyond western Europe; signs and emoji are none.
bool isPlain(std::string_view text) {
    for (std::size_t at = 0; at < text.size();) {
        if (std::uint8_t(text[at]) < 0xC4) {  // or the rest of a letter
            at++;
            continue;
        }
        const std::uint32_t c = decode(text, at);
        if (c < 0x2000 || (c >= 0x2E80 && c < 0xFE00)) return false;
    }
    return true;
}

std::span<std::byte> mapped(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return {};
    struct stat about {};
    const auto size = fstat(file, &about) == 0 ? std::size_t(about.st_size) : 0;
    void* memory = size ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    close(file);
    return memory == MAP_FAILED ? std::span<std::byte>{} : std::span(static_cast<std::byte*>(memory), size);
}

std::string findFontFile(const std::string& name) {
    std::error_code none;
    for (auto folder : {"/usr/share/fonts", "/usr/local/share/fonts", "/system/fonts"})
        for (std::filesystem::recursive_directory_iterator i(folder, none), end; i != end; i.increment(none))
            if (i->path().filename() == name) return i->path().string();
    return {};
}

}

Letters::Face::~Face() {
    if (font) TTF_CloseFont(font);
    if (!file.empty()) munmap(file.data(), file.size());
}

void Letters::Face::use(int wanted, int outline) {
    if (emoji) return;
    if (size != wanted) TTF_SetFontSize(font, size = wanted);
    if (TTF_GetFontOutline(font) != outline) TTF_SetFontOutline(font, outline);
}

Glyph nextGlyph(std::string_view text, std::size_t& at) {
    const std::size_t start = at;
    const std::uint32_t code = decode(text, at);
    const std::size_t afterFirst = at;
    for (bool joined = false; at < text.size();) {
        std::size_t next = at;
        const std::uint32_t c = decode(text, next);
        const bool flag = isFlagLetter(c) && isFlagLetter(code) && at == afterFirst;
        if (!joined && !flag && !isMark(c) && c != 0x200D) break;
        joined = c == 0x200D;
        at = next;
    }
    return {text.substr(start, at - start), code, at == afterFirst};
}

Letters::~Letters() {
    const bool opened = !faces_.empty();
    faces_.clear();
    if (opened) TTF_Quit();
}

int Letters::font(std::string_view name, std::string_view text) {
    auto& known = ins<Fonts>();
    if (name.empty()) name = known.standard;
    if (name == "title") name = known.title;
    auto found = std::ranges::find(fonts_, name, &Font::name);
    if (found == fonts_.end()) {
        const auto font = known.files.find(name);
        if (font == known.files.end() && name != "main") log(Level::Error, "no such font: " + std::string(name));
        const auto [files, plain] = font == known.files.end() ? FontFiles{usualFiles, ""} : font->second;
        const auto add = [this](std::string name, const std::string& files) {
            std::istringstream list(files);
            fonts_.push_back({std::move(name), {std::istream_iterator<std::string>(list), {}}});
        };
        if (!plain.empty()) add({}, plain + ' ' + files);
        add(std::string(name), files);
        found = fonts_.end() - 1;
        if (!plain.empty()) found->plain = int(fonts_.size()) - 2;
    }
    return found->plain >= 0 && isPlain(text) ? found->plain : int(found - fonts_.begin());
}

Letters::Face* Letters::face(const std::string& entry) {
    if (auto known = faces_.find(entry); known != faces_.end()) return known->second.get();
    if (faces_.empty()) TTF_Init();
    const auto plus = std::min(entry.find('+'), entry.size());  // "Loma-Bold.ttf+4": 4 % fatter
    const auto file = entry.substr(0, plus);
    auto face = std::make_unique<Face>();
    if (plus < entry.size()) face->fat = float(parseReal(std::string_view(entry).substr(plus + 1))) / 100;
    face->emoji = file == emojiFile;
    face->size = face->emoji ? emojiSize : measureSize;
    face->file = mapped(findFontFile(file));
    if (!face->file.empty())
        face->font = TTF_OpenFontRW(SDL_RWFromConstMem(face->file.data(), int(face->file.size())), 1, face->size);
    if (!face->font)
        log(Level::Error, "cannot open the font " + file);
    else if (!face->emoji)
        TTF_SetFontHinting(face->font, TTF_HINTING_LIGHT);
    if (!face->font) face.reset();
    return (faces_[entry] = std::move(face)).get();
}

std::uint64_t Letters::key(int font, const Glyph& g) {
    std::uint64_t code = g.code;
    if (!g.single) {
        auto joined = joined_.find(g.text);
        if (joined == joined_.end()) joined = joined_.emplace(g.text, 0x200000 + joined_.size()).first;
        code = joined->second;
    }
    return code << 8 | std::uint64_t(font);
}

std::uint64_t Letters::key(int font, const Glyph& g, int size, int outline) {
    return key(font, g) << 20 | std::uint64_t(size) << 8 | std::uint64_t(outline);
}

const Letters::Measure& Letters::measure(int font, const Glyph& g) {
    const auto [found, added] = measures_.try_emplace(key(font, g));
    Measure& m = found->second;
    if (!added) return m;

    // Text fonts have some emoji as plain signs, so these are looked for in the colour font first. A file is opened
    // when the ones before it lack a letter.
    const bool coloured = g.code >= 0x1F000 || g.text.find("\uFE0F") != std::string_view::npos;
    std::vector<std::string> files = fonts_[std::size_t(font)].files;
    files.insert(coloured ? files.begin() : files.end(), emojiFile);
    for (const std::string& file : files)
        if (Face* f = face(file); f && TTF_GlyphIsProvided32(f->font, g.code)) {
            m.face = f;
            break;
        }
    if (!m.face) m.face = face(files.front());
    if (!m.face) return m;

    m.emoji = m.face->emoji;
    m.face->use(measureSize, 0);
    for (std::size_t at = 0; at < g.text.size();) {
        int advance = 0;
        TTF_GlyphMetrics32(m.face->font, decode(g.text, at), nullptr, nullptr, nullptr, nullptr, &advance);
        m.advance += float(advance) / float(m.face->size);
        if (m.emoji) break;  // joined ones stand in one place
    }
    m.advance += m.face->fat;
    return m;
}

float Letters::advance(int font, const Glyph& g) { return measure(font, g).advance; }

Pixels Letters::emoji(std::string_view text) {
    Face* f = face(emojiFile);
    if (!f) return {};
    return Pixels::from(TTF_RenderUTF8_Blended(f->font, std::string(text).c_str(), {255, 255, 255, 255}), true);
}

const Letter& Letters::letter(int font, const Glyph& g, int size, int outline) {
    const auto [known, isNew] = letters_.try_emplace(key(font, g, size, outline));
    Letter& l = known->second;
    if (!isNew && (!l.patch || atlas_.has(l.patch))) return l;
    const Atlas::Making making(atlas_);
    return l = draw(measure(font, g), g, size, outline);
}

bool Letters::has(int font, std::string_view line, int size, int outline) {
    for (std::size_t at = 0; at < line.size();) {
        const Glyph g = nextGlyph(line, at);
        if (g.code < ' ') continue;
        const auto known = letters_.find(key(font, g, size, outline));
        if (known == letters_.end() || (known->second.patch && !atlas_.has(known->second.patch))) return false;
    }
    return true;
}

void Letters::tidy() {
    std::erase_if(letters_, [](auto& letter) { return letter.second.patch && !letter.second.patch->sheet; });
}

Letter Letters::draw(const Measure& m, const Glyph& g, int size, int outline) {
    Letter result{.advance = m.advance, .emoji = m.emoji};
    if (!m.face || g.code <= ' ' || g.code == 0xA0) return result;
    if (m.emoji) {
        if (outline) return result;
        const Pixels large = emoji(g.text);
        if (!large.size.x) return result;
        const float scale = 1.15f * float(size) / float(std::max(large.size.x, large.size.y));
        const Int2 to{std::max(1, int(std::lround(float(large.size.x) * scale))),
                      std::max(1, int(std::lround(float(large.size.y) * scale)))};
        result.patch = atlas_.add(large.scaled(to));
        result.left = std::round((m.advance * float(size) - float(to.x)) / 2);
        result.top = -std::round(float(size) * .37f + float(to.y) / 2);
        result.width = float(to.x), result.height = float(to.y);
        return result;
    }

    const std::string text(g.text);
    const auto drawn = [&](int width, Area& area) {
        m.face->use(size, width);
        Pixels p = Pixels::from(TTF_RenderUTF8_Blended(m.face->font, text.c_str(), {255, 255, 255, 255}));
        area = inked(p);
        return p;
    };
    Area letter;
    Pixels pixels = drawn(0, letter);
    if (!letter.width) return result;
    int before = 0;
    TTF_GlyphMetrics32(m.face->font, g.code, &before, nullptr, nullptr, nullptr, nullptr);
    result.left = float(letter.x + std::min(0, before));
    result.top = float(letter.y - TTF_FontAscent(m.face->font));
    const float fat = m.face->fat * float(size);
    if (outline || fat > 0) {
        const Area inner = letter;
        if (outline)
            pixels = drawn(outline + int(std::lround(fat)), letter);
        else
            letter = inked(pixels = pixels.contoured(fat, 0xFFFFFFFF));
        result.left -= std::floor((float(letter.width - inner.width) - fat) / 2);
        result.top -= std::floor(float(letter.height - inner.height) / 2);
    }
    result.patch = atlas_.add(pixels.framed(letter));
    result.left--, result.top--;
    result.width = float(letter.width + 2), result.height = float(letter.height + 2);
    return result;
}

}
