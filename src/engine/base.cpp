/*
 * Does the arithmetic for vectors, angles, colours and curves, keeps the books for references to
 * objects that may vanish, and draws repeatable random numbers. A Tracked and its Refs share one
 * small counted Watch, which outlives the object until the last Ref lets go. The random draws for
 * numbers and directions all come down to share(), which takes scripted values before generated
 * ones.
 */
#include "engine/base.h"

#include "engine/app.h"

#include <charconv>
#include <climits>
#include <cmath>
#include <numbers>

namespace eng {
namespace {
constexpr float degreesPerRadian = 180 / std::numbers::pi_v<float>;
}

float Vec2::length() const { return std::sqrt(x * x + y * y); }
float Vec3::length() const { return std::sqrt(x * x + y * y + z * z); }

Vec2 Vec2::unit() const {
    float size = length();
    return size > 0 ? Vec2{x / size, y / size} : Vec2{};
}

Colour Colour::of(std::string_view hex) {
    std::uint32_t value{};
    bool shaped = (hex.size() == 7 || hex.size() == 9) && hex[0] == '#';
    if (shaped) {
        // from_chars stops quietly at the first character that is no hex digit, so the end has to
        // be checked as well.
        auto [end, error] = std::from_chars(hex.data() + 1, hex.data() + hex.size(), value, 16);
        shaped = error == std::errc{} && end == hex.data() + hex.size();
    }
    if (!shaped) {
        log(Level::Error, "not a colour: \"" + std::string(hex) + "\"");
        return {};
    }
    // Six digits get full alpha: "#FF8000" becomes FF8000FF.
    if (hex.size() == 7) value = value << 8 | 0xFF;
    auto channel = [&](int shift) { return static_cast<float>(value >> shift & 0xFF) / 255; };
    return {channel(24), channel(16), channel(8), channel(0)};
}

float Curve::at(float t) const {
    if (keys.empty()) return 0;
    auto next = std::ranges::find_if(keys, [t](Vec2 key) { return key.x > t; });
    if (next == keys.begin()) return next->y;
    if (next == keys.end()) return keys.back().y;
    // Here a.x <= t < b.x, so the divisor is above zero. Keys (0, 0) and (2, 10) give 2.5 at t =
    // 0.5. Keys are expected in rising x.
    Vec2 a = next[-1], b = *next;
    return a.y + (b.y - a.y) * (t - a.x) / (b.x - a.x);
}

float angleOf(Vec2 v) { return std::atan2(v.y, v.x) * degreesPerRadian; }

Vec2 heading(float degrees) {
    float angle = degrees / degreesPerRadian;
    return {std::cos(angle), std::sin(angle)};
}

Vec2 rotated(Vec2 v, float degrees) {
    Vec2 h = heading(degrees);
    return {v.x * h.x - v.y * h.y, v.x * h.y + v.y * h.x};
}

Colour mixed(Colour a, Colour b, float part) {
    auto mix = [part](float from, float to) { return from + (to - from) * part; };
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

float turnTowards(float from, float to, float part) {
    // The remainder lies in -180..180: from 350 to 10 it is 20, and half the way gives 360. The
    // result is not wrapped.
    return from + std::remainder(to - from, 360.f) * std::clamp(part, 0.f, 1.f);
}

// Not-a-number fails both comparisons. The margin of 1 lets 2147483647.9 still be cut to the
// largest int.
int toInt(double value) { return value > INT_MIN - 1.0 && value < INT_MAX + 1.0 ? static_cast<int>(value) : INT_MIN; }

int clampInt(double value) {
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp<double>(value, INT_MIN, INT_MAX));
}

Tracked::Tracked() { App::count(1); }

Tracked::~Tracked() {
    vanish();
    App::count(-1);
}

void Tracked::vanish() {
    // Set first, so that watch() gives nothing to later Refs. A second call, as from the
    // destructor, finds no watch_ and ends.
    vanished_ = true;
    if (!watch_) return;
    watch_->target = nullptr;
    release(std::exchange(watch_, nullptr));
}

Tracked::Watch* Tracked::watch() {
    if (vanished_) return nullptr;
    // The first Ref brings the count to 2; the object's own share goes in vanish().
    if (!watch_) watch_ = new Watch{this, 1};  // the one reference is its own
    watch_->refs++;
    return watch_;
}

void Tracked::release(Watch* watch) {
    if (watch && --watch->refs == 0) delete watch;
}

void Random::seed(std::uint64_t seed) { state_ = seed; }

void Random::script(std::vector<double> shares) {
    // Reversed so that share() can take the next one off the end.
    std::ranges::reverse(shares);
    script_ = std::move(shares);
}

// SplitMix64: one word of state, and neighbouring seeds give unrelated draws.
std::uint64_t Random::next() {
    std::uint64_t z = state_ += 0x9E3779B97F4A7C15;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    return z ^ z >> 31;
}

double Random::share() {
    // The top 53 bits fit a double exactly, and dividing by the largest such number makes 1
    // reachable. Scripted draws leave state_ as it is.
    if (script_.empty()) return static_cast<double>(next() >> 11) / ((1ull << 53) - 1);
    double share = std::clamp(script_.back(), 0.0, 1.0);
    script_.pop_back();
    return share;
}

int Random::number(int from, int below) {
    if (below <= from) return from;
    auto range = static_cast<std::int64_t>(below) - from;
    auto step = static_cast<std::int64_t>(share() * static_cast<double>(range));
    // A share of 1 would land on below, hence the min: from 2 below 5, a share of 0.5 gives 3 and
    // a share of 1 gives 4.
    return static_cast<int>(from + std::min(step, range - 1));
}

float Random::real(float from, float to) { return static_cast<float>(from + share() * (double{to} - from)); }

Vec2 Random::direction() { return heading(real(0, 360)); }

Vec2 Random::inDisc() {
    Vec2 way = direction();
    // Area grows with the square of the radius, so the root spreads points evenly: a quarter of
    // them fall within half the radius. A script needs two shares here, direction first.
    return way * std::sqrt(real(0, 1));
}
}
