#include "battle/Duel.h"

using namespace DAded;
using enum AttrType;
using enum AttrParamFlag;

namespace {
constexpr int burden = 2;  // XBuffCfg.BuffType

XBuffCfg Burden(IntRows changes) {
    XBuffCfg row = Lasting(std::move(changes));
    row.BuffType = burden;
    return row;
}
}

TEST_F(Duel, AWoundByABurdenIsSettledByItsRules) {
    const struct {
        const char* rule;
        Values hero, target;
        int lost;
    } cases[] = {
        {"plain", {}, {}, 100},
        {"his additions count", {{DmgInc, 1000}}, {}, 110},
        {"those for burdens, too", {{BuffHurtAdd, 1000}}, {}, 110},
        {"he is easily hurt", {}, {{InjuredHurtRate, 1000}}, 110},
        {"he resists burdens", {}, {{BuffResistance, 1000}}, 90},
        {"he has armour", {}, {{Shield, 1000}}, 90},
        {"armour never heals", {}, {{Shield, 10000}, {BuffResistance, 5000}}, 0},
        {"more on the poisoned", {{EnemyPoisoningHurtAdd, 3000}}, {{Poisoning, 1}, {PoisoningResistance, 1000}}, 120},
        {"he is not poisoned", {{EnemyPoisoningHurtAdd, 3000}}, {}, 100},
        {"he resists more than that",
         {{EnemyPoisoningHurtAdd, 3000}},
         {{Poisoning, 1}, {PoisoningResistance, 4000}},
         100},
        {"more on the burning", {{BurningAdd, 3000}}, {{Burning, 1}, {BurningResistance, 1000}}, 120},
        {"nobody can hurt him", {}, {{Unbeatable, 1}}, 0},
        {"a shell", {}, {{ShieldNumb, 1}}, 0},
        {"the shield first", {}, {{ShieldHP, 30}}, 70},
        {"all of it", {}, {{ShieldHP, 130}}, 0},
    };
    const int bite = Own(Burden({By(HP, -100)}));
    for (const auto& each : cases) {
        const auto before = hero->attributes;
        Fighter& pest = PestOf(500);
        Give(*hero, each.hero);
        Give(pest, each.target);
        AddBuff(battle, pest, bite, With(spit));
        EXPECT_EQ(500 - pest.Value(HP), each.lost) << each.rule;
        if (pest.Value(ShieldNumb) > 0) ADD_FAILURE() << "that has cost it its shell";
        if (each.rule == std::string_view("all of it")) EXPECT_EQ(pest.Value(ShieldHP), 30);
        hero->attributes = before;
    }
}

TEST_F(Duel, ABuffChangesWhatItsRowSays) {
    const int mounter = 0, caster = 1, walls = 2;
    const struct {
        const char* rule;
        Ints change, help;
        Values hero, target;
        AttrType what;
        int from, to;
    } cases[] = {
        {"a number", By(Speed, 50), {}, {}, {}, Speed, 100, 150},
        {"a share of what he had at first", By(BasicAtk, 5000, Percent), {}, {}, {{BasicAtk, 300}}, BasicAtk, 300, 304},
        {"this very number", By(Speed, 50, SetValue), {}, {}, {}, Speed, 100, 50},
        {"healing", By(HP, 100), {}, {}, {}, HP, 500, 600},
        {"as good as his who gives it", By(HP, 100), {}, {{HealAdd, 5000}}, {}, HP, 500, 650},
        {"not more than he can have", By(HP, 600), {}, {}, {}, HP, 500, 1000},
        {"no burden: no additions", By(HP, -100), {}, {{DmgInc, 5000}}, {}, HP, 500, 400},
        {"a shield", By(ShieldHP, 100), {}, {}, {}, ShieldHP, 0, 100},
        {"a better one", By(ShieldHP, 100), {}, {}, {{ShieldIncRate, 5000}}, ShieldHP, 0, 225},
        {"half of his own strength",
         By(HP, mounter, HelpValue),
         By(BasicAtk, 5000, CurPercent),
         {},
         {{BasicAtk, 60}},
         HP,
         500,
         530},
        {"of that of who gives it", By(HP, caster, HelpValue), By(BasicAtk, 5000, CurPercent), {}, {}, HP, 500, 550},
        {"of the wall's life", By(HP, walls, HelpValue), By(MaxHP, 1000, CurPercent), {}, {}, HP, 500, 600},
        {"nobody is asked", By(HP, 4, HelpValue), By(MaxHP, 1000, CurPercent), {}, {}, HP, 500, 500},
        {"nothing is asked", By(HP, caster, HelpValue), {}, {}, {}, HP, 500, 500},
        {"rounded down", By(HP, caster, HelpValue), By(BasicAtk, -55, CurPercent), {}, {}, HP, 500, 499},
    };
    for (const auto& each : cases) {
        const auto before = hero->attributes;
        Fighter& pest = PestOf(500);
        Give(pest, {{each.what, each.from}});
        Give(*hero, each.hero);
        Give(pest, each.target);
        XBuffCfg row = Lasting({each.change});
        row.HelpParam = each.help;
        AddBuff(battle, pest, Own(row), With(spit));
        EXPECT_EQ(pest.Value(each.what), each.to) << each.rule;
        hero->attributes = before;
    }
}

TEST_F(Duel, WhatEndsABuffStandsInItsRow) {
    using enum EBuffRemoveType;
    constexpr int least = 0, below = 1, equal = 2, above = 3, most = 4;
    const struct {
        const char* rule;
        EBuffRemoveType end;
        Ints param;
        int times, life;  // it happens so often, and then his life has come to this
        bool isOver;
    } cases[] = {
        {"the wave", WaveEnd, {}, 1, 0, true},
        {"one attack", AfterAttack, {}, 1, 0, true},
        {"not yet the third", AfterAttack, {3}, 2, 0, false},
        {"the third", AfterAttack, {3}, 3, 0, true},
        {"at most 30: 30", AttributeChange, {int(HP), least, 30}, 1, 30, true},
        {"at most 30: 31", AttributeChange, {int(HP), least, 30}, 1, 31, false},
        {"below 30: 30", AttributeChange, {int(HP), below, 30}, 1, 30, false},
        {"below 30: 29", AttributeChange, {int(HP), below, 30}, 1, 29, true},
        {"30: 30", AttributeChange, {int(HP), equal, 30}, 1, 30, true},
        {"30: 31", AttributeChange, {int(HP), equal, 30}, 1, 31, false},
        {"above 30: 30", AttributeChange, {int(HP), above, 30}, 1, 30, false},
        {"above 30: 31", AttributeChange, {int(HP), above, 30}, 1, 31, true},
        {"at least 30: 29", AttributeChange, {int(HP), most, 30}, 1, 29, false},
        {"at least 30: 30", AttributeChange, {int(HP), most, 30}, 1, 30, true},
        {"that is something else", AttributeChange, {int(Speed), equal, 30}, 1, 30, false},
    };
    for (const auto& each : cases) {
        Fighter& pest = PestOf(500);
        XBuffCfg row = Lasting({By(LuckyValue, 1)}, each.end);
        row.RemoveTimeParam = each.param;
        AddBuff(battle, pest, Own(row), With(spit));
        CheckRemove(battle, pest, Move);
        EXPECT_EQ(Heard(pest), 1) << each.rule << ": something else has happened";
        for (int i = 0; i < each.times; i++) CheckRemove(battle, pest, each.end, HP, each.life);
        EXPECT_EQ(Heard(pest), each.isOver ? 0 : 1) << each.rule;
    }
}

TEST_F(Duel, SharesLoseNothingByRounding) {
    const Fighter& strong = *CreateMonster(battle, shellback, {0, 5}, {.factors = {1, 1.4f}});
    EXPECT_EQ(strong.Value(BasicAtk), 56);  // 40 × 1.4, not 55.9999990

    XBuffCfg row = Lasting({By(LuckyValue, 1)}, EBuffRemoveType::AttributeChange);
    row.RemoveTimeParam = {int(HP), 4, 5700};  // from 57 % on
    Fighter& pest = PestOf(1, 100);
    AddBuff(battle, pest, Own(row), With(spit));
    Set(battle, pest, HP, 56);
    EXPECT_EQ(Heard(pest), 1);
    Set(battle, pest, HP, 57);
    EXPECT_EQ(Heard(pest), 0);

    Set(battle, pest, HP, 1);
    Set(battle, pest, RecoverValue, 5700);
    Run(1);
    EXPECT_EQ(pest.Value(HP), 58);

    battle.player.Lv = 20;
    battle.player.attributes.SetValue(ExpGain, 1600);
    battle.OnKilled(Pest(10020));
    EXPECT_EQ(battle.player.Exp, 58);  // 50 × 1.16
}

TEST_F(Duel, EqualBuffsJoinOrTakeEachOthersPlace) {
    constexpr int only = 1, together = 2, newest = 3;
    const struct {
        int overlay, most, value;
        std::size_t buffs;  // that are not over
    } cases[] = {{only, 0, 10, 1}, {together, 2, 20, 2}, {together, 9, 30, 3}, {newest, 0, 10, 1}};
    for (const auto& each : cases) {
        Fighter& pest = PestOf(500);
        XBuffCfg row = Lasting({By(LuckyValue, 10)});
        row.OverlayType = each.overlay;
        row.OverlayNum = each.most;
        const int id = Own(row), other = Own(Lasting({By(Burning, 1)}));
        AddBuff(battle, pest, other, With(spit));
        for (int i = 0; i < 3; i++) AddBuff(battle, pest, id, With(spit));
        Run(.02f);
        EXPECT_EQ(Heard(pest), each.value) << each.overlay;
        EXPECT_EQ(pest.buffs.size(), each.buffs + 1) << each.overlay;
        EXPECT_EQ(pest.Value(Burning), 1) << "others stay";
    }
}

TEST_F(Duel, ABuffWorksInItsOwnTime) {
    const struct {
        const char* rule;
        int interval, times, life;  // ms
        int longer;                 // BuffDurationAdd of its caster
        int type;
        std::vector<int> values;  // at once, and after each half second
    } cases[] = {
        {"at once, for a second", 0, 1, 1000, 0, 1, {1, 1, 0, 0}},
        {"without a pause worth the name", 10, 1, -1, 0, 1, {1, 1, 1, 1}},
        {"each half second", 500, 0, -1, 0, 1, {0, 1, 2, 3}},
        {"twice", 500, 2, -1, 0, 1, {0, 1, 2, 2}},
        {"until it is over", 500, 0, 1000, 0, 1, {0, 1, 0, 0}},
        {"a burden may last longer", 0, 1, 1000, 5000, burden, {1, 1, 1, 0}},
        {"nothing else does", 0, 1, 1000, 5000, 1, {1, 1, 0, 0}},
    };
    for (const auto& each : cases) {
        Fighter& pest = PestOf(500);
        Give(*hero, {{BuffDurationAdd, each.longer}});
        XBuffCfg row = Lasting({By(LuckyValue, 1)}, EBuffRemoveType::TimeOver);
        row.BuffType = each.type;
        row.Interval = each.interval;
        row.ApplyTimes = each.times;
        row.LifeTime = each.life;
        AddBuff(battle, pest, Own(row), With(spit));
        std::vector<int> values{Heard(pest)};
        for (int i = 0; i < 3; i++) {
            Run(.5f);
            values.push_back(Heard(pest));
        }
        EXPECT_EQ(values, each.values) << each.rule;
    }
}

TEST_F(Duel, SomeLetNoBuffLand) {
    const struct {
        const char* rule;
        int pest, rate;
        Values target;
        AttrType what;
        int least, most;  // of a hundred
    } cases[] = {
        {"a boss, as often as the row says", grumble, 5000, {}, LuckyValue, 35, 65},
        {"never", grumble, 0, {}, LuckyValue, 0, 0},
        {"always", grumble, 10000, {}, LuckyValue, 100, 100},
        {"others don't ask", nibbler, 0, {}, LuckyValue, 100, 100},
        {"he does not freeze", nibbler, 10000, {{FrozenResist, 1}}, Frozen, 0, 0},
        {"all else he feels", nibbler, 10000, {{FrozenResist, 1}}, LuckyValue, 100, 100},
    };
    for (const auto& each : cases) {
        Fighter& pest = PestOf(500, 1000, each.pest);
        Give(pest, {{FrozenResist, 0}});
        Give(pest, each.target);
        XBuffCfg row = Lasting({By(each.what, 1)});
        row.Rate = each.rate;
        const int id = Own(row);
        for (int i = 0; i < 100; i++) AddBuff(battle, pest, id, With(spit));
        const int count = pest.Value(each.what);
        EXPECT_TRUE(count >= each.least && count <= each.most) << each.rule << ' ' << count;
        EXPECT_EQ(std::ssize(pest.buffs), count) << each.rule;
    }
}

TEST_F(Duel, ABuffTakesBackWhatItGaveButForWhatStays) {
    const int boon = Own(Lasting({By(Speed, 100), By(HP, 50), By(Speed, 20)}, EBuffRemoveType::WaveEnd));
    for (const auto& [stays, speed] : {std::pair{0, 1000}, {5000, 1060}}) {
        Fighter& pest = PestOf(500);
        Give(pest, {{Speed, 1000}});
        Give(*hero, {{AttrRetainRate, stays}});
        AddBuff(battle, pest, boon, With(spit));
        EXPECT_EQ(pest.Value(Speed), 1120);
        CheckRemove(battle, pest, EBuffRemoveType::WaveEnd);
        CheckRemove(battle, pest, EBuffRemoveType::WaveEnd);  // once
        EXPECT_EQ(std::pair(pest.Value(Speed), pest.Value(HP)), std::pair(speed, 550));
    }
}

TEST_F(Duel, WhatAPestHasUntilItIsStoppedEndsThenAlsoBeforeTheWall) {
    const int zeal = Own(Lasting({By(LuckyValue, 1)}, EBuffRemoveType::MonsterExitState));
    for (const bool hasArrived : {false, true}) {
        Fighter& pest = PestOf(500);
        pest.march.isOn = !hasArrived;
        AddBuff(battle, pest, zeal, With(spit));
        EXPECT_EQ(pest.Value(LuckyValue), 1);
        Set(battle, pest, Frozen, 1);
        EXPECT_EQ(pest.Value(LuckyValue), 0) << hasArrived;
    }
}

TEST_F(Duel, NewsOfABurdenReachWhomTheyConcern) {
    enum Status { None, Poison, Fire };
    const struct {
        const char* rule;
        ConditionType event;
        int status, life, heard;
    } cases[] = {
        {"poison was the end", ConditionType::EnemyDiedByPoisoningOrBurning, Poison, 100, 1},
        {"fire was", ConditionType::EnemyDiedByPoisoningOrBurning, Fire, 100, 1},
        {"it was neither", ConditionType::EnemyDiedByPoisoningOrBurning, None, 100, 0},
        {"it wasn't the end", ConditionType::EnemyDiedByPoisoningOrBurning, Fire, 101, 0},
        {"somebody has fallen", ConditionType::Dead, None, 100, 1},
        {"nobody has", ConditionType::Dead, None, 101, 0},
    };
    for (const auto& each : cases) {
        Fighter &caster = Hero({1, -4}), &pest = PestOf(each.life);
        Listen(caster, each.event);
        XBuffCfg row = Burden({By(HP, -100)});
        row.StatusType = each.status;
        Blow blow = With(spit);
        blow.by = caster.id;
        const int id = Own(row);
        AddBuff(battle, pest, id, blow);
        AddBuff(battle, pest, id, blow);  // the dead die once
        EXPECT_EQ(Heard(caster), each.heard + (each.life == 101)) << each.rule;
        battle.fighters.Release(caster);
    }
}

TEST_F(Duel, BuffsCountForWhoHasGivenThem) {
    const struct {
        const char* rule;
        Ints change;
        bool isOwn;  // he gives it to himself
        int damage, heal;
    } cases[] = {
        {"a wound", By(HP, -30), false, 30, 0},
        {"his own, too", By(HP, -30), true, 30, 0},
        {"healing", By(HP, 30), false, 0, 30},
        {"a shield", By(ShieldHP, 30), false, 0, 30},
        {"speed is neither", By(Speed, 30), false, 0, 0},
    };
    for (const auto& each : cases) {
        battle.result.heroes = {{.id = 506001}};
        Fighter& on = each.isOwn ? *hero : PestOf(500);
        AddBuff(battle, on, Own(Lasting({each.change})), With(spit));
        const auto& own = battle.result.heroes[0];
        EXPECT_EQ(std::pair(own.damage, own.heal), std::pair(std::int64_t(each.damage), std::int64_t(each.heal)))
            << each.rule;
    }
}

TEST_F(Duel, AHelperWinsHisHeroWhatHeDoesToFoesOnly) {
    constexpr int ladybird = 10011;
    Fighter& helper = *CreateSummon(battle, ladybird, {0, 0}, *hero);
    Blow blow = With(spit);
    blow.by = helper.id;
    for (Fighter* on : {&helper, hero, &PestOf(500)}) AddBuff(battle, *on, Own(Lasting({By(HP, -30)})), blow);
    EXPECT_EQ(battle.result.heroes[0].damage, 30);
}

TEST_F(Duel, OnlyWhatAPlayerShouldSeeIsShownOfABuff) {
    struct Seen {
        int numbers, words, flashes;
        bool operator==(const Seen&) const = default;
    };
    const struct {
        const char* rule;
        Ints change;
        Values target;
        bool isOwn;
        Seen seen;
    } cases[] = {
        {"a wound", By(HP, -30), {}, false, {1, 0, 1}},
        {"healing", By(HP, 30), {}, false, {1, 0, 0}},
        {"nothing has changed", By(HP, 30), {{HP, 1000}}, false, {0, 0, 0}},
        {"less than a whole point", By(HP, 30), {{HP, 999.6}}, false, {0, 0, 0}},
        {"nobody can hurt him", By(HP, -30), {{Unbeatable, 1}}, false, {1, 0, 1}},
        {"slower", By(Speed, -30), {}, false, {0, 0, 0}},
    };
    for (const auto& each : cases) {
        Fighter& pest = PestOf(500);
        Give(pest, each.target);
        Blow blow = With(spit);
        AddBuff(battle, pest, Own(Lasting({each.change})), blow);
        Seen seen{};
        for (const Cue& cue : battle.effects.OfThisFrame()) {
            if (cue.who != pest.id) continue;
            seen.numbers += cue.kind == Cue::Number;
            seen.words += cue.kind == Cue::Word;
            seen.flashes += cue.kind == Cue::Flash;
        }
        EXPECT_EQ(seen, each.seen) << each.rule << ' ' << seen.numbers << seen.words << seen.flashes;
    }
}

// One of those that players see, and by a share of what its caster has.
TEST_F(Duel, ABuffMayChangeAnAttributeByChance) {
    const int surprise = Own(Lasting({By(RandomAttr, 5000)}));
    std::set<AttrType> changed;
    for (int i = 0; i < 200; i++) {
        Fighter& pest = PestOf(500);
        AddBuff(battle, pest, surprise, With(spit));
        for (const auto& change : pest.buffs[0].changes) changed.insert(change.attribute);
        battle.fighters.Release(pest);
    }
    EXPECT_GT(changed.size(), 10u);
    for (const AttrType type : changed)
        EXPECT_EQ(Tessel::TableManager::Ins().Row<ZavUroz::AttributeCfg>(int(type))->IfShow, 1) << int(type);
    EXPECT_FALSE(changed.contains(LuckyValue));
}
