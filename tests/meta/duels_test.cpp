#include "CityGame.h"
#include "data/TableManager.h"
#include "meta/items/RewardTools.h"
#include "meta/modes/PvPManager.h"

#include <fmt/format.h>

using namespace ZavUroz;
using TaskDefine::TaskBoxState;

// A season of duels lifts the player through its ranks. What he has won in it is his when the next one begins, once.
TEST_F(CityGame, ASeasonOfDuelsPaysItsRankOnce) {
    constexpr std::int64_t newYear = 1'767'200'000, day = 86400;  // 1 January 2026, 00:53 UTC+8
    const auto go = [this](std::int64_t utc) {
        for (int i = 0; i < 20; i++) app->step(.1f);  // what was changed is saved
        Start(utc);
        TimeManager::Ins().SetSeconds(utc);
    };
    const auto row = [](int rank) { return *Tessel::TableManager::Ins().Row<PvPRankCfg>(rank); };
    const auto diamonds = [] { return Ledger().GetResItemNum(ItemId::Diamond); };

    go(newYear);
    EXPECT_EQ(PvPManager::GetFirstTrophy(99), 220) << "an unknown rank begins where the table ends";
    EXPECT_FALSE(PvPManager::Ins().OnPvPViewOpen()) << "he has just joined";
    for (int round = 0; round < 45; round++) {
        PvPManager::Ins().OnWaveEnd(true);
        PvPManager::Ins().OnWaveEnd(false);
    }
    EXPECT_EQ(PvPManager::Ins().GetRank().ID, 3) << "15 and 25 trophies lie behind him";
    EXPECT_EQ(PvPManager::Ins().GetBoxState(row(4)), TaskBoxState::Deficiency);
    PvPManager::Ins().ReceiveBox(row(3));
    EXPECT_EQ(PvPManager::Ins().GetBoxState(row(3)), TaskBoxState::Opened);
    const auto cuttings = Ledger().GetResItemNum(ItemId::Gene);
    PvPManager::Ins().ReceiveBox(row(3));
    PvPManager::Ins().ReceiveBox(row(4));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gene), cuttings);
    const auto before = diamonds();

    for (const auto& [table, slip] :
         {std::pair{"Drop", "ID^Type\n\n1^2\n"}, {"PvPRank", "ID^StartNumb^SeasonReward\n\n1^15^\n2^25^\n3^0^\n"}}) {
        const auto file = fmt::format("data/hotfix/{}.csv", table);
        folder.Write(file, slip);
        go(newYear + 40 * day);
        EXPECT_FALSE(PvPManager::Ins().OnPvPViewOpen()) << table << " has lost the reward";
        std::filesystem::remove(folder.path + "/" + file);
    }

    go(newYear + 40 * day);
    const auto left = PvPManager::Ins().GetBoxesLeft();
    ASSERT_EQ(left.size(), 1u) << "that of the second rank";
    const auto gift = RewardTools::GetAllRewardShowListByDrop(left[0]->RankReward).at(0);
    const int held = Ledger().GetResItemNum(gift.Id);
    const auto end = PvPManager::Ins().OnPvPViewOpen();
    ASSERT_TRUE(end);
    EXPECT_GE(Ledger().GetResItemNum(gift.Id), held + gift.Number);
    EXPECT_TRUE(std::ranges::count(end->Rewards, gift.Id, &RewardShow::Id));
    EXPECT_EQ(end->Season, 202601);
    EXPECT_EQ(end->Trophies, 45);
    EXPECT_GT(diamonds(), before);
    EXPECT_EQ(PvPManager::Ins().GetRank().ID, 2) << "a rank lower, he begins anew";
    EXPECT_EQ(PvPManager::Ins().GetBoxState(row(2)), TaskBoxState::Available);

    const auto paid = diamonds();
    go(newYear + 41 * day);
    EXPECT_FALSE(PvPManager::Ins().OnPvPViewOpen());
    EXPECT_EQ(diamonds(), paid);
}
