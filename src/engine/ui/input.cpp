#include "engine/ui/input.h"

#include "engine/device/input.h"
#include "engine/ui/root.h"

#include <cmath>

namespace eng::ui {
namespace {
constexpr Word<TextInput> words[]{
    {"prompt", [](TextInput& t, std::string_view v) { t.prompt = ins<Ui>().translated(v); }},
    {"max", [](TextInput& t, std::string_view v) { t.maxLength = parseInt(v); }},
};

bool continues(char byte) { return (byte & 0xC0) == 0x80; }  // a letter of UTF-8 that began before it

std::size_t letterAfter(std::string_view text, std::size_t at) {
    if (at < text.size()) at++;
    while (at < text.size() && continues(text[at])) at++;
    return at;
}

std::size_t letterBefore(std::string_view text, std::size_t at) {
    if (at > 0) at--;
    while (at > 0 && continues(text[at])) at--;
    return at;
}

int utf16Length(std::string_view text) {
    int units = 0;
    for (char byte : text) units += continues(byte) ? 0 : static_cast<unsigned char>(byte) >= 0xF0 ? 2 : 1;
    return units;
}
}

bool TextInput::read(std::string_view word, std::string_view value) {
    return readWord(*this, words, word, value) || Text::read(word, value);
}

void TextInput::reset() {
    changed.clear();
    clearWords(*this, words);
    Text::reset();
}

// ---- Writing ----

bool TextInput::writing() const { return ins<Keyboard>().into.get() == this; }

int TextInput::length() const { return utf16Length(text); }

void TextInput::write(std::string_view typed) {
    const auto before = text;
    cursor_ = std::min(cursor_, text.size());
    for (std::size_t next = 0; !typed.empty(); typed.remove_prefix(next)) {
        next = letterAfter(typed, 0);
        const auto letter = typed.substr(0, next);
        if (letter == "\b") {
            const auto from = letterBefore(text, cursor_);
            text.erase(from, cursor_ - from);
            cursor_ = from;
        } else if (letter == "\n" && height < 2 * ins<Painter>().lineHeight(style())) {
            ins<Keyboard>().into = {};  // there is only one line
        } else if (maxLength <= 0 || utf16Length(text) + utf16Length(letter) <= maxLength) {
            text.insert(cursor_, letter);
            cursor_ += letter.size();
        }
    }
    if (text != before) changed();
}

void TextInput::moveCursor(int letters) {
    cursor_ = std::min(cursor_, text.size());
    for (; letters > 0; letters--) cursor_ = letterAfter(text, cursor_);
    for (; letters < 0; letters++) cursor_ = letterBefore(text, cursor_);
}

void TextInput::takeNext() {
    cursor_ = std::min(cursor_, text.size());
    if (cursor_ == text.size()) return;
    text.erase(cursor_, letterAfter(text, cursor_) - cursor_);
    changed();
}

void Keyboard::uiInput() {
    auto& input = ins<Input>();
    if (input.pressed && into && !into->hit(into->fromRoot(ins<Ui>().root().fromScreen(input.at)))) into = {};
    if (into && !into->inside(ins<Ui>().root())) into = {};
    if (into && !input.typed.empty()) into->write(input.typed);
    if (into && input.keyPressed("Left")) into->moveCursor(-1);
    if (into && input.keyPressed("Right")) into->moveCursor(1);
    if (into && input.keyPressed("Home")) into->moveCursor(-into->length());
    if (into && input.keyPressed("End")) into->moveCursor(into->length());
    if (into && input.keyPressed("Delete")) into->takeNext();
    if (input.writing() != static_cast<bool>(into)) input.showKeyboard(static_cast<bool>(into));
}

// ---- Seeing ----

// The lines as Text sets them.
std::vector<TextInput::Row> TextInput::rows() const {
    auto& painter = ins<Painter>();
    const auto style = this->style();
    std::vector<std::string_view> lines{text};
    if (!shrink) lines = painter.wrap(text, style, width);
    if (lines.empty()) lines.push_back(std::string_view(text).substr(0, 0));
    std::vector<Row> rows;
    float widest = 1;
    for (auto line : lines) widest = std::max(widest, painter.width(line, style));
    const float scale = shrink ? std::min(1.f, width / widest) : 1, height = painter.lineHeight(style) * scale;
    float y = (this->height - height * static_cast<float>(lines.size())) * alignY;
    for (auto line : lines) {
        const auto begin = static_cast<std::size_t>(line.data() - text.data());
        rows.push_back({begin, begin + line.size(), {(width - painter.width(line, style) * scale) * alignX, y}, scale});
        y += height;
    }
    return rows;
}

void TextInput::draw(Painter& painter) {
    const bool isLong = !text.empty() && lettering().place.height > height;  // then its end is seen
    read("valign", isLong ? "bottom" : written("valign"));
    const auto before = painter.state;
    if (text.empty()) painter.state.alpha *= .5f;
    drawText(painter, text.empty() ? prompt : text);
    painter.state = before;

    const auto& time = ins<Time>();
    if (!writing() || std::fmod(time.realNow, 1.0) > .5) return;
    const auto at = std::min(cursor_, text.size());
    Row row;
    for (auto& next : rows())
        if (next.begin <= at) row = next;
    const auto style = this->style();
    const float x =
        row.at.x + painter.width(std::string_view(text).substr(row.begin, at - row.begin), style) * row.scale;
    const float height = painter.lineHeight(style) * row.scale;
    painter.line({x, row.at.y + height * .1f}, {x, row.at.y + height * .9f}, 3, colour);
}

// The cursor goes between the two letters that lie nearest.
void TextInput::clicked(Touch& touch) {
    Text::clicked(touch);
    ins<Keyboard>().into = *this;
    auto& painter = ins<Painter>();
    const auto style = this->style();
    const Vec2 finger = fromRoot(touch.at);
    Row row;
    for (auto& next : rows())
        if (next.begin == 0 || next.at.y <= finger.y) row = next;
    cursor_ = row.begin;
    const auto line = std::string_view(text).substr(row.begin, row.end - row.begin);
    for (std::size_t from = 0, to = 0; from < line.size(); from = to) {
        to = letterAfter(line, from);
        const float middle =
            (painter.width(line.substr(0, from), style) + painter.width(line.substr(0, to), style)) / 2;
        if (finger.x > row.at.x + middle * row.scale) cursor_ = row.begin + to;
    }
}
}
