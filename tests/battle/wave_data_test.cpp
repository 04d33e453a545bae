#include "battle/grid/WaveData.h"
#include "BattleGame.h"
#include "TestFolder.h"

using namespace DAded;

TEST(WaveRecord, BringsABattleBackAsItWasBetweenTwoWaves) {
    TestFolder folder;
    BattleGame game(folder.path);
    const auto stateOf = [](const BaseBattle& battle) {
        SaveWaveData(battle);
        return eng::toJson(*GetWaveData());
    };
    BaseBattle& battle = game.Load();
    battle.Begin();
    game.app.stepUntil([&] { return battle.waves.CurrentWaveIndex == 1 && battle.InBattle(); }, 600);
    ASSERT_FALSE(battle.cards.Taken().empty());
    const std::string before = stateOf(battle);
    const auto data = GetWaveData();
    EXPECT_EQ(data->WaveIndex, 1);
    EXPECT_FALSE(data->SelectedBagItemDict.empty());
    EXPECT_FALSE(data->UnselectedBagItems.empty()) << "somebody simple leaves some";
    EXPECT_TRUE(data->StatisticsDic.begin()->value.Icon.starts_with("ui://Common/hero_"));
    game.Leave();

    eng::ins<WaveAskedFor>().data = data;
    BaseBattle& again = game.Load();
    LoadWaveAskedFor(again);
    EXPECT_EQ(stateOf(again), before);
    EXPECT_TRUE(game.Play(again));
    game.Leave();

    // The beds had been carried to the corner, and somebody stood on the shelf, or nobody.
    for (const std::size_t offers : {1, 0}) {
        auto moved = *data;
        moved.UnlockNodes = {"0_0", "1_0"};
        moved.SelectedBagItemDict.clear();
        moved.UnselectedBagItems.assign(offers, data->SelectedBagItemDict.begin()->value);
        BaseBattle& third = game.Load();
        LoadWave(third, moved);
        third.bag.StartBag(third, OpenBagMode::EnterBattle);
        EXPECT_EQ(third.grid.Openable().size(), 3) << "around two cells in the corner";
        EXPECT_EQ(third.grid.In(BagGrid::Place::Row).size(), offers);
        EXPECT_EQ(third.player.SilverCoin, data->SilverCoin);
        game.Leave();
    }

    BaseBattle& daily = game.Load(CombatType::DailyChallenge);
    SaveWaveData(daily);
    eng::ins<WaveAskedFor>().data = GetWaveData();
    ASSERT_TRUE(eng::ins<WaveAskedFor>().data);
    daily.GiveUp();
    EXPECT_FALSE(GetWaveData()) << "whoever leaves keeps no record, whatever he has fought";
    EXPECT_FALSE(eng::ins<WaveAskedFor>().data);
}
