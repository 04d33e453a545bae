#include "engine/draw/roundcut.h"

#include <cmath>
#include <numbers>

namespace eng {
namespace {

Corner between(const Corner& a, const Corner& b, float part) {
    Corner c{a.at + (b.at - a.at) * part, a.from + (b.from - a.from) * part};
    for (std::size_t i = 0; i < 4; i++) c.colour[i] = a.colour[i] + (b.colour[i] - a.colour[i]) * part;
    return c;
}

// A straight piece of the rim; what lies outside it is further than 0 away.
struct Edge {
    Vec2 out;
    float at{};
    float away(Vec2 p) const { return p.x * out.x + p.y * out.y - at; }
};

// What of the polygon is less far away than this, or else what is further.
std::vector<Corner> cut(const std::vector<Corner>& polygon, const Edge& edge, float limit, bool keepsNear = true) {
    std::vector<Corner> kept;
    for (std::size_t i = 0; i < polygon.size(); i++) {
        const Corner &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
        const float fromA = edge.away(a.at) - limit, fromB = edge.away(b.at) - limit;
        if ((fromA <= 0) == keepsNear) kept.push_back(a);
        if ((fromA <= 0) != (fromB <= 0)) kept.push_back(between(a, b, fromA / (fromA - fromB)));
    }
    return kept;
}

std::vector<Edge> edges(const Opening& clip) {
    std::vector<Edge> all;
    const int steps = std::clamp(int(clip.corners / 5), 3, 14);
    const Area& r = clip.round;
    for (int side = 0; side < 4; side++) {
        const bool isRight = side == 0 || side == 3, isLower = side < 2;
        const Vec2 centre{isRight ? float(r.x + r.width) - clip.corners : float(r.x) + clip.corners,
                          isLower ? float(r.y + r.height) - clip.corners : float(r.y) + clip.corners};
        for (int i = 0; i < steps; i++) {
            const float angle = (float(side) + (float(i) + .5f) / float(steps)) * std::numbers::pi_v<float> / 2;
            const Vec2 out{std::cos(angle), std::sin(angle)};
            all.push_back({out, centre.x * out.x + centre.y * out.y + clip.corners});
        }
    }
    return all;
}

}

bool meetsCorners(const Quad& q, const Opening& clip) {
    if (clip.corners <= 0) return false;
    const float left = q.at.x + std::min(0.f, q.right.x) + std::min(0.f, q.down.x),
                top = q.at.y + std::min(0.f, q.right.y) + std::min(0.f, q.down.y);
    const float right = left + std::abs(q.right.x) + std::abs(q.down.x),
                bottom = top + std::abs(q.right.y) + std::abs(q.down.y);
    const Area& r = clip.round;
    const bool isAside = left < float(r.x) + clip.corners || right > float(r.x + r.width) - clip.corners;
    const bool isAbove = top < float(r.y) + clip.corners || bottom > float(r.y + r.height) - clip.corners;
    return isAside && isAbove;
}

void cutRound(std::vector<Corner> polygon, const Opening& clip,
              const std::function<void(std::span<const Corner>)>& give) {
    const auto rim = edges(clip);
    for (const Edge& edge : rim) polygon = cut(polygon, edge, .5f);
    for (const Edge& edge : rim) {
        auto faded = cut(polygon, edge, -.5f, false);
        if (faded.size() < 3) continue;
        for (Corner& c : faded)
            for (float& channel : c.colour) channel *= std::clamp(.5f - edge.away(c.at), 0.f, 1.f);
        give(faded);
        polygon = cut(polygon, edge, -.5f);
    }
    if (polygon.size() > 2) give(polygon);
}

}
