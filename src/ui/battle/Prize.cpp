#include "ui/battle/Prize.h"

#include "framework/UIManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/DataManager.h"
#include "ui/garden/GardenGainElementWindow.h"

#include <cmath>

namespace DAded {
using eng::Colour;

namespace {
constexpr Vec2 place{0, 5};
constexpr int freedIn = 1770;   // ms until it is out and has been cheered
constexpr float opening = .8f;  // seconds in which it shakes the bars
constexpr float calls = 2.5f;   // seconds of the wave in which it calls for help
constexpr float width = 1.5f, height = 1.6f;
const Colour wood{.5f, .32f, .16f}, light{.72f, .5f, .27f};

bool HasBee(const BaseBattle& battle) {
    return battle.result.firstRewards.has(DataManager::GlobalCfgs(GlobalConfig::GardenItemsBeeID).Int());
}

bool HasCage(const BaseBattle& battle) {
    return battle.waves.CurrentWaveIndex + 1 == std::ssize(battle.waves.All) && HasBee(battle);
}

void DrawCage(float broken, Sketch& sketch) {
    constexpr int bars = 5;
    const auto strip = eng::load<eng::Picture>("dash");
    const Colour fading{1, 1, 1, 1 - broken};
    const auto tinted = [&](Colour c) { return Colour{c.r, c.g, c.b, fading.a}; };
    for (int i = 0; i < bars; i++) {
        const float side = float(i) / (bars - 1) - .5f;
        const Vec2 at = place + Vec2{side * width * (1 + 2 * broken), broken * (1.4f - 3 * broken) + height / 2};
        sketch.Add(Sketch::Bodies, strip, at, {.1f, height}, tinted(light), side * broken * 300, place.y - .02f);
    }
    for (const float level : {0.f, height})
        sketch.Add(Sketch::Bodies, strip, place + Vec2{0, level + (level > 0 ? 1.6f : -.3f) * broken},
                   {width + .2f, .18f}, tinted(wood), broken * 40, place.y - .03f);
}
}

void DrawPrize(const BaseBattle& battle, float sinceState, Sketch& sketch) {
    const bool isWon = battle.BattleState == EBattleState::Win;
    if (!HasCage(battle) || !(battle.InBattle() || isWon)) return;
    const float time = float(battle.now) / 1000;
    const float broken = isWon ? std::clamp((sinceState - opening) * 2, 0.f, 1.f) : 0;
    const float shake = isWon && broken <= 0 ? std::sin(sinceState * 40) * .05f : 0;
    const float jump = broken > 0 ? std::abs(std::sin((sinceState - opening) * 7)) * .7f : 0;
    sketch.Add(Sketch::Bodies, eng::load<eng::Picture>("spot"), place, {width * 1.2f, .5f}, {0, 0, 0, .2f}, 0,
               place.y + .01f);
    const Vec2 flight{.3f * std::sin(time * 2.3f) + 1.2f * broken, .12f * std::sin(time * 5) + 1.5f * jump};
    sketch.Add(Sketch::Bodies, eng::load<eng::Picture>("bee"), place + Vec2{shake, .85f} + flight, {.95f, .95f}, {}, 0,
               place.y - .01f);
    DrawCage(broken, sketch);
    if (!isWon && sinceState < calls)
        sketch.Keep(LanguageManager::Ins().GetString("Garden_StageShow_Save"), place + Vec2{0, height + .5f}, .5f,
                    {1, 1, .9f}, {.3f, .12f, .05f});
}

eng::Task<> FreePrize(const BaseBattle& battle) {
    if (battle.BattleState == EBattleState::Win && HasCage(battle)) co_await eng::delay(freedIn, eng::Clock::Real);
}

eng::Task<> WelcomeBee(const BaseBattle& battle) {
    if (battle.BattleState == EBattleState::Win && HasBee(battle))
        co_await UIManager::Ins().ShowWindowAsync<GardenGainElementPresenter>(GainElementType::Bee);
}

}
