#include "engine/draw/draw.h"

#include "engine/device/device.h"
#include "engine/draw/art.h"
#include "engine/draw/paint.h"
#include "engine/draw/stage.h"
#include "engine/text.h"

#include <cmath>
#include <SDL_image.h>

namespace eng {
BEHAVIOUR(Camera, half, draws)
BEHAVIOUR(SortGroup, sort)
BEHAVIOUR(Sprite, sort, colour, flash, glow, shown, picture, size, stands)
BEHAVIOUR(Label, sort, colour, shown, text, font, height, outline, outlineWidth)
BEHAVIOUR(Line, sort, colour, glow, shown, points, width, picture, jag, life)

namespace {
constexpr float shakesPerSecond = 11;

// The two corners of a box around a turned and scaled place.
Rect boundsOf(const Pose& pose, Rect local) {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (Vec2 corner : {Vec2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
        const Vec3 at = pose.toWorld(Vec3{local.x + local.width * corner.x, local.y + local.height * corner.y});
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
}

int sortLayer(std::string_view name) {
    const auto& layers = ins<Project>().sorting;
    const auto found = std::ranges::find(layers, name);
    if (found != layers.end()) return static_cast<int>(found - layers.begin());
    ins<Assets>().missing("the sorting layer " + std::string(name));
    return 0;
}

bool setSort(void* sort, std::string_view text) {
    const std::size_t comma = text.find(',');
    auto& result = *static_cast<Sort*>(sort) = {};
    if (text.empty()) return true;
    result = {sortLayer(text.substr(0, comma)), comma == text.npos ? 0 : parseInt(text.substr(comma + 1))};
    return true;
}

std::string sortText(const void* sort) {
    const auto& s = *static_cast<const Sort*>(sort);
    const auto& layers = ins<Project>().sorting;
    const auto layer = static_cast<std::size_t>(s.layer);
    return fill("{0},{1}", layer < layers.size() ? layers[layer] : "", s.order);
}

bool Image::save(const std::string& png) const {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(argb.data()), size.x, size.y,
                                                              32, size.x * 4, SDL_PIXELFORMAT_ARGB8888);
    const bool saved = surface && IMG_SavePNG(surface, png.c_str()) == 0;
    SDL_FreeSurface(surface);
    if (!saved) log(Level::Error, "cannot save the picture " + png);
    return saved;
}

PicturePtr Image::picture(std::string name) const {
    Pixels pixels(size);
    std::ranges::transform(argb, pixels.argb.begin(), multiplied);
    Picture picture{.name = std::move(name), .pixels = size};
    picture.art = std::make_shared<Art>(Art{.image = std::make_shared<Sizes>(std::move(pixels))});
    return std::make_shared<const Picture>(std::move(picture));
}

// ---- Cameras ----

Transform Camera::onto(Int2 pixels) const {
    const float scale = static_cast<float>(pixels.y) / (2 * reach());
    const Vec2 centre = object->worldAt().xy() + shaken(),
               middle{static_cast<float>(pixels.x) / 2, static_cast<float>(pixels.y) / 2};
    return {{scale, 0}, {0, -scale}, {middle.x - centre.x * scale, middle.y + centre.y * scale}};
}

// Screen points count from the bottom left, and a shake does not move what is touched.
Vec2 Camera::toScreen(Vec3 world) const {
    const Int2 screen = ins<Device>().screen;
    const Vec2 from = world.xy() - object->worldAt().xy();
    return from * (static_cast<float>(screen.y) / (2 * reach())) +
           Vec2{static_cast<float>(screen.x), static_cast<float>(screen.y)} * .5f;
}

Vec3 Camera::toWorld(Vec2 at) const {
    const Int2 screen = ins<Device>().screen;
    const Vec2 from = at - Vec2{static_cast<float>(screen.x), static_cast<float>(screen.y)} * .5f;
    return object->worldAt().xy() + from * (2 * reach() / static_cast<float>(screen.y));
}

Rect Camera::view() const {
    const Int2 screen = ins<Device>().screen;
    const Vec3 low = toWorld({0, 0}), high = toWorld({static_cast<float>(screen.x), static_cast<float>(screen.y)});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Camera::shake(float units, float seconds) {
    if (shakeUnits_ * shakeLeft() > units) return;
    shakeUnits_ = units, shakeSeconds_ = seconds;
    shakeStart_ = ins<Time>().now;
}

float Camera::shakeLeft() const {
    const auto passed = static_cast<float>(ins<Time>().now - shakeStart_);
    if (passed >= shakeSeconds_) return 0;
    const float left = 1 - passed / shakeSeconds_;
    return left * left;
}

Vec2 Camera::shaken() const {
    const float angle = static_cast<float>(ins<Time>().now - shakeStart_) * shakesPerSecond * 6.28f;
    return Vec2{std::sin(angle), std::cos(angle * 1.3f)} * (shakeUnits_ * shakeLeft());
}

Image Camera::capture(Int2 pixels) {
    Painter& painter = ins<Painter>();
    return painter.draw(pixels, [&] {
        painter.box({0, 0, static_cast<float>(pixels.x), static_cast<float>(pixels.y)}, {.fill = {0, 0, 0, 1}});
        ins<Stage>().drawWorld(*this, painter);
    });
}

// ---- What can be drawn ----

Transform standing(const Pose& pose, const Transform& world) {
    const Vec2 x = heading(pose.turn);
    return world * Transform{x * pose.scale.x, Vec2{x.y, -x.x} * pose.scale.y, pose.at.xy()};
}

Rect placeOf(const Picture& picture, Vec2 size) {
    if (size.x == 0) size.x = static_cast<float>(picture.pixels.x) / picture.perUnit;
    if (size.y == 0) size.y = static_cast<float>(picture.pixels.y) / picture.perUnit;
    return {-picture.pivot.x * size.x, (picture.pivot.y - 1) * size.y, size.x, size.y};
}

void drawCentred(Painter& painter, std::string_view text, const TextStyle& style) {
    painter.text(text, {painter.width(text, style) / -2, painter.lineHeight(style) / -2}, style);
}

Rect Drawable::bounds() const {
    const Vec3 at = object->worldAt();
    return {at.x, at.y, 0, 0};
}

Rect Sprite::bounds() const {
    if (!picture) return Drawable::bounds();
    const Rect place = placeOf(*picture, size);
    return boundsOf(object->pose(), {place.x, -place.y - place.height, place.width, place.height});
}

void Sprite::draw(Painter& painter, const Transform& world) const {
    const Clips* clips = object->get<Clips>();
    const Picture* shows = clips ? clips->frame() : nullptr;
    if (!shows) shows = picture.get();
    if (!shows) return;
    const Rect place = placeOf(*shows, size);
    painter.state.transform = standing(object->pose(), world);
    if (clips) {
        const Vec2 foot{place.x + place.width / 2, place.y + place.height};
        painter.state.transform = painter.state.transform * Transform::move(foot) *
                                  clips->pose({place.width, place.height}) * Transform::move(foot * -1);
    }
    painter.picture(*shows, place, {colour, flash, glow}, stands);
}

Rect Label::bounds() const {
    const float width = ins<Painter>().width(text, {.font = font, .size = height});
    return boundsOf(object->pose(), {width / -2, height / -2, width, height});
}

void Label::draw(Painter& painter, const Transform& world) const {
    painter.state.transform = standing(object->pose(), world);
    drawCentred(painter, text,
                {.font = font, .size = height, .colour = colour, .outline = outline, .outlineWidth = outlineWidth});
}

// ---- Lines ----

Rect Line::bounds() const {
    if (points.empty()) return Drawable::bounds();
    Vec2 low = points[0].xy(), high = low;
    for (Vec3 p : points) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Line::onEnable() { age_ = 0; }

void Line::onMotion(float dt) {
    if (!shown) return;
    age_ += dt;
    if (life <= 0 || age_ < life) return;
    shown = false;
    age_ = 0;
}

void Line::draw(Painter& painter, const Transform& world) const {
    constexpr float jagLength = .35f, jagsPerSecond = 20;
    std::vector<Vec2> way;
    for (std::size_t i = 0; i + 1 < points.size(); i++) {
        const Vec2 from = points[i].xy(), on = points[i + 1].xy() - from;
        const int pieces = jag > 0 ? std::max(1, static_cast<int>(on.length() / jagLength)) : 1;
        const Vec2 aside = rotated(on.unit(), 90) * jag;
        for (int k = 0; k < pieces; k++) {
            // The same bolt however often a frame is drawn, another one soon after.
            const auto seed = static_cast<std::uint32_t>(i * 131 + static_cast<std::size_t>(k) * 17) +
                              static_cast<std::uint32_t>(age_ * jagsPerSecond) * 7919u;
            const float off = k ? static_cast<float>((seed * 2654435761u) >> 16 & 0xFFFF) / 32768 - 1 : 0;
            way.push_back(from + on * (static_cast<float>(k) / static_cast<float>(pieces)) + aside * off);
        }
    }
    if (points.size() > 1) way.push_back(points.back().xy());

    Colour fading = colour;
    if (life > 0) fading.a *= std::clamp((life - age_) / life * 3, 0.f, 1.f);
    for (std::size_t i = 0; i + 1 < way.size(); i++) {
        const Vec2 from = world(way[i]), on = world(way[i + 1]) - from;
        const float thick = width * world.scale(), length = on.length();
        painter.state.transform = {};
        if (!picture) {
            painter.line(from, from + on, thick, fading, glow);
            continue;
        }
        const float one =
            thick * static_cast<float>(picture->pixels.x) / static_cast<float>(std::max(1, picture->pixels.y));
        const int times = std::max(1, static_cast<int>(std::lround(length / one)));
        const float step = length / static_cast<float>(times);
        painter.state.transform = Transform::move(from) * Transform::turn(angleOf(on));
        for (int k = 0; k < times; k++)
            painter.picture(*picture, {static_cast<float>(k) * step, thick / -2, step, thick}, {fading, flash, glow});
    }
}

}
