#include "battle/Duel.h"

using namespace DAded;

namespace {
enum Rule { MostLife = 1, Nearest, ByChance, Given, Farthest, ByChanceAgain };  // FilterCondition
enum Whom { Foe = 1, Self, Teammate, Walls, Heroes, Foes, SomeHero };           // TargetType
constexpr float everywhere = 100;

// Four pests before the wall, from the nearest to the farthest: a, b, c and d, and d is a boss. The hero is H, the wall
// W.
struct Aim : Duel {
    std::map<char, FighterId> ids{{'W', wall->id}, {'H', hero->id}};

    Aim() {
        Add('a', {0, -1}, 100);
        Add('b', {3, 1}, 900);
        Add('c', {-4, 3}, 300);
        Add('d', {0, 5}, 500, grumble);
    }
    Fighter& Add(char name, Vec2 at, int life, int kind = nibbler) {
        Fighter& pest = Pest(kind, at);
        Give(pest, {{AttrType::MaxHP, 1000}, {AttrType::HP, life}});
        ids[name] = pest.id;
        battle.fighters.PlaceBodies();
        battle.targets.UpdateTargetSource(battle);
        return pest;
    }
    Fighter& Who(char name) { return *battle.fighters.Get(ids.at(name)); }
    std::string Names(const FighterIds& chosen) const {
        std::string names;
        for (const FighterId id : chosen)
            for (const auto& [name, known] : ids)
                if (known == id) names += name;
        return names;
    }
    std::string AimedAt(char by, SkillCfg skill, FighterId given = {}) {
        Cast cast{With(std::move(skill))};
        cast.by = ids.at(by);
        cast.target = given;
        const Chosen chosen(battle.targets);
        battle.targets.GetAttackTargets(battle, cast, *chosen);
        return Names(*chosen);
    }
    SkillCfg Choose(int rule, int count, float range = everywhere) {
        return {.AttRange = range, .TargetType = Foe, .FilterCondition = {rule, count}};
    }
};
}

TEST_F(Aim, ASkillChoosesAsItsRowSays) {
    const struct {
        const char* rule;
        int by, count;
        char tapped;
        const char* chosen;
    } cases[] = {
        {"the nearest to the wall", Nearest, 1, 0, "a"},
        {"three of them", Nearest, 3, 0, "abc"},
        {"more than there are", Nearest, 9, 0, "abcd"},
        {"nobody", Nearest, 0, 0, ""},
        {"the farthest", Farthest, 2, 0, "dc"},
        {"those with most life", MostLife, 3, 0, "bdc"},
        {"whom the player has tapped", Nearest, 1, 'c', "c"},
        {"him first, then the others", Nearest, 2, 'c', "ca"},
        {"that is no rule", 9, 1, 0, ""},
    };
    for (const auto& each : cases) {
        battle.targets.ManualOperationTarget = each.tapped ? ids[each.tapped] : FighterId{};
        EXPECT_EQ(AimedAt('H', Choose(each.by, each.count)), each.chosen) << each.rule;
    }
}

TEST_F(Aim, WhoComesAfterTheLastOneIsSeenAtOnce) {
    for (char name : {'a', 'b', 'c'}) battle.fighters.Release(Who(name));
    Fighter& next = *CreateMonster(battle, nibbler, {0, 0}, {});
    next.canBeAttacked = true;
    ids['n'] = next.id;
    EXPECT_EQ(AimedAt('H', Choose(Nearest, 9)), "d") << "not before they are counted anew";
    battle.fighters.Release(Who('d'));
    EXPECT_EQ(AimedAt('H', Choose(Nearest, 9)), "n");
}

TEST_F(Aim, ChanceIsFairAndDrawsNobodyTwiceUnlessItMay) {
    const struct {
        int rule, count;
        bool repeats;
    } cases[] = {{ByChance, 2, false}, {ByChanceAgain, 2, true}};
    for (const auto& each : cases) {
        std::map<char, int> drawn;
        int twice = 0;
        for (int i = 0; i < 1000; i++) {
            const std::string names = AimedAt('H', Choose(each.rule, each.count));
            ASSERT_EQ(names.size(), 2u);
            twice += names[0] == names[1];
            for (char name : names) drawn[name]++;
        }
        for (char name : {'a', 'b', 'c', 'd'}) EXPECT_NEAR(drawn[name], 500, 100) << name << ' ' << each.rule;
        EXPECT_NEAR(twice, each.repeats ? 250 : 0, each.repeats ? 60 : 0) << each.rule;
    }
    for (int rule : {ByChance, ByChanceAgain}) EXPECT_EQ(AimedAt('H', Choose(rule, 9)).size(), 4u) << "all there are";
}

TEST_F(Aim, NobodyAimsAtWhoCannotBeStruck) {
    const struct {
        const char* rule;
        void (*make)(Fighter&);
        const char* chosen;
    } cases[] = {
        {"he stands there", [](Fighter&) {}, "a"},
        {"he is gone", [](Fighter& pest) { pest.isActive = false; }, "b"},
        {"he has just come", [](Fighter& pest) { pest.canBeAttacked = false; }, "b"},
        {"he is dead", [](Fighter& pest) { pest.attributes.SetValue(AttrType::HP, 0); }, "b"},
        {"he is under the earth", [](Fighter& pest) { pest.attributes.SetValue(AttrType::Conceal, 1); }, "b"},
        {"he is far to the left", [](Fighter& pest) { pest.at.x = -15; }, "b"},
        {"he is almost there", [](Fighter& pest) { pest.at.x = 14.9f; }, "a"},
        {"he is behind the bars", [](Fighter& pest) { pest.at.y = TargetFactory::sight; }, "b"},
    };
    for (const auto& each : cases) {
        battle.fighters.Release(Who('a'));
        Fighter& pest = Add('a', {0, -1}, 100);
        each.make(pest);
        battle.targets.UpdateTargetSource(battle);
        EXPECT_EQ(AimedAt('H', Choose(Nearest, 1)), each.chosen) << each.rule;
    }
}

// Measured from the wall, and only by the height; who stands half a step farther is still in reach.
TEST_F(Aim, ASkillReachesAsFarAsItsRowSaysAndALittleMore) {
    const float toB = std::abs(Who('b').HitPoint().y - wall->at.y);
    EXPECT_EQ(AimedAt('H', Choose(Nearest, 9, toB - .49f)), "ab");
    EXPECT_EQ(AimedAt('H', Choose(Nearest, 9, toB - .51f)), "a");
    EXPECT_EQ(AimedAt('H', Choose(MostLife, 1, .1f)), "b") << "with most life, wherever he is";

    Give(*hero, {{AttrType::SkillRangeAdd, 20000}});
    EXPECT_EQ(AimedAt('H', Choose(Nearest, 9, toB - 2.49f)), "ab") << "his arms are two steps longer";
    battle.targets.ManualOperationTarget = ids['d'];
    EXPECT_EQ(AimedAt('H', Choose(Nearest, 1, 2)), "a") << "too far to be tapped";
    Give(Who('d'), {{AttrType::HP, 0}});
    AimedAt('H', Choose(Nearest, 1));
    EXPECT_FALSE(battle.targets.ManualOperationTarget) << "he is dead, and forgotten";
}

TEST_F(Aim, SomeSkillsLeaveSomeOut) {
    SkillCfg skill = Choose(Nearest, 9);
    skill.ExcludeType = {Who('a').monster->SpecialType};
    EXPECT_EQ(AimedAt('H', skill), "");
    const FighterId struck[]{ids['a'], ids['c']};
    const Chosen chosen(battle.targets);
    battle.targets.SelectTargets(battle, With(Choose(Nearest, 9)), {.except = struck}, *chosen);
    EXPECT_EQ(Names(*chosen), "bd");
    // From a place in the field the whole way counts.
    battle.targets.SelectTargets(battle, With(Choose(Nearest, 9, 2)), {.at = Who('b').HitPoint(), .isFromWall = false},
                                 *chosen);
    EXPECT_EQ(Names(*chosen), "b");
}

TEST_F(Aim, EverybodyAimsAtWhomHisSkillIsMeantFor) {
    ids['I'] = Hero({1, -4}).id;
    Hero({2, -4}).isActive = false;
    const struct {
        const char* rule;
        char by;
        int whom;
        float range;
        const char* chosen;
    } cases[] = {
        {"a hero at a pest", 'H', Foe, everywhere, "a"},
        {"at himself", 'H', Self, everywhere, "H"},
        {"at the wall", 'H', Walls, everywhere, "W"},
        {"a pest at the wall", 'a', Foe, 3, "W"},
        {"not from there", 'c', Foe, 3, ""},
        {"at itself", 'a', Self, 3, "a"},
        {"at the nearest of its own", 'c', Teammate, everywhere, "a"},
        {"at the wall, wherever it is", 'd', Walls, 1, "W"},
        {"at heroes, once the wall is in reach", 'a', Heroes, 3, "HI"},
        {"not from there", 'c', Heroes, 3, ""},
        {"also by chance", 'a', SomeHero, 3, "HI"},
    };
    for (const auto& each : cases) {
        SkillCfg skill = Choose(each.whom == Heroes || each.whom == SomeHero ? ByChance : Nearest, 1, each.range);
        skill.TargetType = each.whom;
        if (each.whom >= Heroes) skill.FilterCondition[1] = 2;
        EXPECT_EQ(AimedAt(each.by, skill), each.chosen) << each.rule;
    }
    SkillCfg one = Choose(ByChance, 1, 3);
    one.TargetType = Heroes;
    EXPECT_EQ(AimedAt('a', one).size(), 1u);
    EXPECT_EQ(AimedAt('H', Choose(Given, 1), ids['c']), "c") << "somebody else has chosen";
    EXPECT_EQ(AimedAt('H', Choose(Given, 1)), "") << "nobody has";
    Give(*wall, {{AttrType::HP, 0}});
    EXPECT_EQ(AimedAt('a', Choose(Nearest, 1, 3)), "") << "the wall has fallen";
}

TEST_F(Aim, APestReachesTheWallALittleSoonerWhereNobodyDefendsTheNight) {
    const float far = std::abs(wall->HitPoint().y - Who('a').at.y);
    EXPECT_EQ(AimedAt('a', Choose(Nearest, 1, far)), "W");
    battle.BattleData.BattleType = CombatType::Devils;
    EXPECT_EQ(AimedAt('a', Choose(Nearest, 1, far - .5f)), "") << "a hero stands there";
    battle.fighters.Release(*hero);
    battle.fighters.Sweep();
    EXPECT_EQ(AimedAt('a', Choose(Nearest, 1, far - .5f)), "W");
    EXPECT_EQ(AimedAt('a', Choose(Nearest, 1, far - 1)), "");
}

// Who gets the buffs of a skill that has struck c
TEST_F(Aim, BuffsGoToThoseWhomTheirSkillNames) {
    ids['I'] = Hero({1, -4}).id;
    ids['X'] = Hero({0, 4}, ECamp::Opponent).id;
    ids['Y'] = Hero({1, 4}, ECamp::Opponent).id;
    Who('b').isActive = false;
    const struct {
        char by;
        const char* chosen[6];  // by TargetType, from 1 on
    } cases[] = {
        {'H', {"c", "H", "HI", "W", "c", "acd"}},
        {'W', {"c", "W", "HI", "W", "c", "acd"}},
        {'a', {"c", "a", "acd", "W", "c", "HI"}},
        {'X', {"c", "X", "XY", "", "c", "acd"}},
    };
    for (const auto& each : cases)
        for (int whom = 1; whom <= 6; whom++) {
            Blow blow = With(SkillCfg{.TargetType = whom});
            blow.by = ids[each.by];
            const Chosen chosen(battle.targets);
            battle.targets.GetTarget(battle, blow, ids['c'], *chosen);
            EXPECT_EQ(Names(*chosen), each.chosen[whom - 1]) << each.by << ' ' << whom;
        }
}

TEST_F(Aim, InADuelTheOtherSideIsMeant) {
    battle.targets.IsDuel = true;
    ids['I'] = Hero({1, -4}).id;
    ids['X'] = Hero({0, 4}, ECamp::Opponent).id;
    ids['Y'] = Hero({1, 4}, ECamp::Opponent).id;
    ids['V'] = CreateWall(battle, {0, 6}, ECamp::Opponent)->id;
    const struct {
        const char* rule;
        char by;
        int whom, filter, count;
        const char* chosen;
    } cases[] = {
        {"the others", 'H', Foe, Nearest, 2, "XY"},        {"and they us", 'X', Foe, Nearest, 2, "HI"},
        {"there is no such rule", 'H', Foe, 0, 2, ""},     {"nor this one", 'H', Foe, 7, 2, ""},
        {"his own wall", 'X', Walls, Nearest, 2, "V"},     {"our own", 'H', Walls, Nearest, 2, "W"},
        {"his own heroes", 'X', Heroes, Nearest, 2, "XY"}, {"our own", 'H', Heroes, Nearest, 2, "HI"},
    };
    for (const auto& each : cases) {
        std::string names =
            AimedAt(each.by, {.AttRange = 1, .TargetType = each.whom, .FilterCondition = {each.filter, each.count}});
        std::ranges::sort(names);
        EXPECT_EQ(names, each.chosen) << each.rule;
    }
    for (int i = 0; i < 9; i++)
        EXPECT_EQ(AimedAt('H', Choose(Nearest, 2)), "XY") << "nobody is left out: as they stand";
    for (const auto& make : std::initializer_list<void (*)(Fighter&)>{
             [](Fighter& foe) { foe.canBeAttacked = false; }, [](Fighter& foe) { foe.isActive = false; },
             [](Fighter& foe) { foe.state = StateType::Prepare; },
             [](Fighter& foe) { foe.attributes.SetValue(AttrType::HP, 0); }}) {
        Fighter& foe = Who('Y');
        const Fighter before{.state = foe.state, .isActive = foe.isActive, .canBeAttacked = foe.canBeAttacked};
        make(foe);
        EXPECT_EQ(AimedAt('H', Choose(Nearest, 2)), "X");
        foe.state = before.state, foe.isActive = before.isActive, foe.canBeAttacked = before.canBeAttacked;
    }
}

TEST_F(Aim, AHoleDrawsInWhoIsNear) {
    const auto near = [&](Vec2 centre, float range) {
        const Chosen chosen(battle.targets);
        battle.targets.SelectRangTargets(battle, centre, range, *chosen);
        return Names(*chosen);
    };
    const Vec2 at = Who('b').HitPoint();
    EXPECT_EQ(near(at, 0), "b");
    EXPECT_EQ(near(at, everywhere), "abc") << "no bosses";
    Give(Who('b'), {{AttrType::Conceal, 1}});
    Who('a').state = StateType::Death;
    Who('c').state = StateType::Prepare;
    EXPECT_EQ(near(at, everywhere), "");
    Who('c').state = StateType::Move;
    Who('c').at.x = 15;
    EXPECT_EQ(near(at, everywhere), "");
}

TEST_F(Aim, WhatIsInSightIsChosenByItsOwnRules) {
    using enum TargetFactory::Sight;
    const struct {
        TargetFactory::Sight order;
        int count;
        float range;
        const char* chosen;
    } cases[] = {{Nearest, 2, everywhere, "ab"},
                 {Weakest, 2, everywhere, "ac"},
                 {Nearest, 99, everywhere, "abc"},
                 {Nearest, 9, 6, "ab"}};
    for (const auto& each : cases) {
        const Chosen chosen(battle.targets);
        battle.targets.SelectInSight(battle, With(SkillCfg{.AttRange = each.range, .FilterCondition = {each.count}}),
                                     each.order, *chosen);
        EXPECT_EQ(Names(*chosen), each.chosen) << int(each.order) << ' ' << each.count;
    }
}
