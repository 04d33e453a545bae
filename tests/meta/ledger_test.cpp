#include "CityGame.h"
#include "engine/events.h"
#include "meta/model/EventConfig.h"

using namespace ZavUroz;

using LedgerTest = CityGame;

TEST_F(LedgerTest, PaysAllOrNothing) {
    auto& ledger = Ledger();
    int costs = 0;
    auto sub = eng::ins<eng::Events>().on<OnTaskItemsChanged>(EventConfig::OnResCost, [&](auto*) { costs++; });
    EXPECT_FALSE(ledger.Spend(ItemId::Diamond, 101, "test"));
    ItemCounts price;
    price[ItemId::Gold] = 600;
    price[ItemId::Diamond] = 101;
    EXPECT_FALSE(ledger.Spend(price, "test"));
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Gold), 1000);
    EXPECT_EQ(costs, 0);

    price[ItemId::Diamond] = 100;
    EXPECT_TRUE(ledger.Spend(price, "test"));
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Gold), 400);
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Diamond), 0);
    EXPECT_EQ(costs, 2);
    EXPECT_EQ(MainGame::PlayerManager::Ins().GetCostItemsNum(ItemId::Gold), 600);
}
