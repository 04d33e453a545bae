#include "engine/draw/paint.h"

#include "engine/app.h"
#include "engine/draw/art.h"
#include "engine/draw/breaks.h"
#include "engine/draw/letters.h"
#include "engine/draw/masks.h"
#include "engine/draw/raster.h"

#include <cmath>

namespace eng {
namespace {

constexpr float baseLine = .93f, lineStep = 1.18f;  // of the size; the same for all fonts, so that they mix on a line
constexpr std::size_t leastLimit = 80 << 20;        // bytes of pictures; beyond, half of them stay
constexpr std::size_t screensInLimit = 10;          // a tablet's pictures are larger

// A colour multiplied by its alpha.
std::uint32_t ink(Colour c, float alpha) {
    const auto byte = [](float share) { return std::uint32_t(std::clamp(share, 0.f, 1.f) * 255 + .5f); };
    const float a = std::clamp(c.a * alpha, 0.f, 1.f);
    const auto part = [&](float channel) { return byte(std::clamp(channel, 0.f, 1.f) * a); };
    return byte(a) << 24 | part(c.r) << 16 | part(c.g) << 8 | part(c.b);
}

Colour greyOf(Colour c) {
    const float light = c.r * .3f + c.g * .59f + c.b * .11f;
    return {light, light, light, c.a};
}

}

Vec2 Transform::operator()(Vec2 p) const {
    return {origin.x + right.x * p.x + down.x * p.y, origin.y + right.y * p.x + down.y * p.y};
}

Transform Transform::operator*(const Transform& inner) const {
    const Vec2 o = (*this)(inner.origin);
    return {right * inner.right.x + down * inner.right.y, right * inner.down.x + down * inner.down.y, o};
}

Transform Transform::inverse() const {
    const float area = right.x * down.y - right.y * down.x;
    if (std::abs(area) < 1e-12f) return {{}, {}, {}};
    Transform t{{down.y / area, -right.y / area}, {-down.x / area, right.x / area}, {}};
    t.origin = t(origin) * -1;
    return t;
}

float Transform::scale() const { return std::sqrt(std::abs(right.x * down.y - right.y * down.x)); }
Transform Transform::move(Vec2 by) { return {{1, 0}, {0, 1}, by}; }
Transform Transform::scale(Vec2 by) { return {{by.x, 0}, {0, by.y}, {}}; }
Transform Transform::turn(float degrees) {
    const Vec2 h = heading(degrees);
    return {h, {-h.y, h.x}, {}};
}

struct Painter::Parts {
    Atlas& atlas{ins<Atlas>()};
    Letters& letters{ins<Letters>()};
    Breaks& breaks{ins<Breaks>()};
    Gallery& gallery{ins<Gallery>()};
    Masks masks;
    Target* target{};
    bool isPatient{};

    // A live frame shows in the next one what would take too long to make for this one. A picture in memory is whole.
    bool mayMake() const { return !target || !target->isLive || isPatient || !atlas.isLate(); }

    struct Ink {
        std::uint32_t top, bottom;
        bool sideways{};
        float light{};
    };
    void quad(const State& state, const Patch& patch, Vec2 at, Vec2 right, Vec2 down, const Ink& ink) {
        if (!(ink.top | ink.bottom)) return;
        const auto area = [](const Rect& r) { return Area{int(r.x), int(r.y), int(r.width), int(r.height)}; };
        target->add({at, right, down, patch.sheet, patch.area, ink.top, ink.bottom, ink.sideways,
                     std::uint8_t(std::clamp(ink.light, 0.f, 1.f) * 255)},
                    {area(state.clip), area(state.round), state.corners});
    }

    // A picture on the place's parallelogram; a flash is its white shape laid over it.
    void image(const State& state, Sizes& sizes, Rect place, const Tint& tint) {
        const Transform& t = state.transform;
        const Vec2 at = t({place.x, place.y}), right = t.right * place.width, down = t.down * place.height;
        const float longer = std::max(right.length(), down.length());
        const auto layer = [&](Sizes::Look look, std::uint32_t colour, float light) {
            if (const Patch* patch = sizes.at(longer, look, mayMake()))
                quad(state, *patch, at, right, down, {.top = colour, .bottom = colour, .light = light});
        };
        const auto plain = state.grey ? Sizes::Look::Grey : Sizes::Look::Plain;
        layer(plain, ink(tint.colour, state.alpha), tint.glow);
        if (tint.flash > 0) layer(Sizes::Look::White, ink({1, 1, 1, tint.colour.a}, state.alpha * tint.flash), 0);
    }
};

Painter::Painter() : parts_(std::make_unique<Parts>()) {}
Painter::~Painter() = default;

void Painter::clip(Rect r, float radius) {
    const Transform& t = state.transform;
    const Vec2 a = t({r.x, r.y}), right = t.right * r.width, down = t.down * r.height;
    const float left = a.x + std::min(0.f, right.x) + std::min(0.f, down.x),
                top = a.y + std::min(0.f, right.y) + std::min(0.f, down.y);
    const float width = std::abs(right.x) + std::abs(down.x), height = std::abs(right.y) + std::abs(down.y);
    if (radius > 0) {
        const float x = std::round(left), y = std::round(top);
        state.round = {x, y, std::round(left + width) - x, std::round(top + height) - y};
        state.corners = std::min({radius * t.scale(), state.round.width / 2, state.round.height / 2});
    }
    Rect& c = state.clip;
    const float x = std::clamp(std::round(left), c.x, c.x + c.width),
                y = std::clamp(std::round(top), c.y, c.y + c.height);
    const float toX = std::clamp(std::round(left + width), x, c.x + c.width),
                toY = std::clamp(std::round(top + height), y, c.y + c.height);
    c = {x, y, toX - x, toY - y};
}

void Painter::picture(const Picture& picture, Rect place, const Tint& tint, bool stands) {
    const Art& art = parts_->gallery.of(picture);
    if (art.box.a > 0) {
        const auto tinted = [&](Colour c) {
            if (state.grey) c = greyOf(c);
            c = {c.r * tint.colour.r, c.g * tint.colour.g, c.b * tint.colour.b, c.a * tint.colour.a};
            return mixed(c, {1, 1, 1, c.a}, tint.flash);
        };
        constexpr float rim = .032f;  // its width, as a share of the box
        const float side = std::min(std::abs(place.width), std::abs(place.height));
        box(place, {.fill = tinted(art.box),
                    .bottom = tinted(art.bottom),
                    .radius = side * art.corners,
                    .line = tinted(art.rim),
                    .lineWidth = side * rim});
    }
    if (!art.image && !art.label.empty()) {
        TextStyle style{.size = std::min(place.width, place.height) * .5f, .colour = tint.colour};
        const Vec2 room{place.width - width(art.label, style), place.height - lineHeight(style)};
        return text(art.label, {place.x + room.x / 2, place.y + room.y / 2}, style);
    }
    if (!art.image || (!art.image->isKnown() && !parts_->mayMake())) return;
    if (art.drawn) {
        const Int2 size = art.image->size();
        const float share = art.box.a > 0 ? art.share : 1.f;
        const float scale =
            share * std::min(std::abs(place.width) / float(size.x), std::abs(place.height) / float(size.y));
        const float width = std::copysign(float(size.x) * scale, place.width),
                    height = std::copysign(float(size.y) * scale, place.height);
        place = {place.x + (place.width - width) / 2, place.y + (place.height - height) / (stands ? 1 : 2), width,
                 height};
    }
    parts_->image(state, *art.image, place, tint);
}

// The corners of a box are cut from a cached mask, its sides and middle are one pixel of it drawn long.
void Painter::shape(Rect place, const Shape& s, Colour top, Colour bottom, bool sideways) {
    const Transform& t = state.transform;
    const bool upright = t.right.y == 0 && t.down.x == 0 && t.right.x > 0 && t.down.y > 0;
    Vec2 at = t({place.x, place.y}), right = t.right * place.width, down = t.down * place.height;
    if (upright) {  // on whole pixels its sides are sharp
        const Vec2 end{std::round(at.x + right.x), std::round(at.y + down.y)};
        at = {std::round(at.x), std::round(at.y)};
        right = {end.x - at.x, 0}, down = {0, end.y - at.y};
    }
    const float width = right.length(), height = down.length(), scale = t.scale();
    if (width < .01f || height < .01f) return;

    // Very large corners are drawn from a smaller mask, stretched. So are soft edges, where nobody sees it: a shadow
    // has one small mask, however large its box is just now.
    constexpr float largest = 250, softest = 10;
    const float stretch =
        std::max({1.f, std::min(s.radius * scale, std::min(width, height) / 2) / largest, s.blur * scale / softest});
    const auto pixels = [=](float units) { return int(std::min(units * scale / stretch + .5f, largest)); };
    const int radius = std::min(pixels(s.radius), int(std::min(width, height) / 2 / stretch));
    const Mask& mask = parts_->masks.of({radius, s.line > 0 ? std::max(1, pixels(s.line)) : 0, pixels(s.blur)});
    const float border = upright ? 0 : 1;  // a turned side needs a clear pixel beside it to be smooth
    const float out = float(mask.out) + border, in = float(mask.in), side = float(mask.out + mask.in);
    const Vec2 x = right * (1 / width), y = down * (1 / height);
    if (upright && mask.isPlain) {  // no corners, no sides: a single quad
        Patch middle = *mask.patch;
        middle.area = {middle.area.x + 1 + side + .5f, middle.area.y + 1 + side + .5f, 0, 0};
        return parts_->quad(state, middle, at, right, down,
                            {ink(top, state.alpha), ink(bottom, state.alpha), sideways});
    }
    const float inX = std::min(in * stretch, width / 2), inY = std::min(in * stretch, height / 2);
    const float beyond = out * stretch;
    const std::array<float, 4> across{-beyond, inX, width - inX, width + beyond},
        along{-beyond, inY, height - inY, height + beyond};
    const std::array<float, 4> from{-border, side, side + 1, 2 * side + 1 + border};

    for (int row = 0; row < 3; row++) {
        for (int column = 0; column < 3; column++) {
            const float w = across[column + 1] - across[column], h = along[row + 1] - along[row];
            if (w <= 0 || h <= 0 || (row == 1 && column == 1 && s.line > 0)) continue;
            Patch part = *mask.patch;
            part.area.x++, part.area.y++;  // beyond the clear pixel
            // The middle of the one pixel, so that nothing of its neighbours shows on a long side.
            const auto cut = [&](int i, float& start, float& length) {
                start += i == 1 ? side + .5f : from[i];
                length = i == 1 ? 0 : from[i + 1] - from[i];
            };
            cut(column, part.area.x, part.area.width);
            cut(row, part.area.y, part.area.height);
            const auto colour = [&](int line) {
                const float share = sideways ? across[column + line] / width : along[row + line] / height;
                return ink(mixed(top, bottom, std::clamp(share, 0.f, 1.f)), state.alpha);
            };
            parts_->quad(state, part, at + x * across[column] + y * along[row], x * w, y * h,
                         {colour(0), colour(1), sideways});
        }
    }
}

void Painter::box(Rect place, const Box& b) {
    const auto shown = [this](Colour c) { return state.grey ? greyOf(c) : c; };
    const Colour bottom = b.bottom.value_or(b.fill);
    const auto inset = [&](float by) {
        return Rect{place.x + by, place.y + by, place.width - 2 * by, place.height - 2 * by};
    };

    if (b.shadow.a > 0) {
        const Rect below{place.x + b.drop.x, place.y + b.drop.y, place.width, place.height};
        shape(below, {b.radius, 0, b.blur}, shown(b.shadow), shown(b.shadow));
    }
    if (b.lip.a > 0) {
        const Rect thick{place.x, place.y, place.width, place.height + b.lipHeight};
        shape(thick, {b.radius}, shown(b.lip), shown(b.lip));
    }
    if (b.fill.a > 0 || bottom.a > 0) shape(place, {b.radius}, shown(b.fill), shown(bottom), b.sideways);
    if (b.edge.a > 0) {
        const float line = b.line.a > 0 ? b.lineWidth : 0;
        shape(inset(line), {std::max(0.f, b.radius - line), b.edgeWidth}, shown(b.edge),
              {b.edge.r, b.edge.g, b.edge.b, 0});
    }
    if (b.line.a > 0 && b.lineWidth > 0) shape(place, {b.radius, b.lineWidth}, shown(b.line), shown(b.line));
    if (b.tip) tip(place, b);
}

// A triangle that stands on the side beyond which the point lies most, and opens into the box. It is one half of a
// parallelogram; the other half would lie inside the box and is cut off.
void Painter::tip(Rect place, const Box& b) {
    constexpr float usualHalf = 28, softness = 7;
    const Vec2 size{place.width, place.height}, to = *b.tip;
    const float aside = std::max(-to.x, to.x - size.x), above = std::max(-to.y, to.y - size.y);
    if (std::max(aside, above) <= 0) return;

    const bool isAside = aside > above;
    const float line = b.line.a > 0 ? b.lineWidth : 0, side = isAside ? size.y : size.x;
    const float half = std::min(usualHalf, side / 4), corner = std::min(b.radius + half, side / 2);
    const float along = std::clamp(isAside ? to.y : to.x, corner, side - corner);
    const bool isFirst = (isAside ? to.x : to.y) < 0;  // on the left or upper side
    const float inner = isFirst ? line : (isAside ? size.x : size.y) - line;
    const Vec2 foot = isAside ? Vec2{inner, along} : Vec2{along, inner}, way = isAside ? Vec2{0, 1} : Vec2{1, 0};

    const State before = state;
    const Vec2 corner0{place.x, place.y};
    Rect outside{place.x - 1000, place.y - 1000, size.x + 2000, size.y + 2000};
    if (isFirst)
        (isAside ? outside.width : outside.height) = 1000 + inner;
    else
        (isAside ? outside.x : outside.y) = (isAside ? place.x : place.y) + inner;
    clip(outside);
    const auto triangle = [&](Vec2 from, Vec2 end, Vec2 top, Colour colour) {
        const Vec2 up = top - from, down = end - top;
        state.transform =
            before.transform * Transform{up * (1 / up.length()), down * (1 / down.length()), from + corner0};
        shape({0, 0, up.length(), down.length()}, {.radius = softness}, colour, colour);
        state.transform = before.transform;
    };
    const auto shown = [this](Colour c) { return state.grey ? greyOf(c) : c; };
    const Vec2 from = foot - way * half, end = foot + way * half;
    if (line > 0) triangle(from, end, to, shown(b.line));
    // The outline is as thick here as around the box: the triangle within it has the same angles.
    const auto cut = [&](Vec2 corner) {
        const Vec2 up = to - corner;
        return line * up.length() / std::abs(up.x * way.y - up.y * way.x);
    };
    const float first = cut(from), last = cut(end), share = 1 - (first + last) / (2 * half);
    const float part = isAside == b.sideways ? (isFirst ? 0.f : 1.f) : along / side;
    const Vec2 begin = from + way * first;
    if (share > 0)
        triangle(begin, end - way * last, begin + (to - from) * share,
                 shown(mixed(b.fill, b.bottom.value_or(b.fill), part)));
    state = before;
}

void Painter::line(Vec2 from, Vec2 to, float width, Colour colour, float glow) {
    const State before = state;
    state.transform = state.transform * Transform::move(from) * Transform::turn(angleOf(to - from));
    const Rect place{0, -width / 2, (to - from).length(), width};
    shape(place, {}, colour, colour);
    if (glow > 0) {
        const Colour light{colour.r, colour.g, colour.b, colour.a * glow * .5f};
        shape(place, {.radius = width / 2, .blur = width}, light, light);
    }
    state = before;
}

void Painter::text(std::string_view line, Vec2 leftTop, const TextStyle& s) {
    const Transform& t = state.transform;
    const float scale = t.scale(), wanted = s.size * scale;
    if (wanted < 1.5f || s.colour.a * state.alpha <= 0) return;
    const int font = parts_->letters.font(s.font, line);

    // Up to 64 pixels a letter is drawn in just its size, one to one. Larger ones come in three sizes and are scaled,
    // so that a title which grows is not drawn anew in every frame.
    const bool upright =
        t.right.y == 0 && t.down.x == 0 && t.right.x > 0 && std::abs(t.right.x - t.down.y) < 1e-4f * t.right.x;
    const int best = wanted <= 64    ? std::max(2, int(std::lround(wanted)))
                     : wanted <= 84  ? 84
                     : wanted <= 116 ? 116
                                     : 160;
    const bool isOutlined = s.outline.a > 0 && s.outlineWidth > 0, isOwn = upright && wanted <= 64;
    const auto outline = [&](int size) {
        const float stretch = isOwn && size == best ? 1 : float(size) / wanted;
        return isOutlined ? std::clamp(int(std::lround(s.outlineWidth * scale * stretch)), 1, 100) : 0;
    };
    const auto isThere = [&](int size) {
        return parts_->letters.has(font, line, size, 0) &&
               (!isOutlined || parts_->letters.has(font, line, size, outline(size)));
    };
    int size = best;
    if (!parts_->mayMake() && !isThere(best)) {  // one that grows is stretched until there is time for its new letters
        int by = 1;
        while (!isThere(best - by) && !isThere(best + by))
            if (++by > best * 2 / 5) return;  // from one of the three large sizes to the next
        size = isThere(best - by) ? best - by : best + by;
    }
    const bool exact = isOwn && size == best;
    const float shrink = exact ? 1 : wanted / float(size);
    const Vec2 x = exact ? Vec2{1, 0} : t.right * (shrink / scale), y = exact ? Vec2{0, 1} : t.down * (shrink / scale);
    Vec2 start = t({leftTop.x, leftTop.y + s.size * baseLine});
    if (exact) start = {std::round(start.x), std::round(start.y)};

    const int width = outline(size);

    const Colour below = s.bottom.value_or(s.colour);
    const auto run = [&](int outline, Colour top, Colour bottom, Vec2 start) {
        const std::uint32_t plain = ink({1, 1, 1, s.colour.a}, state.alpha);
        float pen = 0;
        for (std::size_t at = 0; at < line.size();) {
            const Glyph g = nextGlyph(line, at);
            if (g.code < ' ') continue;
            const Letter& l = parts_->letters.letter(font, g, size, outline);
            if (l.patch) {
                const float left = (exact ? std::round(pen) : pen / shrink) + l.left;
                const auto colour = [&](float height) {
                    return ink(mixed(top, bottom, std::clamp(height / float(size) / .75f + 1, 0.f, 1.f)), state.alpha);
                };
                const std::uint32_t upper = l.emoji ? plain : colour(l.top),
                                    lower = l.emoji ? plain : colour(l.top + l.height);
                parts_->quad(state, *l.patch, start + x * left + y * l.top, x * l.width, y * l.height, {upper, lower});
            }
            pen += l.advance * wanted;
        }
    };
    if (isOutlined) {
        // Sunk in steps of its own width, so that no gap shows.
        for (float drop = s.outlineDrop; drop > 0; drop -= std::max(s.outlineWidth * 1.5f, 1.f)) {
            const Vec2 by = t.down * drop;
            run(width, s.outline, s.outline, start + (exact ? Vec2{std::round(by.x), std::round(by.y)} : by));
        }
        run(width, s.outline, s.outline, start);
    }
    run(0, s.colour, below, start);
}

float Painter::width(std::string_view line, const TextStyle& s) {
    const int font = parts_->letters.font(s.font, line);
    float sum = 0;
    for (std::size_t at = 0; at < line.size();)
        if (const Glyph g = nextGlyph(line, at); g.code >= ' ') sum += parts_->letters.advance(font, g);
    return sum * s.size;
}

float Painter::lineHeight(const TextStyle& s) { return s.size * lineStep; }

std::size_t Painter::fit(std::string_view text, const TextStyle& s, float room, bool begun) {
    const int font = parts_->letters.font(s.font, text);
    float pen = 0;
    std::size_t lastBreak = 0, thai = 0;  // where a break may come last, and where the Thai letters around `at` begin
    std::uint32_t last = 0;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t before = at;
        const Glyph g = nextGlyph(text, at);
        if (g.code == '\n') return at;
        if (g.code < ' ') continue;
        if (last && Breaks::between(last, g.code)) lastBreak = before;
        if (!Breaks::isThai(last)) thai = before;
        pen += parts_->letters.advance(font, g) * s.size;
        if (pen > room + .01f && g.code != ' ') {
            if (Breaks::isThai(last))
                lastBreak = std::max(lastBreak, thai + parts_->breaks.thai(text.substr(thai), before - thai));
            if (const auto whole = parts_->breaks.whole(text, lastBreak); whole || begun) lastBreak = whole;
            if (lastBreak || begun) return lastBreak;
            return before ? before : at;
        }
        last = g.code;
    }
    return text.size();
}

std::vector<std::string_view> Painter::wrap(std::string_view text, const TextStyle& s, float room) {
    std::vector<std::string_view> lines;
    bool more = true;
    while (more) {
        const std::size_t bytes = fit(text, s, room);
        std::string_view line = text.substr(0, bytes);
        text.remove_prefix(bytes);
        more = !text.empty() || line.ends_with('\n');
        while (!line.empty() && (line.back() == ' ' || line.back() == '\n' || line.back() == '\r'))
            line.remove_suffix(1);
        lines.push_back(line);
    }
    return lines;
}

Int2 Painter::size() const { return parts_->target ? parts_->target->size : Int2{}; }

void Painter::drawTo(Target& target, const std::function<void()>& draw) {
    if (!parts_->target) {
        parts_->atlas.beginFrame();
        const std::size_t screen = std::size_t(target.size.x) * std::size_t(target.size.y) * 4;
        parts_->gallery.shrink(std::max(leastLimit, screensInLimit * screen));
    }
    Target* const outer = std::exchange(parts_->target, &target);
    const State before = std::exchange(state, {.clip = {0, 0, float(target.size.x), float(target.size.y)}});
    Defer back{[&] {
        parts_->target = outer, state = before;
        if (!outer && target.isLive) parts_->isPatient = false;
    }};
    draw();
}

void Painter::takeTime() { parts_->isPatient = true; }

Image Painter::draw(Int2 pixels, const std::function<void()>& draw) {
    Raster raster(pixels);
    drawTo(raster, draw);
    for (auto& c : raster.pixels.argb)
        if (c >> 24 != 255) c = straightened(c);
    return {pixels, {raster.pixels.argb.begin(), raster.pixels.argb.end()}};
}

}
