#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "meta/player/PlayerManager.h"
#include "TestFolder.h"

#include <gtest/gtest.h>
#include <set>

using namespace DAded;

namespace {
// A meadow with a wall at its foot, and as much of a battle as fighters need.
struct Meadow : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = ""}};
    BaseBattle battle{{.BattleType = CombatType::Main}, {}};
    Fighter* wall{};

    Meadow() {
        eng::make<Tessel::LocalDataManager>().SetEnabled(true);
        battle.BattleState = EBattleState::Battle;
        wall = CreateWall(battle, {0, -3});
    }
    void Run(float seconds) {
        for (int i = 0; i < int(seconds * 50 + .5f); i++) {
            app.step(.02f);
            battle.FixedStep(.02f);
            battle.Frame(.02f);
        }
    }
    Fighter& Pest(int id = 10003, Vec2 at = {0, 5}) { return *CreateMonster(battle, id, at, {}); }
};

constexpr int marcher = 10003;  // one step a second
}

TEST_F(Meadow, PestsMarchToTheWallAndStopWhereTheyReachIt) {
    Fighter& pest = Pest(marcher);
    EXPECT_FALSE(pest.canBeAttacked);  // not in sight yet
    Run(2);
    EXPECT_NEAR(pest.at.y, 3, .05);
    EXPECT_TRUE(pest.canBeAttacked);
    Run(10);
    EXPECT_FLOAT_EQ(pest.at.y, wall->at.y + pest.march.arriveDistance);
}

TEST_F(Meadow, AHedgehogRollsAtTheWallUnlessItIsStopped) {
    constexpr int bristle = 10016;
    for (const bool isStopped : {false, true}) {
        Fighter& pest = Pest(bristle, {0, 2});
        for (int i = 0; i < 50 && pest.march.mode != EMoveType::Charge; i++) Run(.02f);
        EXPECT_EQ(pest.playing.loop, "rush");
        if (isStopped) Set(battle, pest, AttrType::Frozen, 1);
        Set(battle, pest, AttrType::Frozen, 0);
        const float from = pest.at.y;
        Run(1);
        EXPECT_NEAR(from - pest.at.y, isStopped ? .68f : 1.36f, .02f);
        Run(2);
        EXPECT_EQ(wall->Value(AttrType::HP) < wall->Value(AttrType::MaxHP), !isStopped);
        battle.fighters.Release(pest);
        Set(battle, *wall, AttrType::HP, wall->Value(AttrType::MaxHP));
    }
}

TEST_F(Meadow, ABatFluttersAboutItsWayAndNeverLeavesIt) {
    constexpr int bat = 10023;
    const Fighter& pest = Pest(bat, {1, 5.5f});
    float left = 1, right = 1;
    for (int i = 0; i < 50; i++) {
        Run(.1f);
        left = std::min(left, pest.at.x);
        right = std::max(right, pest.at.x);
    }
    EXPECT_NEAR(left, .75f, .02f);
    EXPECT_NEAR(right, 1.25f, .02f);
}

TEST_F(Meadow, AlsoWhoStrollsAboutComesToTheWallInTheEnd) {
    Fighter& pest = Pest(marcher);
    const_cast<ZavUroz::XMonsterCfg*>(pest.monster)->MoveType = {int(EMoveType::RandomMove)};
    SetState(battle, pest, StateType::Move);
    Run(60);
    EXPECT_FLOAT_EQ(pest.at.y, wall->at.y + pest.march.arriveDistance);
    EXPECT_LT(wall->Value(AttrType::HP), wall->Value(AttrType::MaxHP));
}

TEST_F(Meadow, WhoLurksStandsAtADistanceFromTheHeroButNeverTurnsBack) {
    const Fighter& hero = battle.fighters.Create(Group::Heroes, "Prefabs/X_Prefab/Heros/hero_Carrot_1", {0, -4});
    Fighter &pest = Pest(marcher), &tooNear = Pest(marcher, {0, -1.5f});
    const_cast<ZavUroz::XMonsterCfg*>(pest.monster)->MoveType = {int(EMoveType::Escape), 3, 6};
    for (Fighter* each : {&pest, &tooNear}) SetState(battle, *each, StateType::Move);
    Run(6);
    EXPECT_NEAR(pest.at.y, hero.AnchorPosition().y + 6, .05);
    EXPECT_FLOAT_EQ(tooNear.at.y, hero.AnchorPosition().y + tooNear.march.arriveDistance);
}

// Nobody aims at those above: whoever stayed there would keep the wave going for ever.
TEST_F(Meadow, HoweverAPestWalksItFirstComesIntoSight) {
    battle.fighters.Create(Group::Heroes, "Prefabs/X_Prefab/Heros/hero_Carrot_1", {0, -4});
    const struct {
        ZavUroz::Ints way;
        double reach;
    } cases[] = {{{int(EMoveType::Stand)}, 0}, {{int(EMoveType::Escape), 3, 14}, 0}, {{}, 150'000}};
    for (const auto& each : cases) {
        Fighter& pest = Pest(marcher, {0, 10});
        const_cast<ZavUroz::XMonsterCfg*>(pest.monster)->MoveType = each.way;
        SetState(battle, pest, StateType::Move);
        Set(battle, pest, AttrType::SkillRangeAdd, each.reach);
        Run(3);
        EXPECT_NEAR(pest.at.y, TargetFactory::sight, .5f);
        EXPECT_LT(pest.at.y, TargetFactory::sight);
        EXPECT_EQ(pest.playing.loop, "idle");
    }
}

TEST_F(Meadow, ALifeEndsOnceAndNothingOfItReachesTheNextOne) {
    Fighter& pest = Pest();
    const FighterId first = pest.id;
    pest.attributes.SetValue(AttrType::HP, 0);
    Run(.1f);
    Die(battle, pest);
    EXPECT_EQ(battle.result.kills, 1);
    EXPECT_EQ(battle.fighters.Get(first), &pest) << "the dead can be read";
    // Its body lies there for a moment, then the place is free, and waits of the old life are gone.
    battle.fighters.Start(pest, [](Fighter& pest) -> eng::Task<> {
        co_await eng::delay(1500);
        pest.at.x = 99;
    }(pest));
    Run(1);
    EXPECT_TRUE(battle.fighters.All(Group::Monsters).empty());
    battle.fighters.Release(pest);
    Fighter& next = Pest();
    EXPECT_EQ(&next, &pest);
    EXPECT_EQ(battle.fighters.Get(first), nullptr);
    Run(2);
    EXPECT_EQ(next.at.x, 0);
}

TEST_F(Meadow, WhoFallsByHimselfPaysButNobodyHasBeatenHim) {
    std::vector<FighterId> fallen;
    const auto news = eng::ins<eng::Events>().on(EventConfig::OnMonsterDeath,
                                                 [&](const MonsterDeathEvent& now) { fallen.push_back(now.Monster); });
    Fighter &pest = Pest(marcher), &other = Pest(marcher);
    Dismiss(battle, pest);
    EXPECT_EQ(battle.result.kills, 0);
    EXPECT_EQ(battle.counts.killsOfWave, 1) << "skills that wait for so many of the fallen hear of him, too";
    EXPECT_EQ(battle.player.Exp, pest.monster->InFightExpDrop);
    Set(battle, other, AttrType::HP, 0);
    Run(.1f);
    EXPECT_EQ(battle.result.kills, 1);
    EXPECT_EQ(PlayerManager::Ins().PlayerData.KillMonsterNum, 1) << "before the battle is over";
    EXPECT_EQ(battle.counts.killsOfWave, 2);
    EXPECT_EQ(fallen, (std::vector{pest.id, other.id}));
}

TEST_F(Meadow, OnlyTheFirstTenOfTheFallenPayACoin) {
    battle.player.attributes.SetValue(AttrType::EnemyDeadGetCoin, 10000);
    for (int i = 0; i < 12; i++) Set(battle, Pest(marcher), AttrType::HP, 0);
    Run(.1f);
    EXPECT_EQ(battle.player.SilverCoin, 0) << "they still fly";
    battle.fighters.ReleaseAll(Group::Monsters);
    Run(.6f);
    EXPECT_EQ(battle.player.SilverCoin, 10);
}

TEST_F(Meadow, ExperienceIsGoodForSeveralLevelsAtOnceAndEachBringsAChoice) {
    ChangeUpgradeExp(battle, 12 + 16 + 5);
    EXPECT_EQ(battle.player.Lv, 3);
    EXPECT_EQ(battle.player.Exp, 5);
    EXPECT_EQ(battle.cards.owed, 2);
    ChangeUpgradeExp(battle, 1'000'000'000);  // ends at the highest level
    battle.cards.owed = 0;
    battle.BattleState = EBattleState::Win;
    ChangeUpgradeExp(battle, 100);
    EXPECT_EQ(battle.cards.owed, 0) << "nothing is asked after the end";
}

TEST_F(Meadow, AnOfferNeverRepeatsACardAndShrinksWhenThePoolRunsDry) {
    auto& cards = battle.cards;
    cards.InitSkillPool(battle);
    std::set<int> seen;
    const int nestEgg = 1010;  // twice at most
    for (int i = 0; i < 200; i++) {
        const auto offer = cards.CalSelectableSkills(battle);
        ASSERT_EQ(offer.size(), 3);
        std::set<int> ids;
        for (const auto& each : offer) ids.insert(each.card->ID);
        EXPECT_EQ(ids.size(), 3);
        const auto& best = offer[std::size_t(AutoSelect(offer))];
        EXPECT_TRUE(best.Good);
        for (const auto& each : offer)
            if (i) EXPECT_LE(each.card->SkillQuality, best.card->SkillQuality);
        seen.merge(ids);
    }
    EXPECT_TRUE(seen.contains(nestEgg));
    using enum SkillSelectionManager::Offer;
    EXPECT_TRUE(cards.CalSelectableSkills(battle, Guide).empty()) << "a lesson about the carrot, who stands in no bed";
    ZavUroz::HeroData carrot;
    carrot.Cid = ZavUroz::HeroCid(506001);
    cards.AddPoolByHeroData(carrot);
    const int marketDay = 1016;  // nobody shall begin with it, and the choice of a lesson does not count
    for (int i = 0; i < 200; i++) {
        cards.CalSelectableSkills(battle, Guide);
        const auto offer = cards.CalSelectableSkills(battle);
        EXPECT_NE(offer[std::size_t(AutoSelect(offer))].card->ID, marketDay);
    }
    for (int i = 0; i < 2; i++) cards.SelectSkillList(battle, nestEgg);
    for (int i = 0; i < 200; i++)
        for (const auto& each : cards.CalSelectableSkills(battle)) EXPECT_NE(each.card->ID, nestEgg);

    battle.player.attributes.SetValue(AttrType::SelectSkillCount, 1000);
    const auto all = cards.CalSelectableSkills(battle);
    EXPECT_GT(all.size(), 10);
    EXPECT_LT(all.size(), 100);
}

TEST_F(Meadow, WhoIsHeldByTwoThingsStandsUntilBothAreGone) {
    Fighter& pest = Pest(marcher);
    Run(1);
    const float stood = pest.at.y;
    Set(battle, pest, AttrType::Frozen, 1);
    Set(battle, pest, AttrType::Dizziness, 1);
    Run(.5f);
    Set(battle, pest, AttrType::Frozen, 0);
    SetState(battle, pest, StateType::Move);  // as the end of a cast or a push would
    Run(.5f);
    EXPECT_EQ(pest.at.y, stood);
    Set(battle, pest, AttrType::Dizziness, 0);
    Run(1);
    EXPECT_NEAR(pest.at.y, stood - 1, .05);
}

TEST_F(Meadow, WhatSlowsAddsUpAndNeverTurnsAWalkRound) {
    Fighter& pest = Pest(marcher);
    auto& attributes = pest.attributes;
    attributes.SetValue(AttrType::SlowDown, 3000);
    attributes.SetValue(AttrType::SlowDownResist, 5000);
    attributes.SetValue(AttrType::SlowDownRate, 500);
    attributes.SetValue(AttrType::SlowDownRateCount, 4);
    attributes.SetValue(AttrType::HP, attributes.GetValueF(AttrType::MaxHP) * .88);
    EXPECT_FLOAT_EQ(SpeedOf(pest), .75f);
    attributes.SetValue(AttrType::SlowDown, 30000);
    EXPECT_EQ(SpeedOf(pest), 0);
}

TEST_F(Meadow, WhoIsFreedInMidPushIsPushedToItsEnd) {
    Fighter& pest = Pest(marcher, {0, 3});
    Run(.1f);
    Set(battle, pest, AttrType::Dizziness, 1);
    PushBack(battle, *wall, pest, 100);
    Set(battle, pest, AttrType::Dizziness, 0);
    EXPECT_EQ(pest.state, StateType::Hit);
    Run(.3f);
    EXPECT_EQ(pest.state, StateType::Move);
}

// A statue's tongue is still free.
TEST_F(Meadow, WhoIsFreedWhileHeCastsWalksOnAfterwards) {
    constexpr int weaver = 10012, web = 20012;
    Fighter& pest = Pest(weaver, {0, 3});
    Set(battle, pest, AttrType::Petrochemical, 1);
    battle.fighters.Start(pest, DoSkill(battle, {{pest.id, battle.skills.Row(web)}}));
    Run(.1f);
    Set(battle, pest, AttrType::Petrochemical, 0);
    Run(2);
    EXPECT_EQ(pest.state, StateType::Move);
}

TEST_F(Meadow, WhoWindsUpTwiceAtOnceWalksOnAfterwards) {
    constexpr int web = 20012;
    Fighter& pest = Pest(marcher, {0, 3});
    for (int i = 0; i < 2; i++) {
        battle.fighters.Start(pest, DoSkill(battle, {{pest.id, battle.skills.Row(web)}}));
        Run(.1f);
    }
    EXPECT_EQ(pest.state, StateType::Force);
    Run(2);
    EXPECT_EQ(pest.state, StateType::Move);
}

TEST_F(Meadow, APushLeadsAwayFromTheAttackerAndTheMarchGoesOn) {
    Fighter& pest = Pest(marcher, {0, 3});
    Run(.1f);
    const float from = pest.at.y;
    PushBack(battle, *wall, pest, 100);
    PushBack(battle, *wall, pest, 100);  // not while the first one lasts
    Run(.3f);
    EXPECT_NEAR(pest.at.y, from + 1 - .1f, .05);
    EXPECT_EQ(pest.state, StateType::Move);
    Fighter& boss = Pest(10005, {0, 3});
    PushBack(battle, *wall, boss, 100);
    EXPECT_EQ(boss.state, StateType::Move);
}

TEST_F(Meadow, ABossGainsEachSkillOnceOnItsWayDown) {
    Fighter& boss = Pest(10005);
    const auto skills = boss.skills.size();
    const int most = boss.Value(AttrType::MaxHP);
    Set(battle, boss, AttrType::HP, most * .51);
    EXPECT_EQ(boss.skills.size(), skills);
    const float before = SpeedOf(boss);
    Set(battle, boss, AttrType::HP, most * .4);
    Set(battle, boss, AttrType::HP, most);
    Set(battle, boss, AttrType::HP, most * .4);
    EXPECT_EQ(boss.skills.size(), skills + 1);
    EXPECT_NEAR(SpeedOf(boss), before * 1.6f, .01) << "in a rage";

    battle.BattleData.BattleType = CombatType::PPVE;
    Fighter& guest = Pest(10005);
    Set(battle, guest, AttrType::HP, most * .4);
    EXPECT_EQ(guest.skills.size(), skills);
}

TEST_F(Meadow, ATableMayLetAPestRecover) {
    Fighter& pest = *CreateMonster(battle, marcher, {0, 5}, {{{AttrType::RecoverValue, AttrParamFlag::Value, 2500}}});
    const int most = pest.Value(AttrType::MaxHP);
    Set(battle, pest, AttrType::HP, 1);
    Run(1.1f);
    EXPECT_EQ(pest.Value(AttrType::HP), 1 + most / 4);
}

TEST_F(Meadow, WhoGrowsIsStruckWhereHeIsSeen) {
    Set(battle, *wall, AttrType::PlayerSize, 5000);
    battle.fighters.PlaceBodies();
    EXPECT_EQ(wall->HitPoint(), wall->body->object->find("HitPos")->worldAt().xy());
}

TEST_F(Meadow, GapsOfTheWallStayWhileThePlayerPacks) {
    const auto* gap = wall->body->object->child("Gap1");
    TakeHurt(battle, *wall, 300);
    EXPECT_TRUE(gap->active());
    RememberWounds(*wall);
    battle.BattleState = EBattleState::CombineHero;
    Set(battle, *wall, AttrType::MaxHP, 750);  // his heroes are away, and what they gave it
    EXPECT_TRUE(gap->active());
    Rebuild(battle, *wall);
    EXPECT_FALSE(gap->active());
}

TEST_F(Meadow, TheWallMendsItselfOnlyWhileItIsFoughtFor) {
    Set(battle, *wall, AttrType::RecoverValue, 100);
    TakeHurt(battle, *wall, 300);
    for (const auto& [state, life] : {std::pair{EBattleState::Battle, 720}, {EBattleState::CombineHero, 720}}) {
        battle.BattleState = state;
        Run(2.1f);
        EXPECT_EQ(wall->Value(AttrType::HP), life);
    }
}

TEST_F(Meadow, TheWallKeepsItsWoundsAndGrowsHealthy) {
    const auto wave = [&](int most) {
        RememberWounds(*wall);
        wall->attributes.SetValue(AttrType::MaxHP, most);
        TakeUpWounds(battle, *wall);
        return wall->Value(AttrType::HP);
    };
    wall->attributes.SetValue(AttrType::ShieldHP, 50);
    TakeHurt(battle, *wall, 350);
    EXPECT_EQ(wall->Value(AttrType::HP), 700);
    EXPECT_EQ(wave(1200), 900);
    EXPECT_EQ(wave(600), 600);
    TakeHurt(battle, *wall, 10000);
    EXPECT_TRUE(wall->IsDead());
    Die(battle, *wall);
    EXPECT_TRUE(wall->isActive) << "it can be rebuilt";
    Rebuild(battle, *wall);
    EXPECT_EQ(wall->Value(AttrType::HP), 600);
}

TEST_F(Meadow, NothingHealsTheFallen) {
    for (const AttrType type : {AttrType::HP, AttrType::MaxHP}) {
        Set(battle, *wall, AttrType::HP, 0);
        Add(battle, *wall, type, 100);
        EXPECT_TRUE(wall->IsDead());
    }
}

TEST_F(Meadow, ATwiceGrownHeroStrikesHarderAndCardsFindHim) {
    ZavUroz::HeroData data;
    data.Cid = ZavUroz::HeroCid{506001};
    RoleEntity role{.Item = {.Star = 2}, .HeroData = data, .Hero = data.Config()};
    role.HeroFightCfg = Tessel::TableManager::Ins().Row<ZavUroz::HeroFightCfg>(role.Hero->HeroFightStarID);
    Fighter& hero = *CreateHero(battle, role, {0, -5});
    EXPECT_EQ(hero.Value(AttrType::BasicAtk), 25);  // 12 × 2.1
    EXPECT_FALSE(hero.skills.empty());

    battle.cards.DoSkillList(battle, 50611);  // his own: +25 %
    battle.cards.DoSkillList(battle, 1012);   // of another family
    EXPECT_EQ(hero.Value(AttrType::BasicAtk), 31);
    battle.cards.DoSkillList(battle, 50611);
    Fighter& next = *CreateHero(battle, role, {1, -5});
    battle.cards.Greet(battle, next);
    EXPECT_EQ(next.attributes.GetValueF(AttrType::BasicAtk), hero.attributes.GetValueF(AttrType::BasicAtk));

    const float before = SpeedOf(Pest(marcher));
    battle.cards.DoSkillList(battle, 1017);  // all pests, those to come too
    EXPECT_NEAR(SpeedOf(Pest(marcher)), before * .94f, .001);
}

TEST_F(Meadow, AnAttributeHasRoomForWhatCardsTake) {
    for (const auto& card : Tessel::TableManager::Ins().Rows<ZavUroz::SkillListCfg>())
        for (const auto& row : card.AttributePara) {
            if (row.size() < 3 || row[1] != int(ZavUroz::AttrParamFlag::Value)) continue;
            ZavUroz::AttributeSet attributes;
            const auto type = AttrType(row[0]);
            attributes.SetValue(type, 1000);
            attributes.AddValues({row});
            EXPECT_EQ(attributes.GetValue(type), 1000 + row[2]) << card.ID;
        }
}

TEST_F(Meadow, EveryPestOfTheTableComesToTheWallAndHurtsIt) {
    for (const auto& row : Tessel::TableManager::Ins().Rows<ZavUroz::XMonsterCfg>()) {
        if (row.MonsterType > int(EntityType::Boss)) continue;
        for (const float from : {6.f, wall->at.y + 1}) {  // there a boss may call it
            SCOPED_TRACE(row.MonsterModel);
            Set(battle, *wall, AttrType::HP, 1000);
            Fighter& pest = Pest(row.ID, {0, from});
            Run(35);
            EXPECT_LT(wall->Value(AttrType::HP), 1000);
            EXPECT_EQ(pest.Value(AttrType::Conceal), 0) << "it has come up";
            EXPECT_EQ(pest.Value(AttrType::MovementPattern), 0) << "it has landed";
            for (Group group : {Group::Monsters, Group::Bosses}) battle.fighters.ReleaseAll(group);
            Run(.1f);
        }
    }
}
