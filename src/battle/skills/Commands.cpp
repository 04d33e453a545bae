#include "battle/skills/Commands.h"

#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/TableManager.h"
#include "engine/play/play.h"
#include "engine/text.h"
#include "meta/common/GameConfig.h"
#include "meta/common/GMCommand.h"

#include <fmt/format.h>
#include <ranges>
#include <sstream>
#include <stdexcept>

namespace DAded {
namespace {
using Words = eng::Play::Words;
constexpr int testHero = 401001;
constexpr int longLife = 5000000;

// One after the other: what stands before a slip is done.
auto Numbers(const Words& words) {
    return words | std::views::transform([](const std::string& word) {
               const int number = eng::parseInt(word);
               return number ? number : throw std::runtime_error("no number: " + word);
           });
}

// Heroes from the backpack, or somebody who only stands on shooting ranges.
Fighter& Hero(BaseBattle& battle) {
    if (Fighter* hero = battle.fighters.Hero()) return *hero;
    const auto role = battle.offers.MakeRole(battle, {.Type = EBagItemType::Hero, .Id = testHero});
    const auto& piece = battle.grid.Add(role, BagGrid::Place::Apart);
    Fighter* hero = CreateHero(battle, piece, battle.map.GenFloors(1).front());
    return hero ? *hero : throw std::runtime_error("there is no hero");
}

Fighter& Chosen(BaseBattle& battle) {
    Fighter* chosen = battle.fighters.Get(eng::ins<ShootingRange>().chosen);
    return chosen && chosen->isActive ? *chosen : Hero(battle);
}

// The first of its kind, or the one that comes after another one.
Fighter* PestOf(const BaseBattle& battle, int id, FighterId after = {}) {
    Fighter* first = nullptr;
    bool isNext = false;
    for (const Group group : {Group::Monsters, Group::Bosses})
        for (Fighter* pest : battle.fighters.All(group)) {
            if (!pest->isActive || pest->monster->ID != id) continue;
            if (isNext) return pest;
            if (!first) first = pest;
            isNext = after && pest->id == after;
        }
    return first;
}

void AddPests(const Words& words) {
    BaseBattle& battle = Fought();
    const Vec2 middle = battle.map.WallPoint() + Vec2{0, 6};  // on the meadow, where they can be watched
    for (int id : Numbers(words)) {
        auto& random = eng::ins<eng::Random>();
        Fighter* pest = CreateMonster(battle, id, middle + random.direction() * 2 + random.direction() * 4, {});
        if (!pest) throw std::runtime_error(fmt::format("there is no pest {}", id));
        Set(battle, *pest, AttrType::HP, longLife);  // first, or he would count as beaten in between
        Set(battle, *pest, AttrType::MaxHP, longLife);
    }
}

// Of several alike, a flag shows which one it is.
void Pick(const Words& words) {
    const BaseBattle& battle = Fought();
    FighterId& chosen = eng::ins<ShootingRange>().chosen;
    const auto flag = [&](bool isOn) {
        Fighter* who = battle.fighters.Get(chosen);
        if (!who || !who->isActive) who = battle.fighters.Hero();
        if (who) who->isFlagged = isOn;
    };
    flag(false);
    const FighterId before = std::exchange(chosen, {});
    for (int id : Numbers(words)) {
        const Fighter* pest = PestOf(battle, id, before);
        chosen = pest ? pest->id : throw std::runtime_error(fmt::format("there is no pest {}", id));
    }
    flag(true);
}

void RemovePests(const Words& words) {
    BaseBattle& battle = Fought();
    const FighterId chosen = eng::ins<ShootingRange>().chosen;
    const auto release = [&](Fighter* pest) {
        if (pest->id == chosen) Pick({});  // it is the hero again
        battle.fighters.Release(*pest);
    };
    int missing = 0;
    for (int id : Numbers(words))
        if (Fighter* pest = PestOf(battle, id))
            release(pest);
        else
            missing = id;
    if (missing) throw std::runtime_error(fmt::format("there is no pest {}", missing));
    if (!words.empty()) return;
    for (const Group group : {Group::Monsters, Group::Bosses})
        for (Fighter* pest : battle.fighters.All(group)) release(pest);
}

const SkillRow& RowOf(BaseBattle& battle, int id) {
    if (!TableManager::Ins().Find<SkillCfg>(id)) throw std::runtime_error("技能ID不存在");
    const SkillRow* row = battle.skills.Row(id);
    return row ? *row : throw std::runtime_error("nobody knows this kind of skill");
}

void Give(const Words& words) {
    BaseBattle& battle = Fought();
    auto& given = eng::ins<ShootingRange>().given;
    for (int id : Numbers(words)) {
        if (std::ranges::find(given, id) != given.end()) continue;
        AddSkill(battle, Chosen(battle), RowOf(battle, id).ID);
        given.push_back(id);
    }
}

void Take(const Words& words) {
    BaseBattle& battle = Fought();
    auto& given = eng::ins<ShootingRange>().given;
    const auto take = [&](int id) {
        RemoveSkill(battle, Chosen(battle), RowOf(battle, id).ID);
        std::erase(given, id);
    };
    std::ranges::for_each(Numbers(words), take);
    if (words.empty()) std::ranges::for_each(std::vector(given), take);
}

void CastNow(const Words& words) {
    BaseBattle& battle = Fought();
    for (int id : Numbers(words)) {
        Fighter& caster = Chosen(battle);
        Cast cast{{caster.id, &RowOf(battle, id), ++battle.counts.skills}};
        battle.targets.GetAttackTargets(battle, cast, cast.targets);
        battle.fighters.Start(caster, DoSkill(battle, cast));
    }
}

std::string Skills(const Words&) {
    std::string ids;
    for (const Skill& skill : Chosen(Fought()).skills)
        if (!skill.isRemoved) ids += (ids.empty() ? "" : " ") + std::to_string(skill.row->ID);
    return ids;
}

// The same on the testers' panel, for the numbers that were typed there: "50601,50501".
template <void (*run)(const Words&)> void Typed(const std::string& text) {
    Words words;
    std::istringstream numbers(text);
    for (std::string word; std::getline(numbers, word, ',');) words.push_back(word);
    if (words.empty()) throw std::runtime_error("请输入ID");
    run(words);
}

template <void (*run)(const Words&)> void All(const std::string&) { run({}); }

std::string Picked() {
    const BaseBattle* battle = BattleManager::Ins().Battle();
    const Fighter* chosen = battle ? battle->fighters.Get(eng::ins<ShootingRange>().chosen) : nullptr;
    return chosen && chosen->isActive ? fmt::format("M-{}", chosen->monster->ID) : "Player";
}

std::string Owner() {
    const Fighter& chosen = Chosen(Fought());
    return std::to_string(chosen.monster ? chosen.monster->ID : chosen.role->Hero->ID);
}

std::string Known() {
    const BaseBattle* battle = BattleManager::Ins().Battle();
    return battle && battle->fighters.Hero() ? Skills({}) : "";
}

constexpr const char* scene = SceneConfig::CombatSceneName;
const Listed<GMCommand> panel[] = {
    Listed{GMCommand{.Place = 40,
                     .Label = "添加怪物",
                     .Scene = scene,
                     .IsTyped = true,
                     .Run = Typed<AddPests>,
                     .Done = "增加怪物ID：{0}"}},
    Listed{GMCommand{.Place = 41,
                     .Label = "删除怪物",
                     .Scene = scene,
                     .IsTyped = true,
                     .Run = Typed<RemovePests>,
                     .Done = "移除怪物ID：{0}"}},
    Listed{
        GMCommand{.Place = 42, .Label = "清空怪物", .Scene = scene, .Run = All<RemovePests>, .Done = "清除所有怪物"}},
    Listed{GMCommand{
        .Place = 43, .Label = "选择怪物", .Scene = scene, .IsTyped = true, .Run = Typed<Pick>, .State = Picked}},
    Listed{GMCommand{.Place = 44, .Label = "选择英雄", .Scene = scene, .Run = All<Pick>}},
    Listed{GMCommand{.Place = 45,
                     .Label = "添加技能",
                     .Scene = scene,
                     .IsTyped = true,
                     .Run = Typed<Give>,
                     .State = Known,
                     .Done = "怪物{1}增加技能ID：{0}",
                     .Whom = Owner}},
    Listed{GMCommand{.Place = 46,
                     .Label = "删除技能",
                     .Scene = scene,
                     .IsTyped = true,
                     .Run = Typed<Take>,
                     .Done = "怪物{1}移除技能ID：{0}",
                     .Whom = Owner}},
    Listed{GMCommand{
        .Place = 47, .Label = "清空技能", .Scene = scene, .Run = All<Take>, .Done = "怪物{1}清空技能", .Whom = Owner}},
};
}

void RegisterSkillCommands() {
    auto& play = eng::ins<eng::Play>();
    play.action("pest PEST …", AddPests);
    play.action("nopest [PEST …]", RemovePests);
    play.action("pick [PEST]", Pick);
    play.action("skill SKILL …", Give);
    play.action("noskill [SKILL …]", Take);
    play.action("cast SKILL …", CastNow);
    play.value("skills", Skills);
}

}
