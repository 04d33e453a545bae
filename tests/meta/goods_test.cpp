#include "CityGame.h"
#include "data/TableManager.h"
#include "engine/codec.h"
#include "meta/garden/GardenManager.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/shop/DiamondShop.h"
#include "meta/shop/Goods.h"
#include "meta/shop/MonthCardTool.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/RankTables.h"

#include <filesystem>

using namespace ZavUroz;
using Main::Utility::Tool::PayTool;

namespace {

struct GoodsTest : CityGame {
    void Open() {
        Start(morning);
        TimeManager::Ins().SetSeconds(morning);
        SignIn();
        MainGame::RegisterDiamondShop();
        MonthCardTool::Register();
    }
    static int Diamonds() { return Ledger().GetResItemNum(ItemId::Diamond); }
};

}

// A table is replaced by one with a slip, a paid order arrives, and the next tables are right again.
TEST_F(GoodsTest, AnOrderWhoseGoodsCannotBeGivenWaitsForBetterTables) {
    const std::string packs = "ID^ShopType^ResourceNum^ResourceType^Price\n-\n1^1^", price = "^1^1\n";
    const std::string cards = "ID^PriceId^Day^BuyReward\n-\n1^8;801^";
    const struct {
        const char* table;
        std::string text;
        int price;
        const char* ext;
    } slips[]{
        {"ShopResource", "ID^ShopType^ResourceType^Price\n-\n1^1^1^1\n", 1, "1"},
        {"ShopResource", packs + "100002" + price, 1, "1"},
        {"ShopResource", packs + "100002;sixty" + price, 1, "1"},
        {"ShopResource", packs + "100002;-60" + price, 1, "1"},
        {"ShopResource", packs + "999999;60" + price, 1, "1"},
        {"Items", "ID^NameKey\n-\n100001^Gold\n", 1, "1"},
        {"MonthlyCard", cards + "^100002;60\n", 801, "101"},
        {"MonthlyCard", cards + "7^100002\n", 801, "101"},
    };
    for (const auto& slip : slips) {
        const std::string file = folder.path + "/data/hotfix/" + slip.table + ".csv";
        std::filesystem::create_directories(folder.path + "/data/hotfix");
        eng::writeFile(file, slip.text);
        Open();
        const int before = Diamonds();
        app->tasks.start([](int price, std::string ext) -> eng::Task<> {
            EXPECT_FALSE(co_await PayTool::Ins().Pay(price, ext));
        }(slip.price, slip.ext));
        for (int frame = 0; frame < 5; frame++) app->step();
        EXPECT_EQ(Diamonds(), before) << slip.text;

        std::filesystem::remove(file);
        Open();
        PayTool::Ins().AskForLateOrders();
        for (int frame = 0; frame < 20; frame++) app->step();
        EXPECT_GT(Diamonds(), before) << slip.text;
    }
}

TEST_F(GoodsTest, ADropIsAskedForAllThatItMayGive) {
    std::filesystem::create_directories(folder.path + "/data/hotfix");
    eng::writeFile(folder.path + "/data/hotfix/Drop.csv",
                   "ID^Type^FixDrop^RandomType^RandomDropItem^RandomDropQuote\n-\n"
                   "1^2^100001;5|100002;1^^^\n"
                   "2^2^100001;5|999999;1^^^\n"
                   "3^2^^^^\n"
                   "4^2^^0^100001;5;5000|100002;5;5000^\n"
                   "5^2^^0^100001;5;9999|100002;0;1^\n"
                   "6^2^^0^^1;1;5000|4;2;5000\n"
                   "7^2^^0^^1;1;9999|2;1;1\n"
                   "8^2^100001;5^0^^8;1;1\n");
    Open();
    std::vector<int> fine;
    for (int drop = 0; drop < 10; drop++)
        if (Goods::CanGiveDrop(drop)) fine.push_back(drop);
    EXPECT_EQ(fine, (std::vector{1, 4, 6}));
}

// A basket whose goods can't be given stays closed: as the tables are shipped, there is none.
TEST_F(GoodsTest, AllRewardsOfTheGameCanBeGiven) {
    Open();
    HeroRoleManager::Ins(), DivineTreeManager::Ins(), GardenManager::Ins().Init();  // who take them
    auto& tables = Tessel::TableManager::Ins();
    for (const auto& drop : tables.Rows<DropCfg>())
        EXPECT_TRUE(drop.Type != int(EDropType::Common) || Goods::CanGiveDrop(drop.ID)) << drop.ID;
    for (const auto& rank : tables.Rows<PvPRankCfg>()) EXPECT_TRUE(rank.SeasonReward) << rank.ID;
}
