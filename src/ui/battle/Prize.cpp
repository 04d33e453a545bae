#include "ui/battle/Prize.h"

#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/DataManager.h"
#include "ui/battle/XCommonTools.h"
#include "ui/garden/GardenGainElementWindow.h"

#include <cmath>

namespace DAded {
using eng::Colour;

namespace {
constexpr Vec2 place{0, 5};
constexpr int freedIn = 1770;   // ms until he is out and has been cheered
constexpr float opening = .8f;  // seconds in which he shakes the bars
constexpr int calls = 3;        // seconds of the wave in which he calls for help
constexpr float width = 1.5f, height = 1.6f;
const Colour wood{.5f, .32f, .16f}, light{.72f, .5f, .27f};

struct Prize {
    const HeroCfg* hero{};
    bool hasBee{};
};

// Nobody calls for help who already fights for the garden. Bees are always welcome.
Prize PrizeOf(const BaseBattle& battle) {
    Prize found;
    if (battle.waves.CurrentWaveIndex + 1 != std::ssize(battle.waves.All)) return found;
    const int bee = DataManager::GlobalCfgs(GlobalConfig::GardenItemsBeeID).Int();
    for (const auto& [id, count] : battle.result.firstRewards) {
        found.hasBee |= id == bee;
        if (RewardTools::GetRewardTypeById(id) != RewardType::Hero) continue;
        const auto* prize = TableManager::Ins().Row<HeroCfg>(id);
        const auto isSame = [prize](const HeroData& own) { return own.IsKindOf(*prize); };
        if (prize && !found.hero && std::ranges::none_of(battle.offers.HeroListLocation(), isSame)) found.hero = prize;
    }
    return found;
}

Prize FreedIn(const BaseBattle& battle) { return battle.BattleState == EBattleState::Win ? PrizeOf(battle) : Prize{}; }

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

void DrawPrize(const BaseBattle& battle, float sinceVictory, Sketch& sketch) {
    const bool isWon = battle.BattleState == EBattleState::Win;
    const Prize prize = battle.InBattle() || isWon ? PrizeOf(battle) : Prize{};
    if (!prize.hero && !prize.hasBee) return;
    const float time = float(battle.now) / 1000;
    const float broken = isWon ? std::clamp((sinceVictory - opening) * 2, 0.f, 1.f) : 0;
    const float shake = isWon && broken <= 0 ? std::sin(sinceVictory * 40) * .05f : 0;
    const float jump = broken > 0 ? std::abs(std::sin((sinceVictory - opening) * 7)) * .7f : 0;
    const float breath = 1 + .03f * std::sin(time * 3);
    sketch.Add(Sketch::Bodies, eng::load<eng::Picture>("spot"), place, {width * 1.2f, .5f}, {0, 0, 0, .2f}, 0,
               place.y + .01f);
    if (prize.hero)
        sketch.Add(Sketch::Bodies, eng::load<eng::Picture>(XCommonTools::HeroFigure(prize.hero->ID, isWon ? "" : "h")),
                   place + Vec2{shake, .75f + jump}, Vec2{1.25f, 1.25f * breath} * (1 + .3f * broken), {}, 0, place.y);
    if (prize.hasBee) {  // it flies about, above whoever sits there too
        const float size = prize.hero ? .55f : .95f;
        const Vec2 flight{.3f * std::sin(time * 2.3f) + 1.2f * broken, .12f * std::sin(time * 5) + 1.5f * jump};
        sketch.Add(Sketch::Bodies, eng::load<eng::Picture>("bee"),
                   place + Vec2{shake, prize.hero ? 1.35f : .85f} + flight, {size, size}, {}, 0, place.y - .01f);
    }
    DrawCage(broken, sketch);
    if (!isWon && battle.waves.Time < calls)
        sketch.Keep(LanguageManager::Ins().GetString("Battle_Prize"), place + Vec2{0, height + .5f}, .5f, {1, 1, .9f},
                    {.3f, .12f, .05f});
}

eng::Task<> FreePrize(const BaseBattle& battle) {
    const Prize prize = FreedIn(battle);
    if (prize.hero || prize.hasBee) co_await eng::delay(freedIn, eng::Clock::Real);
}

eng::Task<> WelcomeBee(const BaseBattle& battle) {
    if (FreedIn(battle).hasBee)
        co_await UIManager::Ins().ShowWindowAsync<GardenGainElementPresenter>(GainElementType::Bee);
}

}
