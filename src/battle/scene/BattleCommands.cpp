#include "battle/scene/BattleCommands.h"

#include "battle/modes/Skirmish.h"
#include "battle/scene/BaseBattle.h"
#include "battle/skills/Commands.h"
#include "data/TableManager.h"
#include "engine/play/play.h"
#include "engine/text.h"
#include "meta/hero/HeroRoleManager.h"

#include <fmt/format.h>
#include <stdexcept>

namespace DAded {
BaseBattle& Fought() {
    BaseBattle* battle = BattleManager::Ins().Battle();
    return battle ? *battle : throw std::runtime_error("there is no battle");
}

namespace {
using Words = eng::Play::Words;
constexpr int mostSeconds = 600;

long Living(const BaseBattle& battle, std::initializer_list<Group> groups) {
    long count = 0;
    for (Group group : groups)
        count += std::ranges::count_if(battle.fighters.All(group),
                                       [](const Fighter* each) { return each->isActive && !each->IsDead(); });
    return count;
}

void Sweep(BaseBattle& battle) {
    for (Group group : {Group::Monsters, Group::Bosses})
        for (Fighter* each : battle.fighters.All(group)) Set(battle, *each, AttrType::HP, 0);
    if (Fighter* rival = battle.fighters.Wall(ECamp::Opponent)) Set(battle, *rival, AttrType::HP, 0);
}

// All pests fall as they come, and the wall of a rival, until the battle has ended. Questions are still the player's,
// or go to `alone`.
eng::Task<> Win() {
    for (int second = 0; second < mostSeconds; ++second) {
        BaseBattle& battle = Fought();
        if (battle.BattleState >= EBattleState::End) co_return;
        Sweep(battle);
        co_await eng::delay(1000, eng::Clock::Real);
    }
    throw std::runtime_error("the battle does not end");
}

// A special item, or a hero of the player's, where there is room in the backpack
void Lay(const Words& words) {
    BaseBattle& battle = Fought();
    const int id = eng::parseInt(words.at(0)), star = words.size() > 1 ? eng::parseInt(words[1]) : 1;
    BagItem item{.Type = EBagItemType::Hero, .Star = star};
    if (const auto* row = TableManager::Ins().Find<SpecialItemCfg>(id))
        item = SpecialItem(*row);
    else if (const auto* hero = HeroRoleManager::Ins().GetHeroDataWithCid(HeroCid(id)))
        item.Id = int(hero->Uid);
    if (item.Type == EBagItemType::FrozenPlant && !battle.offers.GetFrozenPlant(item)) item.Id = 0;
    if (!item.Id) throw std::runtime_error("nobody can lay " + words[0]);
    item.IsBuy = true;
    auto& piece = battle.grid.Add(battle.offers.MakeRole(battle, item));
    if (const auto at = battle.grid.RoomFor(piece))
        battle.grid.Do(
            {.what = piece.IsCell() ? BagGrid::Drop::Laid : BagGrid::Drop::Placed, .piece = &piece, .at = *at});
    if (piece.IsCell()) battle.grid.OpenLaid();
}

std::string Answer(const Words& words) {
    if (!BattleManager::Ins().Battle()) return "";
    const BaseBattle& battle = Fought();
    const std::string& what = words.at(0);
    const Fighter* wall = battle.fighters.Wall();
    if (what == "state") return std::string(eng::nameOf(battle.BattleState));
    if (what == "kind")
        return fmt::format("{} {}", eng::nameOf(battle.BattleData.BattleType), battle.BattleData.BattleId);
    if (what == "wave") return std::to_string(battle.waves.CurrentWaveIndex + 1);
    if (what == "coins") return std::to_string(battle.player.SilverCoin);
    if (what == "level") return std::to_string(battle.player.Lv);
    if (what == "wall") return std::to_string(wall ? wall->Value(AttrType::HP) : 0);
    if (what == "heroes") return std::to_string(Living(battle, {Group::Heroes}));
    if (what == "pests") return std::to_string(Living(battle, {Group::Monsters, Group::Bosses}));
    if (what == "killed") return std::to_string(battle.result.kills);
    if (what == "clock") return std::to_string(battle.now / 1000);
    throw std::runtime_error("a battle knows nothing of " + what);
}
}

void RegisterBattleCommands() {
    RegisterSkillCommands();
    auto& play = eng::ins<eng::Play>();
    play.value("fight state|kind|wave|coins|level|wall|heroes|pests|killed|clock", Answer);
    // Somebody simple answers in the player's place: all questions, or those that are named.
    play.action("alone [cards] [backpack] [beds]", [](const Words& words) {
        auto& prompts = BattlePrompts::Ins();
        if (words.empty()) prompts = {};
        for (const auto& word : words)
            if (word == "cards")
                prompts.ChooseCards = {};
            else if (word == "backpack")
                prompts.Backpack = {};
            else if (word == "beds")
                prompts.Tend = {};
            else
                throw std::runtime_error("nobody asks for " + word);
    });
    // The windows take the battle for one of another kind; its rules stay.
    play.action("kind NAME", [](const Words& words) {
        const auto kind = eng::named<CombatType>(words.at(0));
        Fought().BattleData.BattleType = kind ? *kind : throw std::runtime_error("there is no kind " + words[0]);
    });
    play.action("notice boss|elite|frenzy", [](const Words& words) {
        static constexpr std::pair<std::string_view, Cue::Kind> notices[]{
            {"boss", Cue::BossComing}, {"elite", Cue::EliteComing}, {"frenzy", Cue::MonsterFrenzy}};
        const auto notice = std::ranges::find(notices, words.at(0), [](auto& each) { return each.first; });
        if (notice == std::end(notices)) throw std::runtime_error("nobody gives notice of " + words[0]);
        Fought().effects.Show({.kind = notice->second});
    });
    play.action("links", [](const Words&) { eng::ins<HelpLines>().areShown ^= true; });
    play.action("coins NUMBER", [](const Words& words) { ChangeSilverCoin(Fought(), eng::parseInt(words.at(0))); });
    play.action("exp NUMBER", [](const Words& words) { ChangeUpgradeExp(Fought(), eng::parseInt(words.at(0))); });
    play.action("lay ITEM|HERO [STAR]", Lay);
    play.action("sweep", [](const Words&) { Sweep(Fought()); });
    play.action("wave NUMBER", [](const Words& words) {
        const int wave = eng::parseInt(words.at(0)), last = int(Fought().waves.All.size());
        if (Fought().InBattle() || wave < 1 || wave > last)
            throw std::runtime_error("not now, or there is no such wave");
        Fought().waves.CurrentWaveIndex = wave - 1;
    });
    play.longAction("win", [](Words) { return Win(); });
    play.action("wall HEALTH [SHIELD]", [](const Words& words) {
        BaseBattle& battle = Fought();
        Fighter* wall = battle.fighters.Wall();
        if (!wall) return;
        Set(battle, *wall, AttrType::HP, eng::parseInt(words.at(0)));
        if (words.size() > 1) Set(battle, *wall, AttrType::ShieldHP, eng::parseInt(words[1]));
    });
    play.action("shots SPEED|off [RATE]", [](const Words& words) {
        auto& pace = eng::ins<ShotPace>();
        pace.speed = pace.rate = 1;
        pace.isShown = pace.perShot > 0;  // the slow machine stays
        if (words.at(0) == "off") return;
        pace.speed = float(eng::parseReal(words[0]));
        pace.rate = words.size() > 1 ? float(eng::parseReal(words[1])) : pace.speed;
        if (pace.speed <= 0 || pace.rate <= 0) throw std::runtime_error("a pace is above 0");
        pace.isShown = true;
    });
    play.action("volley N_NAME[:HURT_TYPE]", [](const Words& words) {
        Fighter* hero = Fought().fighters.Hero();
        if (!hero || !Fought().shots.VolleyFile(words.at(0).substr(0, words[0].find(':'))))
            throw std::runtime_error("there is no hero, or no such volley");
        Arm(*hero, words[0]);
    });
    play.action("throttle PER_SHOT [MOST] [FREE]", [](const Words& words) {
        auto& pace = eng::ins<ShotPace>();
        pace.perShot = float(eng::parseReal(words.at(0)));
        pace.most = words.size() > 1 ? float(eng::parseReal(words[1])) : .9f;
        pace.free = words.size() > 2 ? eng::parseInt(words[2]) : 0;
        if (pace.perShot < 0 || pace.most >= 1) throw std::runtime_error("it can't stand still or run faster");
        pace.isShown = pace.perShot > 0;
        Fought().ApplySpeed();
    });
    play.action("rival HEALTH", [](const Words& words) {  // of the wall on the other side of a duel
        Fighter* wall = Fought().fighters.Wall(ECamp::Opponent);
        if (!wall) throw std::runtime_error("there is no rival");
        Set(Fought(), *wall, AttrType::HP, eng::parseInt(words.at(0)));
    });
}

}
