#include "engine/ui/markup.h"
#include "engine/ui/root.h"

namespace eng::ui {
namespace {
constexpr float leastLetters = 22;  // units on the screen: smaller ones can't be read on a phone

float readAlign(std::string_view value) {
    if (value == "center" || value == "middle") return .5f;
    return value == "right" || value == "bottom" ? 1.f : 0.f;
}

constexpr Word<Text> words[]{
    {"text", [](Text& t, std::string_view v) { t.text = ins<Ui>().translated(v); }},
    {"font",
     [](Text& t, std::string_view v) {  // "title 36", "title" or "36"
         const auto blank = v.rfind(' ');
         const auto last = v.substr(blank == v.npos ? 0 : blank + 1);
         const float size = readNumber(last, 0);
         t.fontSize = size > 0 ? size : 36;
         t.font = size > 0 ? v.substr(0, blank == v.npos ? 0 : blank) : v;
     }},
    {"colour",
     [](Text& t, std::string_view v) {
         const auto comma = v.find(',');
         t.colour = readColour(v.substr(0, comma), {});
         t.bottom.reset();
         if (comma != v.npos) t.bottom = readColour(v.substr(comma + 1), {});
     }},
    {"stroke",
     [](Text& t, std::string_view v) {
         const auto blank = v.find(' ');
         t.stroke = readColour(v.substr(0, blank), {0, 0, 0, 0});
         const auto second = blank == v.npos ? blank : v.find(' ', blank + 1);
         t.strokeWidth = blank == v.npos ? 2 : readNumber(v.substr(blank + 1, second - blank - 1), 2);
         t.strokeDrop = second == v.npos ? 0 : readNumber(v.substr(second + 1), 0);
     }},
    {"align", [](Text& t, std::string_view v) { t.alignX = readAlign(v); }},
    {"valign", [](Text& t, std::string_view v) { t.alignY = readAlign(v); }},
    {"markup", [](Text& t, std::string_view v) { t.markup = readYes(v, false); }},
    {"fit", [](Text& t, std::string_view v) { t.shrink = v == "shrink"; }},
};

// "{NAME=default}" gives way to the variable of that name.
std::string filled(std::string_view text, const std::vector<std::pair<std::string, std::string>>& vars) {
    std::string result;
    while (!text.empty()) {
        const auto open = std::min(text.find('{'), text.size());
        result += text.substr(0, open);
        text.remove_prefix(open);
        const auto close = text.find('}'), equals = text.find('=');
        if (close == text.npos || equals > close) {
            if (!text.empty()) result += '{', text.remove_prefix(1);
            continue;
        }
        const auto var =
            std::ranges::find(vars, text.substr(1, equals - 1), &std::pair<std::string, std::string>::first);
        result += var != vars.end() ? std::string_view(var->second) : text.substr(equals + 1, close - equals - 1);
        text.remove_prefix(close + 1);
    }
    return result;
}

// Only texts of our own have variables: a player's name may hold any braces.
std::string shownLetters(const Text& node, std::string_view text,
                         const std::vector<std::pair<std::string, std::string>>& vars) {
    const bool isOurs =
        !vars.empty() || (text.find('{') != text.npos && ins<Ui>().translated(node.written("text")) == text);
    return isOurs ? filled(text, vars) : std::string(text);
}

float pictureExtent(std::string_view written, int pixels, float otherwise) {
    if (written.empty()) return otherwise;
    const float value = readNumber(written, otherwise);
    return written.ends_with('%') ? value / 100 * static_cast<float>(pixels) : value;
}
}

// The text as it is set in lines, kept until something that it was made from changes.
struct Text::Set {
    struct Piece {
        std::string text;
        PicturePtr picture;
        TextLook look;
        Vec2 at, size;  // from its line's left end
    };
    struct Line {
        std::size_t end{};  // of its pieces
        float width{}, align{};
    };
    struct Source {
        std::string text, font;
        TextLook look;
        Vec2 room;         // infinite where it may take what it needs
        bool isOneLine{};  // rather than several, as long as it can be read well
        bool markup{}, yields{};
        float least{};  // no letters become smaller
    } source;
    std::vector<Piece> pieces;
    std::vector<Line> lines;
    Vec2 size;        // before it is scaled
    float scale{1};   // that it needs to stand in its room
    float natural{};  // the width that it would like to have

    explicit Set(Source from) : source(std::move(from)) {
        lay(source.isOneLine ? INFINITY : source.room.x);
        natural = size.x;
        if (!source.yields)
            scale = source.isOneLine ? asLine() : 1;
        else if (!fits() || source.look.size < source.least)
            yield();
        else
            balance(source.look.align == .5f ? half : aWord);
    }

    // Whether it would be set alike in another room.
    bool suits(Vec2 room) const {
        return room == source.room ||
               (source.isOneLine && scale == 1 && lines.size() < 2 && size.x <= room.x && size.y <= room.y);
    }

    TextStyle style(const TextLook& look) const { return {source.font, look.size, look.colour, look.bottom}; }

private:
    std::size_t lineBegin() const { return lines.empty() ? 0 : lines.back().end; }

    void lay(float width) {
        pieces.clear(), lines.clear();
        size = {}, x_ = 0, width_ = width, isTorn_ = false;
        if (source.markup)
            for (auto& span : readMarkup(source.text, source.look))
                span.picture.empty() ? letters(span) : picture(span);
        else
            letters({source.text, source.look, {}, {}, {}});
        if (pieces.size() > lineBegin()) endLine(source.look);
    }

    // The letters fill most of a line's height, not all of it.
    bool fits() const {
        const float spare = lines.size() > 1 || !source.isOneLine ? source.look.size * .2f : 0;
        return size.x * scale <= source.room.x + .5f && (size.y - spare) * scale <= source.room.y && !isTorn_;
    }

    float asLine() const { return std::min({1.f, source.room.x / size.x, source.room.y / size.y}); }

    // A line that is a little too long shrinks. A longer one breaks first, and then all of it shrinks until it stands
    // in its room or its letters are as small as they may be.
    void yield() {
        constexpr float little = .8f, step = .04f;
        const float smallest = source.least / source.look.size;
        const float asLine = source.isOneLine ? this->asLine() : 0;
        if (asLine >= std::max(little, smallest)) {
            scale = asLine;
            return;
        }
        scale = std::max(1.f, smallest);
        for (lay(source.room.x / scale); !fits() && scale > smallest; lay(source.room.x / scale))
            scale = std::max(scale - step, smallest);
        if (asLine < scale && (!isTorn_ || asLine == 0)) return balance();
        scale = std::max(asLine, smallest);
        lay(INFINITY);
    }

    // A last line with a single word takes some more from the others.
    static constexpr float half = .5f, aWord = .2f;  // of the longest line
    void balance(float alone = half) {
        constexpr float wider = 1.07f;
        const std::size_t count = lines.size();
        if (count < 2 || lines.back().width > size.x * alone) return;
        float sum = 0;
        for (auto& line : lines) sum += line.width;
        const float whole = width_;
        for (float width = sum / float(count); width < whole; width *= wider) {
            lay(width);
            if (lines.size() <= count && !isTorn_) return;
        }
        lay(whole);
    }

    void letters(const Span& span) {
        auto& painter = ins<Painter>();
        const auto style = this->style(span.look);
        const float height = painter.lineHeight(style);
        std::string_view rest = span.text;
        while (!rest.empty()) {
            auto bytes = painter.fit(rest, style, width_ - x_, true);
            if (bytes == 0 && x_ == 0) {
                bytes = painter.fit(rest, style, width_);
                isTorn_ |= rest[bytes - 1] != '\n';
            }
            auto letters = rest.substr(0, bytes);
            rest.remove_prefix(bytes);
            const bool ends = bytes == 0 || !rest.empty() || letters.ends_with('\n');
            while (ends && !letters.empty() && std::string_view(" \r\n").find(letters.back()) != std::string_view::npos)
                letters.remove_suffix(1);
            if (!letters.empty())
                add({std::string(letters), nullptr, span.look, {}, {painter.width(letters, style), height}});
            if (ends) endLine(span.look);
        }
    }

    void picture(const Span& span) {
        auto picture = ins<Ui>().picture(span.picture);
        if (!picture) return;
        const float height = ins<Painter>().lineHeight(style(span.look));
        const Vec2 size{pictureExtent(span.pictureWidth, picture->pixels.x, height),
                        pictureExtent(span.pictureHeight, picture->pixels.y, height)};
        if (x_ > 0 && x_ + size.x > width_) endLine(span.look);
        add({{}, std::move(picture), span.look, {}, size});
    }

    void add(Piece piece) {
        piece.at.x = x_;
        x_ += piece.size.x;
        pieces.push_back(std::move(piece));
    }

    // Pieces of different heights stand on one line of writing, which lies at about four fifths of their height.
    void endLine(const TextLook& look) {
        float height = 0;
        for (auto i = lineBegin(); i < pieces.size(); i++) height = std::max(height, pieces[i].size.y);
        if (height == 0) height = ins<Painter>().lineHeight(style(look));
        for (auto i = lineBegin(); i < pieces.size(); i++)
            pieces[i].at.y = size.y + (height - pieces[i].size.y) * (pieces[i].picture ? .5f : .8f);
        lines.push_back({pieces.size(), x_, look.align});
        size = {std::max(size.x, x_), size.y + height};
        x_ = 0;
    }

    float x_{}, width_{};
    bool isTorn_{};  // a word was too long for a line
};

Text::Text() = default;
Text::~Text() = default;

void Text::var(std::string_view name, std::string value) {
    const auto known = std::ranges::find(vars_, name, &std::pair<std::string, std::string>::first);
    if (known != vars_.end())
        known->second = std::move(value);
    else
        vars_.emplace_back(name, std::move(value));
    set_.reset();
}

std::string Text::plain() const {
    auto letters = shownLetters(*this, text, vars_);
    if (!markup) return letters;
    std::string seen;
    for (auto& span : readMarkup(letters, {})) seen += span.text;
    return seen;
}

bool Text::read(std::string_view word, std::string_view value) {
    return readWord(*this, words, word, value) || Node::read(word, value);
}

void Text::reset() {
    vars_.clear();
    set_.reset();
    clearWords(*this, words);
    Node::reset();
}

void Text::display(const Shown& shown) {
    if (shown.isBool)
        Node::display(shown);
    else
        text = shown.text;
}

const Text::Set& Text::set(std::string_view shown) {
    // A text as wide as it needs never breaks by itself; neither does one that shrinks instead.
    const auto room = [this](Axis axis) {
        const auto& place = this->place(axis);
        const float extent = this->extent(axis);
        if (place.size != Place::Size::Auto || extent < place.givenExtent) return extent > 0 ? extent : INFINITY;
        return place.extent > 0 ? place.extent : INFINITY;
    };
    const Vec2 wanted{room(Axis::X), room(Axis::Y)};
    const bool same = set_ && shownText_ == shown && set_->suits(wanted) && set_->source.font == font &&
                      set_->source.look.size == fontSize && set_->source.look.align == alignX &&
                      set_->source.markup == markup && set_->source.isOneLine == shrink &&
                      (!markup || (set_->source.look.colour == colour && set_->source.look.bottom == bottom));
    if (!same) {
        shownText_ = shown;
        set_ = std::make_unique<Set>(Set::Source{shownLetters(*this, shown, vars_),
                                                 font,
                                                 {fontSize, colour, bottom, alignX},
                                                 wanted,
                                                 shrink,
                                                 markup,
                                                 yields(),
                                                 leastLetters / steadyScale()});
    }
    return *set_;
}

// How much smaller what is around it makes it, without movements.
float Text::steadyScale() const {
    float scale = 1;
    for (const Node* node = this; node; node = node->parent())
        if (node->scaleX != 1) scale *= std::abs(readPair(node->written("scale"), {1, 1}).x);
    return scale > 0 ? scale : 1;
}

float Text::need(Axis axis) {
    const auto& set = this->set(text);
    return axis == Axis::X ? std::ceil(set.natural) : set.size.y * set.scale;
}

Text::Lettering Text::lettering() {
    const auto& set = this->set(text);
    float left = width, right = 0, size = fontSize;
    for (auto& line : set.lines) {
        const float start = (width - line.width * set.scale) * line.align;
        left = std::min(left, start), right = std::max(right, start + line.width * set.scale);
    }
    for (auto& piece : set.pieces)
        if (!piece.picture) size = std::min(size, piece.look.size);
    const float high = set.size.y * set.scale;
    return {{left, (height - high) * alignY, right - left, high}, size * set.scale * steadyScale()};
}

void Text::draw(Painter& painter) { drawText(painter, text); }

void Text::drawText(Painter& painter, std::string_view shown) {
    const auto& set = this->set(shown);
    if (set.pieces.empty()) return;

    const float scale = set.scale;
    if (scale != 1) painter.state.transform = painter.state.transform * Transform::scale({scale, scale});
    const Vec2 room{width / scale, height / scale};
    const float top = (room.y - set.size.y) * alignY;
    std::size_t next = 0;
    for (auto& line : set.lines) {
        const float left = (room.x - line.width) * line.align;
        for (; next < line.end; next++) {
            auto& piece = set.pieces[next];
            const Vec2 at = piece.at + Vec2{left, top};
            if (piece.picture) {
                painter.picture(*piece.picture, {at.x, at.y, piece.size.x, piece.size.y});
                continue;
            }
            auto style = set.style(piece.look);
            if (!markup) style.colour = colour, style.bottom = bottom;
            style.outline = stroke;
            style.outlineWidth = stroke.a > 0 ? strokeWidth : 0;
            style.outlineDrop = strokeDrop;
            painter.text(piece.text, at, style);
        }
    }
}
}
