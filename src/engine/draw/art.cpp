#include "engine/draw/art.h"

#include "engine/app.h"
#include "engine/draw/letters.h"
#include "engine/draw/paint.h"

#include <cmath>
#include <fstream>
#include <SDL_image.h>
#include <sstream>

namespace eng {
namespace {

// A round spot in colours that run from top to bottom. A soft one fades out to its edge: shadows on the ground, halos.
Pixels roundSpot(int side, Colour top, Colour bottom, bool isSoft) {
    Pixels spot({side, side});
    const float radius = float(side) / 2;
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++) {
            const float out = std::hypot(float(x) + .5f - radius, float(y) + .5f - radius);
            const float part = std::clamp(1 - out / (radius - 1), 0.f, 1.f);
            const Colour c = mixed(top, bottom, float(y) / float(side));
            const float alpha = c.a * (isSoft ? part * part * (3 - 2 * part) : std::clamp(radius - out, 0.f, 1.f));
            const auto byte = [](float share) { return std::uint32_t(share * 255 + .5f); };
            spot.row(y)[x] = byte(alpha) << 24 | byte(c.r * alpha) << 16 | byte(c.g * alpha) << 8 | byte(c.b * alpha);
        }
    return spot;
}

// Rays that widen on their way out and fade away.
Pixels sunburst(Colour c) {
    constexpr int side = 384, rays = 12;
    Pixels burst({side, side});
    for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++) {
            const float dx = float(x) + .5f - side / 2.f, dy = float(y) + .5f - side / 2.f;
            const float out = std::hypot(dx, dy) / (side / 2.f);
            if (out >= 1) continue;
            const float turn = std::atan2(dy, dx) / 6.2831853f * rays;
            const float within = std::abs(turn - std::round(turn));  // 0 in the middle of a ray, .5 between two
            const float edge = .012f * rays / std::max(out * 6.28f, .05f);
            const float alpha = c.a * std::clamp((.25f - within) / edge + .5f, 0.f, 1.f) * (1 - out * out);
            const auto byte = [](float part) { return std::uint32_t(std::clamp(part, 0.f, 1.f) * 255 + .5f); };
            burst.row(y)[x] = byte(alpha) << 24 | byte(c.r * alpha) << 16 | byte(c.g * alpha) << 8 | byte(c.b * alpha);
        }
    return burst;
}

// A colour of its own for every name, neither pale nor dark, so that white letters can be read on it.
Colour colourOf(std::string_view name) {
    std::uint32_t hash = 2166136261;
    for (char c : name) hash = (hash ^ std::uint8_t(c)) * 16777619;
    const float hue = float(hash % 360) / 60;
    const auto channel = [hue](float shift) {
        const float k = std::fmod(hue + shift, 6.f);
        return .62f - .34f * std::clamp(std::min(k, 4 - k), 0.f, 1.f);
    };
    return {channel(5), channel(3), channel(1), 1};
}

}

const Patch& Sizes::at(Atlas& atlas, float longerSide, Look look) {
    if (age_ != atlas.age) made_.clear(), age_ = atlas.age;
    // Steps of a fourth of an octave, from twice the original's size downwards; the next larger one is taken.
    const int longest = std::max(original_.size.x, original_.size.y);
    const int step =
        std::clamp(int(std::floor(4 * std::log2(float(longest) / std::max(longerSide - .25f, 1.f)))), -4, 20);
    for (auto& m : made_)
        if (m.step == step && m.look == look) return m.patch;

    const float scale = std::exp2(float(-step) / 4);
    const auto side = [scale](int pixels) { return std::max(1, int(std::lround(float(pixels) * scale))); };
    Pixels p = original_.scaled({side(original_.size.x), side(original_.size.y)});
    if (look == Look::Grey) p = p.grey();
    if (look == Look::White) p = p.white();
    return made_.emplace_back(Made{step, look, atlas.add(p)}).patch;
}

const Art& Gallery::of(const Picture& picture) {
    if (picture.art) return *picture.art;
    if (!picture.drawn && !picture.file.empty()) {
        if (Pixels p = Pixels::from(IMG_Load(picture.file.c_str())); p.size.x) {
            const Rect& r = picture.part;
            if (r.width > 0) p = p.part({int(r.x), int(r.y), int(r.width), int(r.height)});
            picture.art = std::make_shared<Art>(Art{.image = std::make_shared<Sizes>(std::move(p))});
        } else {
            log(Level::Error, "unreadable picture: " + picture.file);
        }
    }
    if (!picture.art) picture.art = draw(picture.name);
    return *picture.art;
}

std::shared_ptr<Art> Gallery::draw(std::string_view name) {
    name = name.substr(name.find_last_of('/') + 1);
    const std::string_view traits = name.substr(std::min(name.find('@'), name.size()));
    name.remove_suffix(traits.size());
    auto art = std::make_shared<Art>(Art{.drawn = true});
    if (!read_) readTable();
    if (const Row* row = find(name)) {
        const auto spot = [row](int side, bool isSoft) {
            return std::make_shared<Art>(
                Art{.image = std::make_shared<Sizes>(roundSpot(side, row->box, row->bottom, isSoft))});
        };
        if (row->glyph == "~") return spot(64, true);
        if (row->glyph == "o") return spot(512, false);
        if (row->glyph == "*") return std::make_shared<Art>(Art{.image = std::make_shared<Sizes>(sunburst(row->box))});
        art->box = row->box, art->bottom = row->bottom;
        if (row->glyph == "=")
            art->corners = 0;
        else if (row->glyph != "-")
            art->image = row->hasFace ? figure(row->glyph, traits) : glyph(row->glyph, row->isContoured);
        if (row->hasFace) art->share = 1;
        return art;
    }
    std::size_t end = 0;
    for (int i = 0; i < 2 && end < name.size(); i++) nextGlyph(name, end);
    art->label = name.substr(0, end);
    art->box = colourOf(name);
    art->bottom = mixed(art->box, {0, 0, 0}, .25f);
    return art;
}

std::shared_ptr<Sizes> Gallery::glyph(const std::string& text, bool isContoured) {
    constexpr float contour = .036f;  // of the glyph's size
    constexpr std::uint32_t darkBrown = 0x3F2212;
    auto& known = glyphs_[{text, isContoured}];
    if (known) return known;
    const Pixels& whole = letters_.emoji(text);
    if (const Area ink = inked(whole); ink.width)
        known = std::make_shared<Sizes>(
            isContoured ? whole.part(ink).contoured(contour * float(std::max(ink.width, ink.height)), darkBrown)
                        : whole.framed(ink));
    else
        log(Level::Error, "pictures.txt: the font has no picture for " + text);
    return known;
}

std::shared_ptr<Sizes> Gallery::figure(const std::string& text, std::string_view traits) {
    auto& known = glyphs_[{text + std::string(traits) + "@", true}];
    if (known) return known;
    Painter& painter = ins<Painter>();
    return known =
               std::make_shared<Sizes>(faces_.figure(painter, text, traits, [&](const std::string& part, Rect place) {
                   Picture picture;
                   picture.art = std::make_shared<Art>(Art{.image = glyph(part, true), .drawn = true});
                   painter.picture(picture, place);
               }));
}

const Gallery::Row* Gallery::find(std::string_view name) const {
    const Row* best = nullptr;
    for (auto& row : rows_) {
        if (row.name == name) return &row;
        const std::string_view start = std::string_view(row.name).substr(0, row.name.size() - 1);
        if (row.name.back() == '*' && name.starts_with(start) && (!best || row.name.size() > best->name.size()))
            best = &row;
    }
    return best;
}

// One line each: name, glyph, colour of the box and, if it shall fade to a second one, that. Instead of a glyph
// "-" leaves the box empty, and "=" is an empty one with sharp corners, for skies and grounds. "o" is round, for hills,
// "~" a soft round spot, and "*" a sunburst. A "+" before the colour, or in its place, draws a dark contour around the
// glyph: for all that acts, so that it stands out from the ground. A "*" there gives it a face besides: see Faces.
void Gallery::readTable() {
    read_ = true;
    std::ifstream lines(App::current().setup().assets + "/pictures.txt");
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        Row row;
        std::string box, bottom;
        if (!(words >> row.name >> row.glyph >> box)) continue;
        if (box[0] == '+' || box[0] == '*') {
            row.isContoured = true;
            row.hasFace = box[0] == '*';
            box = box.size() > 1 ? box.substr(1) : "-";
        }
        row.box = box == "-" ? Colour{0, 0, 0, 0} : Colour::of(box);
        const Colour dark{0, 0, 0, row.box.a}, light{1, 1, 1, row.box.a};
        row.bottom = words >> bottom ? Colour::of(bottom) : row.glyph == "~" ? row.box : mixed(row.box, dark, .22f);
        if (bottom.empty() && row.glyph != "~") row.box = mixed(row.box, light, .12f);
        rows_.push_back(std::move(row));
    }
}

}
