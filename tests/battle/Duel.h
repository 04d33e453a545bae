#pragma once

#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "TestFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace DAded {
using ZavUroz::AttrParamFlag, ZavUroz::Ints, ZavUroz::IntRows, ZavUroz::SkillCfg, ZavUroz::SkillConditionCfg,
    ZavUroz::XBuffCfg;
using Values = std::vector<std::pair<AttrType, double>>;

constexpr int spit = 50601, puddle = 50301, fire = 203, nibbler = 10001, slimer = 10002, shellback = 10004,
              grumble = 10005, pincher = 10007;

// [attribute, flag, value], as tables write a change.
inline Ints By(AttrType type, int value, AttrParamFlag flag = AttrParamFlag::Value) {
    return {int(type), int(flag), value};
}

// Side by side with others of its kind, until something ends it.
inline XBuffCfg Lasting(IntRows changes, EBuffRemoveType end = {}) {
    return {.Rate = 10000,
            .RemoveTime = int(end),
            .LifeTime = -1,
            .EffectParam = std::move(changes),
            .OverlayType = 2,
            .OverlayNum = 1000};
}

// A wall, pests before it, and a hero who strikes for 100. Nobody walks. Skills, buffs and conditions that no table has
// a case writes itself, so that a rule is one line.
struct Duel : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = ""}};
    BaseBattle battle{{.BattleType = CombatType::Main}, {}};
    Fighter *wall{}, *hero{};

    Duel() {
        eng::make<Tessel::LocalDataManager>().SetEnabled(true);
        battle.BattleState = EBattleState::Battle;
        wall = CreateWall(battle, {0, -3});
        hero = &Hero({0, -4});
        hero->credit = {506001};
        battle.result.heroes = {{.id = 506001}};
    }
    Fighter& Hero(Vec2 at, ECamp camp = ECamp::Player) {
        Fighter& one = battle.fighters.Create(camp == ECamp::Player ? Group::Heroes : Group::OpponentHeroes,
                                              "Prefabs/X_Prefab/Heros/hero_Carrot_1", at);
        one.type = EntityType::HERO;
        one.camp = camp;
        one.state = StateType::Idle;
        one.canBeAttacked = true;
        Give(one, {{AttrType::MaxHP, 100}, {AttrType::HP, 100}, {AttrType::BasicAtk, 100}});
        one.attributes.UpdateAllCur2BaseAttr();
        return one;
    }
    Fighter& Pest(int id, Vec2 at = {0, 2}) {
        Fighter& pest = *CreateMonster(battle, id, at, {});
        pest.canBeAttacked = true;
        battle.targets.UpdateTargetSource(battle);
        return pest;
    }
    Fighter& PestOf(int life, int most = 1000, int id = nibbler) {
        Fighter& pest = Pest(id);
        Give(pest, {{AttrType::MaxHP, most}, {AttrType::HP, life}, {AttrType::Shield, 0}});
        return pest;
    }
    static void Give(Fighter& who, const Values& values) {
        for (const auto& [type, value] : values) who.attributes.SetValue(type, value);
    }

    // A row of the test's own takes the place of a shipped one, from the last one on. Its ID:
    template <class T> int Own(T row) {
        auto& rows = const_cast<std::vector<T>&>(Tessel::TableManager::Ins().Rows<T>());
        T& place = rows[rows.size() - 1 - owned_[&rows]++ % rows.size()];
        row.ID = place.ID;
        place = std::move(row);
        return place.ID;
    }
    int When(ConditionType event, Ints params = {}) {
        return Own(SkillConditionCfg{.Type = int(ConditionSort::Event), .Condition = int(event), .Params = params});
    }
    int While(AttrType state, int least) {  // of the struck one
        return Own(SkillConditionCfg{
            .Type = int(ConditionSort::State), .Condition = int(state), .Target = 1, .Params = {least}});
    }
    Blow With(int skill) { return {hero->id, battle.skills.Row(skill), 1}; }
    Blow With(SkillCfg skill) {
        const auto type = skill.SkillType ? ESkillType(skill.SkillType) : ESkillType::Trajectory;
        if (!skill.SkillActionType) skill.SkillActionType = int(ESkillAction::Initiative);
        const Listed<SkillKind>* kind = Listed<SkillKind>::first;
        while (kind->type != type) kind = kind->next;
        skill.ID = 900'000 + int(skills_.size());
        return {hero->id, &skills_.emplace_back(SkillRow{std::move(skill), kind}), 1};
    }

    // Whoever gets this buff counts how often he has got it.
    int Note() {
        if (!note_) note_ = Own(Lasting({By(AttrType::LuckyValue, 1)}));
        return note_;
    }
    static int Heard(const Fighter& who) { return who.Value(AttrType::LuckyValue); }
    // A skill that answers with buffs: "conditions, buff".
    int Passive(const IntRows& buffs) {
        const int id = Own(SkillCfg{.SkillActionType = int(ESkillAction::Passive),
                                    .SkillType = int(ESkillType::Trajectory),
                                    .TargetType = 2,
                                    .Buff = buffs});
        if (battle.skills.Row(id)->Buff != buffs) throw std::logic_error("that place is taken by a skill in use");
        return id;
    }
    void Listen(Fighter& who, ConditionType event) {  // and counts how often it happens
        int& ear = ears_[event];
        if (!ear) ear = Passive({{When(event), Note()}});
        AddSkill(battle, who, ear);
    }

    void Run(float seconds) {
        for (int i = 0; i < int(seconds * 50 + .5f); i++) {
            battle.now += 20;
            battle.fighters.Each([&](Fighter& each) {
                TickBuffs(battle, each, .02f);
                TickAttributes(battle, each, .02f);
                ProcessSkill(battle, each);
            });
            battle.shots.FixedStep(battle, .02f);
            battle.fighters.PlaceBodies();
            battle.shots.Frame(battle, .02f);
            app.step(.02f);
        }
    }

private:
    std::map<const void*, std::size_t> owned_;
    std::deque<SkillRow> skills_;
    std::map<ConditionType, int> ears_;
    int note_{};
};
}
