#include "battle/Duel.h"
#include "battle/scene/BattleCommands.h"

using namespace DAded;
using enum AttrType;

TEST_F(Duel, ABlowIsSettledByItsRules) {
    const struct {
        const char* rule;
        int pest;
        Values hero, target;
        int hurt;
    } cases[] = {
        {"plain", nibbler, {}, {}, 100},
        {"armour", shellback, {}, {}, 40},
        {"at least 1", nibbler, {}, {{Shield, 30000}}, 1},
        {"a shell shrugs it off", pincher, {}, {}, 0},
        {"but only so many", nibbler, {}, {{ShieldNumb, 0}}, 100},
        {"nobody can hurt it", nibbler, {}, {{Unbeatable, 1}}, 0},
        {"critical", nibbler, {{CritRate, 10001}}, {}, 150},
        {"harder", nibbler, {{CritRate, 10001}, {CritDmg, 10000}}, {}, 200},
        {"additions are summed up",
         nibbler,
         {{DmgInc, 1000}, {NormalMonsterDamage, 2000}},
         {{InjuredHurtRate, 5000}},
         180},
        {"for bosses only", nibbler, {{BossDamage, 9000}}, {}, 100},
        {"and against them", grumble, {{BossDamage, 9000}, {NormalMonsterDamage, 2000}}, {{Shield, 0}}, 190},
        {"elites are neither", shellback, {{BossDamage, 9000}, {NormalMonsterDamage, 2000}}, {{Shield, 0}}, 100},
        {"with the player's level", nibbler, {{DmgByPlayerLV, 500}}, {}, 115},
        {"dodged", nibbler, {}, {{Dodge, 10001}}, 0},
        {"more on the burning", nibbler, {{EnemyBurningHurtAdd, 1500}}, {{Burning, 2}}, 130},
        {"more on the poisoned", nibbler, {{EnemyPoisoningHurtAdd, 1500}}, {{Poisoning, 2}}, 130},
        {"never less",
         nibbler,
         {{EnemyBurningHurtAdd, -1500}, {EnemyPoisoningHurtAdd, -1500}},
         {{Burning, 2}, {Poisoning, 2}},
         100},
        {"swept away at once", shellback, {{OneHitKillRate, 10001}}, {}, 620},
        {"but not who resists", nibbler, {{OneHitKillRate, 10001}}, {{SeckillResist, 1}}, 100},
        {"the shield first", nibbler, {}, {{ShieldHP, 30}}, 70},
    };
    battle.player.Lv = 3;
    for (const auto& each : cases) {
        const auto before = hero->attributes;
        Fighter& pest = Pest(each.pest);
        Give(pest, {{MaxHP, 620}, {HP, 620}});
        Give(pest, each.target);
        Give(*hero, each.hero);
        Strike(battle, With(spit), pest);
        EXPECT_EQ(620 - pest.Value(HP), each.hurt) << each.rule;
        hero->attributes = before;
    }
}

TEST_F(Duel, ASkillTakesWhatItsRowSays) {
    Give(*hero, {{BasicAtk, 150}});  // 100 of them are his own
    const struct {
        const char* rule;
        Ints damage;
        int hurt;
    } cases[] = {
        {"a share of what he has now", By(BasicAtk, 5000, AttrParamFlag::CurPercent), 75},
        {"or of his own", By(BasicAtk, 5000, AttrParamFlag::Percent), 50},
        {"a number", By(BasicAtk, 30), 30},
        {"rounded down", By(BasicAtk, 999, AttrParamFlag::CurPercent), 14},
        {"little is at least 1", By(BasicAtk, 1, AttrParamFlag::CurPercent), 1},
        {"nothing is nothing", By(BasicAtk, 0, AttrParamFlag::CurPercent), 0},
        {"all of it", {int(BasicAtk), int(AttrParamFlag::CurPercent)}, 150},
        {"not even a row", {}, 0},
    };
    for (const auto& each : cases) {
        Fighter& pest = PestOf(1000);
        Strike(battle, With(SkillCfg{.AttrDamage = each.damage}), pest);
        EXPECT_EQ(1000 - pest.Value(HP), each.hurt) << each.rule;
    }
}

TEST_F(Duel, ABondOnlyKnowsItsTarget) {
    const struct {
        const char* rule;
        Values hero, target;
        int hurt;
    } cases[] = {
        {"never critical", {{CritRate, 10001}}, {}, 100},
        {"never at once", {{OneHitKillRate, 10001}}, {}, 100},
        {"without his additions", {{DmgInc, 1000}}, {}, 100},
        {"with those of the struck one", {}, {{InjuredHurtRate, 5000}}, 150},
    };
    for (const auto& each : cases) {
        const auto before = hero->attributes;
        Fighter& pest = PestOf(1000);
        Give(pest, each.target);
        Give(*hero, each.hero);
        Blow blow = With(spit);
        blow.isBonding = true;
        Strike(battle, blow, pest);
        EXPECT_EQ(1000 - pest.Value(HP), each.hurt) << each.rule;
        hero->attributes = before;
    }
}

TEST_F(Duel, AShotMayKnowAlreadyHowItStrikes) {
    const struct {
        float addition;
        ESkillCrit crit;
        int rate, hurt;
    } cases[] = {{.5f, ESkillCrit::Common, 0, 150},
                 {0, ESkillCrit::Crit, 0, 150},
                 {0, ESkillCrit::NoCrit, 10001, 100},
                 {.1f, ESkillCrit::Crit, 0, 165}};
    for (const auto& each : cases) {
        Fighter& pest = PestOf(1000);
        Give(*hero, {{CritRate, each.rate}});
        Strike(battle, With(spit), pest, each.addition, each.crit);
        EXPECT_EQ(1000 - pest.Value(HP), each.hurt) << each.addition << ' ' << int(each.crit);
    }
}

TEST_F(Duel, ABlowHealsAndHurtsWhoStrikes) {
    const struct {
        const char* rule;
        int life;
        Values hero, target;
        int after;
    } cases[] = {
        {"a share of the damage", 50, {{BloodSuckRate, 10001}, {BloodSuckHealRate, 1000}}, {}, 60},
        {"at least 1", 50, {{BloodSuckRate, 10001}, {BloodSuckHealRate, 1}}, {}, 51},
        {"not more than he can have", 95, {{BloodSuckRate, 10001}, {BloodSuckHealRate, 1000}}, {}, 100},
        {"not always", 50, {{BloodSuckRate, 0}, {BloodSuckHealRate, 1000}}, {}, 50},
        {"nothing for nothing", 50, {{BloodSuckRate, 10001}, {BloodSuckHealRate, 1000}}, {{Unbeatable, 1}}, 50},
        {"thorns", 50, {}, {{FightBack, 2000}}, 30},
        {"without damage no thorns", 50, {}, {{FightBack, 2000}, {Unbeatable, 1}}, 50},
    };
    for (const auto& each : cases) {
        Fighter &striker = Hero({1, -4}), &pest = PestOf(1000);
        Give(striker, {{HP, each.life}});
        Give(striker, each.hero);
        Give(pest, each.target);
        Blow blow = With(spit);
        blow.by = striker.id;
        Strike(battle, blow, pest);
        EXPECT_EQ(striker.Value(HP), each.after) << each.rule;
    }
    // A mark of his makes it half as much more, and he knows when he has been healed.
    Give(*hero, {{HP, 50}, {BloodSuckRate, 10001}, {BloodSuckHealRate, 1000}});
    AddSkill(battle, *hero,
             Own(SkillCfg{.AttrDamage = By(BloodSuckHealRate, 5000),
                          .SkillActionType = int(ESkillAction::Passive),
                          .Condition = {When(ConditionType::SuckBlood)},
                          .SkillType = int(ESkillType::SpecialFlag)}));
    Listen(*hero, ConditionType::SuckBlood);
    Strike(battle, With(spit), PestOf(1000));
    EXPECT_EQ(hero->Value(HP), 65);
    EXPECT_EQ(Heard(*hero), 1);
}

TEST_F(Duel, NewsOfABlowReachWhomTheyConcern) {
    using enum ConditionType;
    constexpr bool his = true, theirs = false;
    const struct {
        const char* rule;
        bool isHero;  // who listens
        ConditionType event;
        int life;  // of 1000
        Values hero, target;
        int heard;
    } cases[] = {
        {"before it lands", his, BeforePlayerAttackSettlement, 500, {}, {}, 1},
        {"it has landed", his, WhenHitEnemy, 500, {}, {}, 1},
        {"the dead are not struck", his, WhenHitEnemy, 100, {}, {}, 0},
        {"critical", his, Crit, 500, {{CritRate, 10001}}, {}, 1},
        {"not critical", his, Crit, 500, {}, {}, 0},
        {"critical and the last", his, CritKill, 150, {{CritRate, 10001}}, {}, 1},
        {"critical, but not the last", his, CritKill, 151, {{CritRate, 10001}}, {}, 0},
        {"the last, but not critical", his, CritKill, 100, {}, {}, 0},
        {"dodged", his, ConditionType::Dodge, 500, {}, {{AttrType::Dodge, 10001}}, 1},
        {"somebody has fallen", his, Dead, 100, {}, {}, 1},
        {"nobody has", his, Dead, 101, {}, {}, 0},
        {"all heroes hear of it", his, MonsterDead, 100, {}, {}, 1},
        {"who falls knows it", theirs, Dead, 100, {}, {}, 1},
        {"it would be the end", theirs, DeathBlow, 100, {}, {}, 1},
        {"it would not", theirs, DeathBlow, 101, {}, {}, 0},
    };
    for (const auto& each : cases) {
        Fighter &striker = Hero({1, -4}), &pest = PestOf(each.life);
        Give(striker, each.hero);
        Give(pest, each.target);
        Listen(each.isHero ? striker : pest, each.event);
        Blow blow = With(spit);
        blow.by = striker.id;
        Strike(battle, blow, pest);
        EXPECT_EQ(Heard(each.isHero ? striker : pest), each.heard) << each.rule;
        battle.fighters.Release(striker);
    }
}

// Of the share that the skill waits for, 30 %, only the blow tells that crosses it.
TEST_F(Duel, AWoundTellsHowMuchLifeIsLeft) {
    const int low = When(ConditionType::BeAttackerHPLow, {3000});
    const int skill = Passive({{low, Note()}});
    for (const auto& [life, heard] : {std::pair{500, 0}, {400, 1}, {301, 1}, {300, 0}}) {
        Fighter& pest = PestOf(life);
        AddSkill(battle, pest, skill);
        Strike(battle, With(spit), pest);
        EXPECT_EQ(Heard(pest), heard) << life;
    }
}

TEST_F(Duel, WhoSurvivesADeathBlowHasOneLifeLeft) {
    Fighter& pest = PestOf(80);
    Listen(pest, ConditionType::DeathBlow);
    Strike(battle, With(spit), pest);
    EXPECT_EQ(pest.Value(HP), 1);
    Strike(battle, With(SkillCfg{.AttrDamage = By(BasicAtk, 30)}), pest);
    EXPECT_EQ(pest.Value(HP), 1) << "once for each skill";
    Strike(battle, With(spit), pest);
    EXPECT_TRUE(pest.IsDead());
}

TEST_F(Duel, ABlowPushesOrThrowsButNotInADuel) {
    enum Way { None, Back, Up };
    const struct {
        Ints action;
        bool isDuel;
        Way way;
    } cases[] = {
        {{}, false, None}, {{1, 100}, false, Back}, {{2, 100}, false, Up}, {{1, 100}, true, None}, {{2}, false, None}};
    for (const auto& each : cases) {
        battle.targets.IsDuel = each.isDuel;
        Fighter& pest = PestOf(1000);
        SetState(battle, pest, StateType::Move);
        Strike(battle, With(SkillCfg{.HitAction = each.action}), pest);
        EXPECT_EQ(pest.isFlung                   ? Up
                  : pest.state == StateType::Hit ? Back
                                                 : None,
                  each.way)
            << testing::PrintToString(each.action);
    }
}

// "SkillConditionCfg, SkillCfg that follows"
TEST_F(Duel, AnotherSkillFollowsBecauseOfHowTheStruckOneIs) {
    const int next = Own(SkillCfg{.AttrDamage = By(BasicAtk, 7),
                                  .SkillActionType = int(ESkillAction::Initiative),
                                  .SkillType = int(ESkillType::AssignTarget)});
    const struct {
        const char* rule;
        int condition;
        Values hero, target;
        bool follows;
    } cases[] = {
        {"he burns", While(Burning, 1), {}, {{Burning, 1}}, true},
        {"he bleeds", While(Bleeding, 1), {}, {{Bleeding, 1}}, true},
        {"he is poisoned", While(Poisoning, 1), {}, {{Poisoning, 1}}, true},
        {"he is frozen", While(Frozen, 1), {}, {{Frozen, 1}}, true},
        {"he does not burn", While(Burning, 1), {}, {}, false},
        {"he burns, but does not bleed", While(Bleeding, 1), {}, {{Burning, 1}}, false},
        {"critical", When(ConditionType::Crit), {{CritRate, 10001}}, {}, true},
        {"not critical", When(ConditionType::Crit), {}, {}, false},
        {"that is no event", While(CritRate, 1), {{CritRate, 10001}}, {}, false},
        {"nothing is named", 0, {{CritRate, 10001}}, {{Burning, 1}}, false},
    };
    for (const auto& each : cases) {
        const auto before = hero->attributes;
        Fighter& pest = PestOf(1000);
        Give(pest, each.target);
        Give(*hero, each.hero);
        Strike(battle, With(SkillCfg{.NextId = {each.condition, next}}), pest);
        Give(*hero, {{CritRate, 0}});
        Run(.5f);
        EXPECT_EQ(1000 - pest.Value(HP), each.follows ? 7 : 0) << each.rule;
        hero->attributes = before;
    }
}

TEST_F(Duel, TheRightOneGetsTheBuffsOfASkill) {
    const int struck = 1, self = 2, walls = 4;
    const int sure = Own(SkillConditionCfg{.Type = int(ConditionSort::Chance), .Params = {10000}});
    const struct {
        const char* rule;
        int receiver;
        Ints conditions;
        int hero, pest, wall;  // what each has got
    } cases[] = {
        {"the struck one", struck, {sure}, 0, 1, 0},
        {"the striker", self, {sure}, 1, 0, 0},
        {"the wall", walls, {sure}, 0, 0, 1},
        {"he burns", struck, {sure, While(Burning, 1)}, 0, 1, 0},
        {"he does not freeze", struck, {sure, While(Frozen, 1)}, 0, 0, 0},
        {"no condition, no buff", struck, {}, 0, 0, 0},
    };
    for (const auto& each : cases) {
        Give(*hero, {{LuckyValue, 0}});
        Give(*wall, {{LuckyValue, 0}});
        Fighter& pest = PestOf(1000);
        Give(pest, {{Burning, 1}});
        Ints buff = each.conditions;
        buff.push_back(Note());
        Strike(battle, With(SkillCfg{.TargetType = each.receiver, .Buff = {buff}}), pest);
        EXPECT_EQ((std::vector{Heard(*hero), Heard(pest), Heard(*wall)}),
                  (std::vector{each.hero, each.pest, each.wall}))
            << each.rule;
    }
}

// After a cast without a blow.
TEST_F(Duel, ACastGivesItsBuffsToWhomItWasMeantFor) {
    const int sure = Own(SkillConditionCfg{.Type = int(ConditionSort::Chance), .Params = {10000}});
    const struct {
        ESkillType kind;
        int receiver, hero, pest;
    } cases[] = {{ESkillType::Trajectory, 1, 0, 1},
                 {ESkillType::Trajectory, 2, 1, 0},
                 {ESkillType::SelectTargets, 1, 0, 0},
                 {ESkillType::SelectTargets, 2, 1, 0}};
    for (const auto& each : cases) {
        Give(*hero, {{LuckyValue, 0}});
        Fighter& pest = PestOf(1000);
        GiveBuffsAfterCast(
            battle, With(SkillCfg{.SkillType = int(each.kind), .TargetType = each.receiver, .Buff = {{sure, Note()}}}),
            pest.id);
        EXPECT_EQ(std::pair(Heard(*hero), Heard(pest)), std::pair(each.hero, each.pest))
            << int(each.kind) << ' ' << each.receiver;
    }

    // What a passive one gives was given when it was called.
    for (const auto& [action, given] : {std::pair{ESkillAction::Initiative, 1}, {ESkillAction::Passive, 0}}) {
        Give(*hero, {{LuckyValue, 0}});
        const SkillCfg skill{.SkillActionType = int(action), .TargetType = 2, .Buff = {{sure, Note()}}};
        battle.fighters.Start(*hero, DoSkill(battle, {With(skill)}));
        Run(.5f);
        EXPECT_EQ(Heard(*hero), given) << int(action);
    }
}

TEST_F(Duel, WhoLeavesAnAreaLosesOnlyWhatItGave) {
    const auto buff = [&](EBuffRemoveType end) { return Own(Lasting({By(LuckyValue, 1)}, end)); };
    const int ofArea = buff(EBuffRemoveType::LeavArea), stays = buff(EBuffRemoveType::WaveEnd);
    const Blow area = With(SkillCfg{.Buff = {{1, ofArea}, {1, stays}, {}}});
    Blow other = area;
    other.instance++;
    Fighter& pest = PestOf(1000);
    for (const auto& [id, from] : {std::pair{ofArea, area}, {stays, area}, {ofArea, other}, {ofArea, other}})
        AddBuff(battle, pest, id, from);
    for (int i = 0; i < 2; i++) {  // the second time there is nothing left to lose
        LeaveArea(battle, area, pest);
        EXPECT_EQ(Heard(pest), 3);
    }
}

// Also when no cooldown has called the skill, but another one.
TEST_F(Duel, ShotsKnowWhetherTheyStrikeTheSameOneAgain) {
    const int zeal = Own(Lasting({By(DmgInc, 500)}, EBuffRemoveType::ChangeTarget));
    Listen(*hero, ConditionType::ComboCount);
    Fighter &one = PestOf(1000), &other = PestOf(1000);
    const Blow blow = With(spit);
    const struct {
        Fighter& struck;
        int again, zeal;
    } cases[] = {{one, 0, 0}, {one, 1, 500}, {one, 2, 500}, {other, 2, 0}, {other, 3, 500}, {one, 3, 0}};
    for (const auto& each : cases) {
        AddBuff(battle, *hero, zeal, blow);
        CountSameTarget(battle, blow, each.struck);
        EXPECT_EQ(std::pair(Heard(*hero), hero->Value(DmgInc)), std::pair(each.again, each.zeal));
        RemoveBuffs(battle, *hero, [&](const Buff& buff) { return buff.row->ID == zeal; });
    }
}

TEST_F(Duel, ACloudHoldsWhomItHasStruckUntilHeIsOutOfIt) {
    const ShotKind* kind = FindShotKind("ThrownBullet");
    const ShotCfg cloud{.Radius = 1, .FlyTime = 5, .kind = kind, .own = kind->read("{}")};
    const int sure = Own(SkillConditionCfg{.Type = int(ConditionSort::Chance), .Params = {10000}});
    const int burden = Own(Lasting({By(LuckyValue, 1)}, EBuffRemoveType::LeavArea));
    const Blow blow = With(SkillCfg{.TargetType = 1, .Buff = {{sure, burden}}});
    Fighter& pest = PestOf(1000);
    battle.shots.Add(battle, cloud, blow, pest.HitPoint(), {0, 1}, 0, {});
    Run(1);
    EXPECT_EQ(Heard(pest), 1);
    pest.at.x += 4;
    Run(.1f);
    EXPECT_EQ(Heard(pest), 0);

    const ShotKind* area = FindShotKind("ShootArea");  // it lasts half as long, and he digs in meanwhile
    const ShotCfg puddle{.Radius = 1, .FlyTime = 1, .kind = area, .own = area->read("{}")};
    for (const bool leaves : {false, true}) {
        battle.shots.Add(battle, puddle, blow, pest.HitPoint(), {0, 1}, 0, {});
        Run(.2f);
        EXPECT_EQ(Heard(pest), 1);
        Give(pest, {{Conceal, 1}});
        pest.at.x += leaves ? 4.f : 0;
        Run(leaves ? .1f : .5f);
        EXPECT_EQ(Heard(pest), 0);
        Give(pest, {{Conceal, 0}});
    }
}

TEST_F(Duel, DamageCountsForWhoHasDealtIt) {
    using enum CombatType;
    const struct {
        const char* rule;
        CombatType kind;
        Credit credit;
        int pest, points, ofFriend, own;
        EntityType by{EntityType::HERO};
    } cases[] = {
        {"in the campaign", Main, {506001}, grumble, 0, 0, 100},
        {"nobody's", Main, {}, grumble, 0, 0, 0},
        {"a hero who is not here", Main, {1}, grumble, 0, 0, 0},
        {"on the guest of the arena", Arena, {506001}, grumble, 100, 0, 100},
        {"but not on whom he calls", Arena, {506001}, nibbler, 0, 0, 0},
        {"on Bernard", PPVE, {506001}, grumble, 100, 0, 100},
        {"by a friend", PPVE, {506001, true}, grumble, 100, 100, 0},
        {"on Bernard's friends", PPVE, {506001}, nibbler, 0, 0, 100},
        {"on Bernard, by whom he has called", PPVE, {506001}, grumble, 0, 0, 100, EntityType::Summon},
    };
    for (const auto& each : cases) {
        battle.BattleData.BattleType = each.kind;
        battle.result = {.heroes = {{.id = 506001}}};
        hero->credit = each.credit;
        hero->type = each.by;
        Strike(battle, With(spit), PestOf(1000, 1000, each.pest));
        EXPECT_EQ(battle.result.points, each.points) << each.rule;
        EXPECT_EQ(battle.result.ofFriend, each.ofFriend) << each.rule;
        EXPECT_EQ(battle.result.heroes[0].damage, each.own) << each.rule;
    }
    Count(battle, {506001}, *hero, 0, 30);
    EXPECT_EQ(battle.result.heroes[0].heal, 30);
}

TEST_F(Duel, ABlowIsSeenAsWhatItWas) {
    const struct {
        const char* rule;
        Values hero, target;
        EHurtType type;
        double number;
    } cases[] = {
        {"plain", {}, {}, EHurtType::Damage, -100},
        {"critical", {{CritRate, 10001}}, {}, EHurtType::Crit, -150},
        {"healing", {{BloodSuckRate, 10001}, {BloodSuckHealRate, 100}}, {}, EHurtType::Hemophagia, -100},
        {"nobody can hurt it", {}, {{Unbeatable, 1}}, EHurtType::Unbeatable, 0},
        {"a shell", {}, {{ShieldNumb, 1}}, EHurtType::ShieldNumb, 0},
    };
    for (const auto& each : cases) {
        Fighter &striker = Hero({1, -4}), &pest = PestOf(1000);
        Give(striker, {{HP, 50}});
        Give(striker, each.hero);
        Give(pest, each.target);
        Blow blow = With(spit);
        blow.by = striker.id;
        Strike(battle, blow, pest);
        const auto cues = battle.effects.OfThisFrame();
        const auto number =
            std::ranges::find_if(cues, [&](const Cue& cue) { return cue.kind == Cue::Number && cue.who == pest.id; });
        ASSERT_NE(number, cues.end()) << each.rule;
        EXPECT_EQ(std::pair(number->id, number->number), std::pair(int(each.type), each.number)) << each.rule;
    }
    Strike(battle, With(SkillCfg{.AttrDamage = By(BasicAtk, 1), .SoundID = "Pop"}), PestOf(1000));
    EXPECT_EQ(battle.effects.OfThisFrame().back().text, "Pop");
}

TEST_F(Duel, NobodyStrikesTheDeadOrAfterTheEnd) {
    auto& meter = eng::ins<DamageMeter>();
    Fighter& pest = PestOf(60);
    pest.attributes.SetValue(ShieldHP, 10);
    Strike(battle, With(spit), pest);
    Strike(battle, With(spit), pest);
    EXPECT_EQ(std::pair(double(meter.dealt), double(meter.withOverkill)), std::pair(60., 90.));
    Fighter& next = PestOf(500);
    Strike(battle, {}, next);
    battle.BattleState = EBattleState::Win;
    Strike(battle, With(spit), next);
    EXPECT_EQ(next.Value(HP), 500);
}

// What is meant for heroes does not strike the wall by the way.
TEST_F(Duel, APestsBlowForHeroesOnlyBringsItsBuffs) {
    Fighter& pest = Pest(nibbler);
    for (const auto& [receiver, hurt] : {std::pair{5, 0}, {1, 30}}) {
        const int life = hero->Value(HP);
        Blow blow = With(SkillCfg{.AttrDamage = By(BasicAtk, 30), .TargetType = receiver});
        blow.by = pest.id;
        Strike(battle, blow, *hero);
        EXPECT_EQ(life - hero->Value(HP), hurt) << receiver;
    }
}

TEST_F(Duel, AWeaponAddsItsShare) {
    SkillRow skill;
    skill.AddType = {{int(BasicAtk), 2}, {int(CritRate), 1}, {int(DmgInc)}};
    ZavUroz::AttributeSet weapon;
    weapon.SetValue(BasicAtk, 5000);
    weapon.SetValue(CritRate, 1000);
    weapon.SetValue(DmgInc, 9000);
    EXPECT_NEAR(WeaponAddition(skill, weapon, 100), 110, .001);
}
