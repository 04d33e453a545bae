#include "battle/Duel.h"

using namespace DAded;

namespace {
struct Numbers {
    double before, now;
};
}

TEST_F(Duel, EventsHoldAtTheVeryMomentTheyName) {
    using enum ConditionType;
    const struct {
        const char* rule;
        ConditionType event;
        Ints params;
        Numbers holds;
        std::vector<Numbers> not_;
    } cases[] = {
        {"one of these drops", PickUpDrop, {5, 7}, {0, 7}, {{0, 6}}},
        {"life has fallen to 30 %", AttackerHPLow, {3000}, {.31, .3}, {{.3, .2}, {.4, .31}}},
        {"the struck one's, too", BeAttackerHPLow, {3000}, {.31, .3}, {{.3, .2}, {.4, .31}}},
        {"life has come back to 30 %", AttackerHPHig, {3000}, {.29, .3}, {{.3, .4}, {.2, .29}}},
        {"the struck one's, too", BeAttackerHPHig, {3000}, {.29, .3}, {{.3, .4}, {.2, .29}}},
        {"each tenth pest", KillMonsterNum, {10}, {0, 20}, {{0, 21}}},
        {"each third roll", ShopRefresh, {3}, {0, 6}, {{0, 7}}},
        {"none is a multiple of nothing", ShopRefresh, {}, {0, 0}, {{0, 7}}},
        {"each five steps", MoveDistance, {5}, {4, 6}, {{1, 4}, {1, 6}}},
        {"also in one leap", MoveDistance, {5}, {1, 6.5}, {{1, 3}}},
        {"by this kind of weapon", WeaponDamage, {4, 10000}, {0, 4}, {{0, 5}}},
        {"of this quality", GetQualityItem, {4}, {0, 4}, {{0, 5}}},
        {"the 25th blow on the wall", WallBeAttackCount, {25}, {0, 25}, {{0, 24}, {0, 26}}},
        {"so long he stands", StandTenSec, {8}, {0, 8}, {{0, 7}}},
        {"so many hits", AttackCount, {8}, {0, 9}, {{0, 7}}},
        {"so much poison", PoisoningReach, {2}, {0, 2}, {{0, 1}}},
        {"it would be the end", DeathBlow, {}, {0, 1}, {{0, 0}}},
        {"all have come in time", MonsterCreateEndByTime, {9}, {0, 9}, {{0, 8}}},
        {"now he is near the wall", WallDistanceLessThan, {2}, {2.1, 2}, {{2, 1}, {3, 2.1}}},
        {"from two wisps to three", CheckIrrlichtFromNumToNum, {2, 3}, {2, 3}, {{1, 3}, {2, 4}, {3, 2}}},
        {"it happens, and that is all", Dead, {}, {0, 0}, {}},
    };
    const SkillRow& skill = *battle.skills.Row(spit);
    for (const auto& each : cases) {
        const int condition = When(each.event, each.params);
        const auto holds = [&](ConditionType event, Numbers numbers) {
            return CheckCondition(battle, skill, condition,
                                  {.type = event, .now = numbers.now, .before = numbers.before});
        };
        EXPECT_TRUE(holds(each.event, each.holds)) << each.rule;
        EXPECT_FALSE(holds(Relive, each.holds)) << each.rule << ": something else has happened";
        for (const Numbers& numbers : each.not_)
            EXPECT_FALSE(holds(each.event, numbers)) << each.rule << ' ' << numbers.before << ' ' << numbers.now;
    }
    EXPECT_TRUE(CheckCondition(battle, skill, When(OnAddSkillSelf), {.type = OnAddSkillSelf, .now = spit}));
    EXPECT_FALSE(CheckCondition(battle, skill, When(OnAddSkillSelf), {.type = OnAddSkillSelf, .now = spit + 1}));
    EXPECT_FALSE(CheckCondition(battle, skill, When(AttackerHPLow), {.type = AttackerHPLow, .before = 1}))
        << "it does not say how low";
    EXPECT_FALSE(CheckCondition(battle, skill, 99, {.type = Dead})) << "there is no such condition";
}

TEST_F(Duel, StatesHoldForWhomTheyName) {
    using enum AttrType;
    constexpr int compare = int(ConditionType::ComparePoisoningAndBurning),
                  isNear = int(ConditionType::WallDistanceLessEqual), isFar = int(ConditionType::WallDistanceMore);
    constexpr int struck = 1, striker = 2;
    const struct {
        const char* rule;
        int state, whose;
        Ints least;
        Values values;  // of the struck one
        float y;
        bool holds;
    } cases[] = {
        {"two fires", int(Burning), struck, {2}, {{Burning, 2}}, 0, true},
        {"one is not two", int(Burning), struck, {2}, {{Burning, 1}}, 0, false},
        {"the striker does not burn", int(Burning), striker, {2}, {{Burning, 2}}, 0, false},
        {"but he has his strength", int(BasicAtk), striker, {100}, {}, 0, true},
        {"it does not say how much", int(Burning), struck, {}, {{Burning, 2}}, 0, false},
        {"more fire than poison", compare, struck, {0}, {{Burning, 2}, {Poisoning, 1}}, 0, true},
        {"as much", compare, struck, {1}, {{Burning, 2}, {Poisoning, 2}}, 0, true},
        {"more poison", compare, struck, {2}, {{Burning, 1}, {Poisoning, 2}}, 0, true},
        {"that is not more fire", compare, struck, {0}, {{Burning, 1}, {Poisoning, 2}}, 0, false},
        {"three steps before the wall", isNear, struck, {3}, {}, 0, true},
        {"a little more", isNear, struck, {3}, {}, .1f, false},
        {"that is farther", isFar, struck, {3}, {}, .1f, true},
        {"three are not", isFar, struck, {3}, {}, 0, false},
    };
    for (const auto& each : cases) {
        Fighter& pest = Pest(nibbler, {0, each.y});
        Give(pest, each.values);
        const int condition = Own(SkillConditionCfg{
            .Type = int(ConditionSort::State), .Condition = each.state, .Target = each.whose, .Params = each.least});
        const SkillRow& skill = *battle.skills.Row(spit);
        EXPECT_EQ(CheckCondition(battle, skill, condition, {.attacker = hero, .target = &pest}), each.holds)
            << each.rule;
        EXPECT_FALSE(CheckCondition(battle, skill, condition, {})) << each.rule << ": nobody is there";
    }
}

TEST_F(Duel, HowManyWispsThereAreIsToldOnceWhoeversTheyAre) {
    const int first = Passive({{When(ConditionType::CheckIrrlichtFromNumToNum, {0, 1}), Note()}});
    Fighter& other = Hero({1, -4});
    for (Fighter* who : {hero, &other}) {
        AddSkill(battle, *who, first);
        Set(battle, *who, AttrType::SpeBulletNum, 1);
    }
    EXPECT_EQ((std::vector{Heard(*hero), Heard(other)}), (std::vector{1, 0}));
}

TEST_F(Duel, ASkillKnowsWhatItWaitsFor) {
    const SkillCfg skill{.Condition = {3}, .Buff = {{1, 2, 201}, {4, 202}}};
    for (const auto& [condition, waits] : {std::pair{1, true}, {2, true}, {3, true}, {201, true}, {4, false}})
        EXPECT_EQ(IsHaveMissCondition(skill, condition), waits) << condition;
    EXPECT_FALSE(IsHaveMissCondition({}, 0));
}

TEST_F(Duel, AllWhoAreMeantMustBeWeakEnough) {
    const int half = When(ConditionType::SkillTargetHPValueRate, {5000});
    const struct {
        std::vector<int> lives;
        bool hold;
    } cases[] = {{{}, false}, {{500}, true}, {{501}, false}, {{100, 500}, true}, {{100, 900}, false}};
    for (const auto& each : cases) {
        FighterIds pests;
        for (int life : each.lives) pests.push_back(PestOf(life).id);
        EXPECT_EQ(CheckCondition(battle, *battle.skills.Row(spit), half,
                                 {.type = ConditionType::SkillTargetHPValueRate, .targets = pests}),
                  each.hold)
            << testing::PrintToString(each.lives);
    }
}

TEST_F(Duel, AChanceIsOfTenThousand) {
    const struct {
        Ints chance;
        int least, most;  // of a thousand draws
    } cases[] = {{{}, 0, 0}, {{0}, 0, 0}, {{2500}, 200, 300}, {{10000}, 1000, 1000}};
    for (const auto& each : cases) {
        const int condition = Own(SkillConditionCfg{.Type = int(ConditionSort::Chance), .Params = each.chance});
        int count = 0;
        for (int i = 0; i < 1000; i++) count += CheckCondition(battle, *battle.skills.Row(spit), condition, {});
        EXPECT_TRUE(count >= each.least && count <= each.most) << testing::PrintToString(each.chance) << count;
    }
}

TEST_F(Duel, WhoIsHeldBackAnswersNothing) {
    const struct {
        const char* rule;
        bool isPest;
        void (*hold)(BaseBattle&, Fighter&);
        int heard;
    } cases[] = {
        {"he hears it", false, [](BaseBattle&, Fighter&) {}, 1},
        {"he is carried", false, [](BaseBattle&, Fighter& who) { who.mayCast = false; }, 0},
        {"nobody carries pests", true, [](BaseBattle&, Fighter& who) { who.mayCast = false; }, 1},
        {"he must not attack", false,
         [](BaseBattle&, Fighter& who) { who.attributes.SetValue(AttrType::CanNotAttack, 1); }, 0},
        {"he has lost the skill", false,
         [](BaseBattle& battle, Fighter& who) { RemoveSkills(battle, who, [](const Skill&) { return true; }); }, 0},
        {"too many answers already", false, [](BaseBattle& battle, Fighter&) { battle.counts.depth = 16; }, 0},
        {"one less is fine", false, [](BaseBattle& battle, Fighter&) { battle.counts.depth = 15; }, 1},
    };
    for (const auto& each : cases) {
        Fighter& who = each.isPest ? Pest(nibbler) : Hero({1, -4});
        Listen(who, ConditionType::WaveStart);
        each.hold(battle, who);
        EXPECT_FALSE(Tell(battle, who, {.type = ConditionType::WaveEnd})) << each.rule;
        EXPECT_EQ(Tell(battle, who, {.type = ConditionType::WaveStart}), each.heard) << each.rule;
        EXPECT_EQ(Heard(who), each.heard) << each.rule;
        battle.counts.depth = 0;
    }
}

TEST_F(Duel, NewsReachAllHeroesAndTheWallWhenItIsMeant) {
    Fighter &other = Hero({1, -4}), &gone = Hero({2, -4});
    for (Fighter* who : {hero, &other, &gone, wall}) Listen(*who, ConditionType::WaveStart);
    gone.isActive = false;
    TellHeroes(battle, {ConditionType::WaveStart});
    TellHeroes(battle, {ConditionType::WaveStart}, true);
    EXPECT_EQ((std::vector{Heard(*hero), Heard(other), Heard(gone), Heard(*wall)}), (std::vector{2, 2, 0, 1}));
}

// A passive skill gives what its conditions allow, in the name of who has struck.
TEST_F(Duel, AnAnswerNeedsAllItsConditions) {
    const int wave = When(ConditionType::WaveStart), strong = While(AttrType::BasicAtk, 100),
              burning = While(AttrType::Burning, 1);
    const struct {
        Ints buff;
        int given;
    } cases[] = {{{wave, Note()}, 1},
                 {{wave, strong, Note()}, 1},
                 {{wave, burning, Note()}, 0},
                 {{0, wave, Note()}, 1},
                 {{Note()}, 0},
                 {{}, 0}};
    for (const auto& each : cases) {
        Fighter &who = Hero({1, -4}), &striker = Hero({2, -4});
        AddSkill(battle, who, Passive({each.buff}));
        who.hears = ~std::uint64_t{};
        EXPECT_EQ(Tell(battle, who, {.type = ConditionType::WaveStart, .attacker = &striker, .target = &who}),
                  each.given);
        EXPECT_EQ(Heard(who), each.given) << testing::PrintToString(each.buff);
        if (each.given) EXPECT_EQ(who.buffs[0].from.by, striker.id);
    }
}

// What already holds when a passive skill comes need not wait for its event.
TEST_F(Duel, ANewSkillGivesAtOnceWhatIsCertain) {
    const auto chance = [&](Ints params) {
        return Own(SkillConditionCfg{.Type = int(ConditionSort::Chance), .Params = std::move(params)});
    };
    const auto own = [&](int least) {
        return Own(SkillConditionCfg{
            .Type = int(ConditionSort::State), .Condition = int(AttrType::BasicAtk), .Target = 2, .Params = {least}});
    };
    const struct {
        const char* rule;
        IntRows buffs;
        int given;
    } cases[] = {
        {"certain", {{chance({10000}), Note()}}, 1},
        {"only likely", {{chance({9999}), Note()}}, 0},
        {"no chance at all", {{chance({}), Note()}}, 0},
        {"he is strong enough", {{own(100), Note()}}, 1},
        {"he isn't", {{own(101), Note()}}, 0},
        {"that asks for a struck one", {{While(AttrType::BasicAtk, 1), Note()}}, 0},
        {"both", {{chance({10000}), own(101), Note()}}, 0},
        {"each tenth pest, and none has fallen", {{When(ConditionType::KillMonsterNum, {10}), Note()}}, 0},
        {"whatever he picks up", {{When(ConditionType::PickUpDrop, {5}), Note()}}, 1},
        {"no condition, no buff", {{Note()}}, 0},
        {"one after the other", {{chance({10000}), Note()}, {own(100), Note()}}, 2},
    };
    for (const auto& each : cases) {
        Fighter& who = Hero({1, -4});
        const int skill = Passive(each.buffs);
        TriggerAtOnce(battle, who, {.row = battle.skills.Row(skill)});
        EXPECT_EQ(Heard(who), each.given) << each.rule;
    }
}
