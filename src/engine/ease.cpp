#include "engine/tween.h"

#include <cmath>
#include <numbers>

namespace eng {
namespace {
constexpr float pi = std::numbers::pi_v<float>;

float bounceOut(float u) {
    constexpr float steep = 7.5625f, width = 2.75f;
    for (auto [end, middle, height] : {std::array{1.f, 0.f, 0.f}, {2.f, 1.5f, .75f}, {2.5f, 2.25f, .9375f}})
        if (u < end / width) return steep * (u - middle / width) * (u - middle / width) + height;
    u -= 2.625f / width;
    return steep * u * u + .984375f;
}

// The swing before the goal, and the one after it, which is no mirror picture.
float elastic(float u, bool out, float amplitude, float period) {
    float side = out ? -1.f : 1.f;
    float shift = amplitude < 1 ? period / 4 : period / (2 * pi) * std::asin(1 / amplitude);
    return -side * std::max(amplitude, 1.f) * std::exp2(10 * (u - 1)) *
           std::sin((u - 1 - side * shift) * 2 * pi / period);
}
}

float ease(Ease kind, float part, float overshoot, float period) {
    if (part <= 0 || part >= 1) return part <= 0 ? 0.f : 1.f;
    if (kind == Ease::Linear) return part;
    if (kind < Ease::Linear || kind > Ease::BounceInOut) kind = Ease::QuadOut;

    enum Way { In, Out, InOut };
    Way way = Way((int(kind) - 1) % 3);
    Ease family = Ease(int(kind) - way);
    auto in = [&](float u, bool out) {
        switch (family) {
        case Ease::SineIn: return 1 - std::cos(u * pi / 2);
        case Ease::QuadIn: return u * u;
        case Ease::CubicIn: return u * u * u;
        case Ease::QuartIn: return u * u * u * u;
        case Ease::QuintIn: return u * u * u * u * u;
        case Ease::ExpoIn: return std::exp2(10 * (u - 1));
        case Ease::CircIn: return 1 - std::sqrt(1 - u * u);
        case Ease::ElasticIn: return elastic(u, out, overshoot, period > 0 ? period : way == InOut ? .45f : .3f);
        case Ease::BackIn: {
            float back = way == InOut ? overshoot * 1.525f : overshoot;
            return u * u * ((back + 1) * u - back);
        }
        default: return 1 - bounceOut(1 - u);
        }
    };
    if (way == In) return in(part, false);
    if (way == Out) return 1 - in(1 - part, true);
    return part < .5f ? in(part * 2, false) / 2 : 1 - in(2 - part * 2, true) / 2;
}
}
