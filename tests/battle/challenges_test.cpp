#include "BattleGame.h"
#include "engine/text.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/modes/DailyChallengeManager.h"
#include "meta/modes/PastWarsManager.h"
#include "TestFolder.h"

using namespace DAded;

namespace {
struct Challenge : testing::Test {
    TestFolder folder;
    BattleGame game{folder.path};
    ZavUroz::DailyChallengeManager& daily = ZavUroz::DailyChallengeManager::Ins();
    ZavUroz::PastWarsManager& wars = ZavUroz::PastWarsManager::Ins();

    void Finish(BaseBattle& battle, bool wins) {
        battle.Begin();
        while (!battle.IsLeft()) {
            if (wins)
                for (Group group : {Group::Monsters, Group::Bosses})
                    for (Fighter* each : battle.fighters.All(group)) Set(battle, *each, AttrType::HP, 0);
            else if (battle.waves.CurrentWaveIndex == 2 && battle.InBattle())
                Set(battle, *battle.fighters.Wall(), AttrType::HP, 0);
            game.app.step(game.frame);
        }
    }
};
}

TEST_F(Challenge, OfTheDayCountsTheWaveInWhichItIsLost) {
    daily.Data.BuffList = ZavUroz::Ints{400105, 400204, 400207};
    BaseBattle& battle = game.Load(CombatType::DailyChallenge);
    EXPECT_EQ(battle.player.SilverCoin, 80) << "Full Pockets";
    EXPECT_EQ(battle.fighters.Wall()->Value(AttrType::MaxHP),
              battle.fighters.Wall()->attributes.GetBaseValue(AttrType::MaxHP) - 250)
        << "Loose Stones";
    const float hero = float(ZavUroz::GetHeroMaxRateOfFightToGridCount());
    EXPECT_GT(hero, 0);
    EXPECT_FLOAT_EQ(battle.GetBattlePowerUp().factors.at(0),
                    hero * float(daily.GetCurDifficultyCfg().AttributeParameter[0]) / 10000);
    Finish(battle, false);
    EXPECT_EQ(battle.BattleState, EBattleState::Lose);
    EXPECT_EQ(std::pair(*daily.Data.Score, *daily.Data.MaxLayerWeekly), std::pair(35, 3));
    EXPECT_NE(game.Reports("level_challenge_result").at(0).find(R"("level_floor":2)"), std::string::npos);
    EXPECT_NE(game.Reports("challenge_shop_refresh").at(0).find(R"("level_wave":0)"), std::string::npos);
    game.Leave();

    game.Load(CombatType::DailyChallenge).Begin();
    game.app.step(1);
    game.Leave();
    EXPECT_EQ(daily.Data.Score, 35) << "who goes home has fought for nothing";
}

TEST_F(Challenge, PestsWithAShortTemperRunWildWhenNobodyElseComes) {
    daily.Data.BuffList = ZavUroz::Ints{400101, 400214};
    BaseBattle& battle = game.Load(CombatType::DailyChallenge);
    battle.Begin();
    ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle(); }));
    battle.fighters.ReleaseAll(Group::Heroes);
    Fighter& wall = *battle.fighters.Wall();
    const int lastComes = (battle.waves.All[0].Milliseconds() + 999) / 1000;
    const auto speedAfter = [&](int seconds) {
        while (battle.waves.Time < lastComes + seconds) {
            Set(battle, wall, AttrType::HP, wall.Value(AttrType::MaxHP));
            game.app.step(game.frame);
        }
        return battle.fighters.All(Group::Monsters)[0]->Value(AttrType::Speed);
    };
    const int usual = speedAfter(7);
    EXPECT_EQ(speedAfter(9), usual * 3 / 2);
}

TEST_F(Challenge, OfAnOldWarPacksOnceAndOnlyAVictoryOpensTheNextLevel) {
    static int packed;
    packed = 0;
    BattlePrompts::Ins().Backpack = [](BaseBattle& battle, OpenBagMode mode) {
        packed++;
        return SomebodySimple().Backpack(battle, mode);
    };
    wars.StartCombat(1, 1);
    BaseBattle& lost = game.Load(CombatType::PastWars);
    EXPECT_EQ(lost.player.SilverCoin, 180);
    EXPECT_EQ(lost.BattleData.LevelBuff, (ZavUroz::Ints{400106, 400201}));
    Finish(lost, false);
    EXPECT_EQ(wars.GetWarIndex(1), 0);
    EXPECT_EQ(lost.Summary().count, eng::fill("Wave {0}/7", lost.waves.CurrentWaveIndex + 1)) << "how far he came";
    game.Leave();

    BaseBattle& won = game.Load(CombatType::PastWars);
    Finish(won, true);
    EXPECT_EQ(won.BattleState, EBattleState::Win);
    EXPECT_EQ(wars.GetWarIndex(1), 1);
    EXPECT_EQ(packed, 2);
    for (const auto& report : game.Reports("level_challenge_result"))
        EXPECT_NE(report.find(R"("level_floor":1,)"), report.npos) << report;
    game.Leave();

    BaseBattle& skipped = game.Load(CombatType::PastWars);
    skipped.Begin();
    ASSERT_TRUE(game.app.stepUntil([&] { return skipped.InBattle(); }));
    skipped.waves.End();
    game.app.step(game.frame);
    EXPECT_EQ(skipped.waves.CurrentWaveIndex, 1) << "a tester goes on to the next wave";

    const Fighter& rich = *CreateMonster(skipped, 10004, {0, 6}, {});
    for (const std::size_t coins : {1, 0}) {
        skipped.drops = {};
        skipped.trophies.AddDrop(skipped, rich);
        EXPECT_EQ(skipped.drops.All().size(), coins);
        skipped.waves.CurrentWaveIndex = int(skipped.waves.All.size()) - 1;
    }
}
