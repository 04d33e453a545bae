#include "engine/draw/art.h"

#include "engine/app.h"
#include "engine/draw/drawings.h"
#include "engine/draw/letters.h"
#include "engine/draw/paint.h"

#include <cmath>
#include <fmt/format.h>
#include <fstream>
#include <SDL_image.h>
#include <sstream>

namespace eng {
namespace {

constexpr std::array sharpSides{640, 450, 320};  // pixels of a large figure, by how large it is seen

// The smallest one that need not be enlarged.
int sharpSide(float seen) {
    int side = sharpSides.front();
    for (int smaller : sharpSides)
        if (float(smaller) >= seen) side = smaller;
    return side;
}

// A round spot in colours that run from top to bottom. A soft one fades out to its edge: shadows on the ground, halos.
Pixels roundSpot(int side, Colour top, Colour bottom, bool isSoft) {
    Pixels spot({side, side});
    const float radius = float(side) / 2;
    for (int y = 0; y < side; y++) {
        const Colour c = mixed(top, bottom, float(y) / float(side));
        const auto shade = [&c](float part) {
            const auto byte = [](float share) { return std::uint32_t(share * 255 + .5f); };
            const float alpha = c.a * part;
            return byte(alpha) << 24 | byte(c.r * alpha) << 16 | byte(c.g * alpha) << 8 | byte(c.b * alpha);
        };
        const std::uint32_t whole = shade(1);       // of a sharp one's row, but for its rim
        for (int x = 0; x < (side + 1) / 2; x++) {  // its right half is the same, mirrored
            const Vec2 off{float(x) + .5f - radius, float(y) + .5f - radius};
            std::uint32_t& pixel = spot.row(y)[x];
            if (!isSoft && off.x * off.x + off.y * off.y < (radius - .5f) * (radius - .5f)) {
                pixel = whole;
            } else {
                const float out = off.length(), part = std::clamp(1 - out / (radius * .97f), 0.f, 1.f);
                pixel = shade(isSoft ? part * part * (3 - 2 * part) : std::clamp(radius + .5f - out, 0.f, 1.f));
            }
            spot.row(y)[side - 1 - x] = pixel;
        }
    }
    return spot;
}

// Rays that widen on their way out and fade away. Their edges are soft: enlarged to a whole screen, sharp ones have
// teeth.
Pixels sunburst(Colour c) {
    constexpr int side = 320, rays = 12;
    Pixels burst({side, side});
    for (int y = 0; y < side / 2; y++)  // the other eighths are the same, mirrored and turned
        for (int x = 0; x <= y; x++) {
            const float dx = float(x) + .5f - side / 2.f, dy = float(y) + .5f - side / 2.f;
            const float out = std::hypot(dx, dy) / (side / 2.f);
            if (out >= 1) continue;
            const float turn = std::atan2(dy, dx) / 6.2831853f * rays;
            const float within = std::abs(turn - std::round(turn));  // 0 in the middle of a ray, .5 between two
            const float edge = .012f * rays / std::max(out * 6.28f, .05f);
            const float alpha = c.a * std::clamp((.25f - within) / edge + .5f, 0.f, 1.f) * (1 - out * out);
            const auto byte = [](float part) { return std::uint32_t(std::clamp(part, 0.f, 1.f) * 255 + .5f); };
            const std::uint32_t colour =
                byte(alpha) << 24 | byte(c.r * alpha) << 16 | byte(c.g * alpha) << 8 | byte(c.b * alpha);
            for (const auto& [a, b] : {std::pair{x, y}, {y, x}}) {
                const int right = side - 1 - a, below = side - 1 - b;
                burst.row(b)[a] = burst.row(a)[below] = burst.row(below)[right] = burst.row(right)[b] = colour;
            }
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

const Pixels& Sizes::original() {
    if (original_.size.x || !make_) return original_;
    const Atlas::Making making(ins<Atlas>());
    return original_ = make_();
}

Int2 Sizes::size() {
    if (!isKnown()) size_ = original().size;
    return size_;
}

const Patch* Sizes::at(float longerSide, Look look, bool mayMake) {
    // Steps of a fourth of an octave; the next larger one is taken. Twice the original's size is the most, and what is
    // only a plain shape can be stretched as it is.
    const int longest = std::max(size().x, size().y), most = softFrom_ > 0 ? -4 : 0;
    int step = std::clamp(int(std::floor(4 * std::log2(float(longest) / std::max(longerSide - .25f, 1.f)))), most, 20);
    const bool isLarge = softFrom_ > 0 && longerSide > softFrom_;
    const auto find = [&](int wanted) -> const Patch* {
        for (auto& m : made_)
            if (m.step == wanted && m.look == look && ins<Atlas>().has(m.patch)) return m.patch.get();
        return nullptr;
    };
    if (isLarge) {
        const int side = sharpSide(longerSide);  // negative, it is the step of a sharp one
        if (const Patch* made = find(-side)) return made;
        if (mayMake)
            if (const Pixels* large = sharp(side)) {
                const Patch* made = keep(-side, look, *large);
                sharp_.erase(side);  // the atlas has it now
                return made;
            }
        ins<Gallery>().isUnfinished = true;
        for (int other : sharpSides)  // a figure that grows or shrinks is still shown sharp
            if (const Patch* made = find(-other)) return made;
        step = std::max(step, 0);  // the smaller one does until then
    }
    if (const Patch* made = find(step)) return made;
    if (!mayMake) {  // what grows or shrinks is stretched until there is time for its new size
        for (int by = 1; by <= 4; by++)
            for (const int other : {step - by, step + by})
                if (const Patch* made = find(other)) return made;
        return nullptr;
    }

    const Atlas::Making making(ins<Atlas>());
    const float scale = std::exp2(float(-step) / 4);
    const auto side = [scale](int pixels) { return std::max(1, int(std::lround(float(pixels) * scale))); };
    if (shape_) return keep(step, look, shape_(side(size_.x)));
    if (step == 0) return keep(step, look, original());
    return keep(step, look, original().scaled({side(size_.x), side(size_.y)}));
}

const Pixels* Sizes::sharp(int side) {
    auto& sharp = sharp_[side];
    if (sharp) return sharp->isReady ? &sharp->pixels : nullptr;
    sharp = std::make_shared<Sharp>();
    runOnWorker(
        [side, made = sharp, from = original()] {
            const Pixels large = from.sharpened(sharpSides.front());  // smaller ones would lose their contours
            const auto length = [side](int pixels) { return pixels * side / sharpSides.front(); };
            made->pixels = large.scaled({length(large.size.x), length(large.size.y)});
            made->isReady = true;
        },
        [] {});
    return nullptr;
}

const Patch* Sizes::keep(int step, Look look, const Pixels& pixels) {
    const Atlas::Making making(ins<Atlas>());
    std::erase_if(made_, [](auto& m) { return !m.patch->sheet; });
    const auto add = [](const Pixels& p) { return ins<Atlas>().add(p); };
    const PatchPtr patch = look == Look::Grey    ? add(pixels.grey())
                           : look == Look::White ? add(pixels.white())
                                                 : add(pixels);
    return made_.emplace_back(Made{step, look, patch}).patch.get();
}

bool Sizes::tidy() {
    if (make_) original_ = {};
    sharp_.clear();
    std::erase_if(made_, [](auto& m) { return !m.patch->sheet; });
    return !made_.empty();
}

const Art& Gallery::of(const Picture& picture) {
    if (picture.art) return *picture.art;
    if (!picture.drawn && !picture.file.empty()) {
        const Area part{int(picture.part.x), int(picture.part.y), int(picture.part.width), int(picture.part.height)};
        const auto image = known(fmt::format("{} {},{},{},{}", picture.file, part.x, part.y, part.width, part.height),
                                 [file = picture.file, part] {
                                     const Pixels whole = Pixels::from(IMG_Load(file.c_str()));
                                     return part.width > 0 && whole.size.x ? whole.part(part) : whole;
                                 });
        if (image->size().x)
            picture.art = std::make_shared<Art>(Art{.image = image});
        else
            log(Level::Error, "unreadable picture: " + picture.file);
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
        const auto key = row->glyph + row->name;
        const auto spot = [&](int most, bool isSoft) {
            auto& known = known_[key];
            const auto shape = [top = row->box, bottom = row->bottom, isSoft](int side) {
                return roundSpot(side, top, bottom, isSoft);
            };
            if (!known) known = std::make_shared<Sizes>(most, shape);
            return std::make_shared<Art>(Art{.image = known});
        };
        if (row->glyph == "~") return spot(64, true);
        if (row->glyph == "o") return spot(512, false);
        if (row->glyph == "*")
            return std::make_shared<Art>(Art{.image = known(key, [c = row->box] { return sunburst(c); })});
        art->box = row->box, art->bottom = row->bottom, art->rim = row->rim;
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

std::shared_ptr<Sizes> Gallery::known(const std::string& key, const Sizes::Make& make, float softFrom) {
    auto& known = known_[key];
    if (!known) known = std::make_shared<Sizes>(make, softFrom);
    return known;
}

void Gallery::tidy() {
    ins<Atlas>().tidy();
    forget();
}

void Gallery::shrink(std::size_t limit) {
    if (ins<Atlas>().shrink(limit)) forget();
}

void Gallery::forget() {
    letters_.tidy();
    std::erase_if(known_, [](auto& one) { return !one.second->tidy() && one.second.use_count() == 1; });
}

std::shared_ptr<Sizes> Gallery::glyph(const std::string& text, bool isContoured) {
    constexpr float contour = .036f;  // of the glyph's size
    constexpr std::uint32_t darkBrown = 0x3F2212;
    constexpr float softFrom = 200;
    const auto make = [this, text, isContoured] {
        const auto [own, isNew] = drawings_.try_emplace(text);
        if (isNew) own->second = drawing(ins<Painter>(), text);
        const Pixels whole = own->second.size.x ? own->second : letters_.emoji(text);
        const Area ink = inked(whole);
        if (!ink.width) log(Level::Error, "pictures.txt: the font has no picture for " + text);
        if (!ink.width || !isContoured) return whole.framed(ink);
        return whole.part(ink).contoured(contour * float(std::max(ink.width, ink.height)), darkBrown);
    };
    return known(text + (isContoured ? "+" : ""), make, softFrom);
}

std::shared_ptr<Sizes> Gallery::figure(const std::string& text, std::string_view traits) {
    constexpr float softFrom = 270;
    return known(
        text + "@" + std::string(traits),
        [this, text, traits = std::string(traits)] {
            Painter& painter = ins<Painter>();
            return faces_.figure(painter, text, traits, [&](const std::string& part, Rect place) {
                Picture picture;
                picture.art = std::make_shared<Art>(Art{.image = glyph(part, true), .drawn = true});
                painter.picture(picture, place);
            });
        },
        softFrom);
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
        if (std::string rim; words >> rim) row.rim = Colour::of(rim);
        rows_.push_back(std::move(row));
    }
}

}
