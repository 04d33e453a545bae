#include "battle/scene/BaseBattle.h"

#include <cmath>

// Circles, swings or draws knots about the place where it was put.
namespace DAded {
namespace {
enum class LinkType { Normal, Inverted };
enum class DestroyType { DisableScript, DisableObject, DisableParent, DestroyObject, DestroyParent };
struct SinePath {
    float Multiplier{1}, XSpeed{1}, XAmp{1}, YSpeed{1}, YAmp{1};
    int LinkAxes{};  // the y wave follows the x wave: so many times as large, or below 0 so many times smaller
    LinkType linkType{};
    bool InvertX{}, InvertY{};
    Vec2 Nudge{};
    int initialDelay{}, autoDestroy{};  // ticks of 1/60 s; 0: it swings for ever
    DestroyType DestroyAction{};        // then it only stops, or it ends
};
FIELDS(SinePath, Multiplier, XSpeed, XAmp, YSpeed, YAmp, LinkAxes, linkType, InvertX, InvertY, Nudge, initialDelay,
       autoDestroy, DestroyAction)

Vec2 At(const SinePath& own, float time) {
    float ySpeed = own.YSpeed, yAmp = own.YAmp;
    if (own.LinkAxes) {
        const float factor = own.LinkAxes > 0 ? float(own.LinkAxes) : 1 / float(own.LinkAxes);
        ySpeed = (own.linkType == LinkType::Normal ? own.XSpeed : own.XAmp) * factor;
        yAmp = (own.linkType == LinkType::Normal ? own.XAmp : own.XSpeed) * factor;
    }
    const auto wave = [&](float amplitude, float speed, auto swing) {
        return amplitude == 0 ? 0 : own.Multiplier * amplitude * swing(time * speed / amplitude);
    };
    const float x = wave(own.XAmp, own.XSpeed, [](float angle) { return std::cos(angle); });
    const float y = wave(yAmp, ySpeed, [](float angle) { return std::sin(angle); });
    return {own.InvertX ? -x : x, own.InvertY ? -y : y};
}

const Listed kind{ShotKind{.name = "SinePath",
                           .read = ReadOwn<SinePath>,
                           .launch =
                               [](BaseBattle&, Shot& shot) {
                                   const auto& own = Own<SinePath>(shot);
                                   shot.from = shot.at - At(own, 0) + own.Nudge;
                               },
                           .move =
                               [](BaseBattle& battle, Shot& shot, float) {
                                   const auto& own = Own<SinePath>(shot);
                                   const float ticks = shot.age * 60, delay = float(std::abs(own.initialDelay));
                                   shot.tail = shot.at;
                                   const bool isOver = own.autoDestroy && ticks >= float(std::abs(own.autoDestroy));
                                   if (ticks >= delay && !isOver) shot.at = shot.from + At(own, (ticks - delay) / 60);
                                   if (isOver && own.DestroyAction != DestroyType::DisableScript)
                                       battle.shots.End(battle, shot);
                               }}};
}
}
