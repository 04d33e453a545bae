#include "CityGame.h"
#include "data/TableManager.h"
#include "meta/common/Displays.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/shop/DiamondShop.h"
#include "meta/shop/GiftCodes.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/ShopManager.h"

#include <fmt/format.h>
#include <set>

using namespace ZavUroz;
using MainGame::PlayerManager;

namespace {

constexpr const char* boxColumns =
    "ID^BoxType^NormalReward^BoxReward^BoxRewardLast^SinglePrice^TenPrice^OpenProp^ADCD^BuyTimes\n^^^^^^^^^\n";
constexpr const char* dropColumns = "ID^Type^Icon^SkillID^FixDrop^RandomType^RandomDropItem^RandomDropQuote\n^^^^^^^\n";
constexpr auto box = TreasureBoxType::Normal;

struct Shop : CityGame {
    static ShopManager& Stall() { return ShopManager::Ins(); }
    static ShopData& Data() { return Tessel::LocalDataManager::Ins().GetData<ShopData>(); }
    static MainGame::PlayerDB& Profile() { return PlayerManager::Ins().PlayerData; }

    // Another day at this shop, with these tables.
    void Open(std::initializer_list<std::pair<const char*, std::string>> tables = {}) {
        for (const auto& [name, text] : tables) folder.Write(fmt::format("data/hotfix/{}.csv", name), text);
        Start(morning);
        HeroRoleManager::Ins().Init();
        Stall().Init();
        TimeManager::Ins().SetSeconds(morning);
        step();
    }
    void step() { app->step(0.02f); }
};

}

TEST_F(Shop, OffersTheHighestRowOfEachPlaceInTheirFirstOrder) {
    const std::string columns = "ID^ShopID^ShopType^ShopLv^ShopGoods^Probability^GoodsNum^Discount^ShopTimes^"
                                "CurrencyType^Price\n^^^^^^^^^^\n";
    Open({{"ShopDay", columns + "1^7^1^1^100127^100^1^10^1^1^15\n"
                                "2^3^1^1^100102^100^1^0^1^1^15\n"
                                "3^7^1^2^100101^0^1^7^2^1^15\n"
                                "4^7^1^2^100100^100^1^7^2^1^15\n"},
          {"ShopDiscount", "ID^DiscountNum^Probability\n^^\n40^6^1\n"}});
    const auto& goods = Stall().GetDailyShopGoods();
    ASSERT_EQ(goods.size(), 2u);
    EXPECT_EQ(goods[0].ShopDayId, 4) << "level 2 replaces level 1, and weight 0 is never drawn";
    EXPECT_EQ(goods[0].Discount, 7);
    EXPECT_EQ(goods[1].Discount, 6) << "drawn from the row that there is, whatever its id";

    const DailyShopItem shown = goods[0];
    EXPECT_TRUE(Stall().BuyGoods(0, shown));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), 990) << "15 at seven tenths";
    EXPECT_FALSE(Stall().BuyGoods(1, shown)) << "something else stands there by now";
    EXPECT_TRUE(Stall().BuyGoods(0, shown));
    EXPECT_FALSE(Stall().BuyGoods(0, shown)) << "sold out";
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), 980);
    EXPECT_EQ(Profile().BuyShopGoogdsTimes, 2);

    TimeManager::Ins().SetSeconds(morning + 86400);
    step();
    EXPECT_EQ(Stall().GetDailyShopGoods()[0].Purchased, 0);
}

TEST_F(Shop, WhatThePlayerSeesIsWhatHeBuys) {
    const std::string columns = "ID^ShopID^ShopGoods^Probability^GoodsNum^Discount^ShopTimes^CurrencyType^Price\n"
                                "^^^^^^^^\n";
    Open({{"ShopDay", columns + "1^1^100127^1^1^10^2^1^15\n2^2^199999^1^1^10^2^1^15\n"}});
    const auto goods = Stall().GetDailyShopGoods();
    EXPECT_FALSE(Stall().BuyGoods(1, goods[1])) << "nobody knows what that is";
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), 1000);

    Tessel::LocalDataManager::Ins().CheckSave();
    Open({{"ShopDay", columns + "1^1^100102^1^1^10^2^1^15\n"}});  // another thing from tomorrow on
    const int before = Ledger().GetResItemNum(100127);
    EXPECT_TRUE(Stall().BuyGoods(0, Stall().GetDailyShopGoods()[0]));
    EXPECT_EQ(Ledger().GetResItemNum(100127), before + 1);
}

TEST_F(Shop, AKeyIsSoldWhereItsBoxStands) {
    Open({{"ShopDay", "ID^ShopID^ShopType^ShopLv^ShopGoods^Probability^GoodsNum^Discount^ShopTimes^CurrencyType^Price\n"
                      "^^^^^^^^^^\n1^1^1^1^100130^1^1^10^1^1^15\n2^2^1^1^101102^1^1^10^1^1^15\n"
                      "3^3^1^1^1000001^1^1^10^1^1^15\n"}});
    EXPECT_EQ(ShopManager::GetShopTypes().size(), 1u) << "without a tree no pears, and none of their boxes";
    Ledger().LevelDB.CurrentLevel = 5;
    EXPECT_EQ(ShopManager::GetShopTypes().size(), 3u);
}

TEST_F(Shop, BoxesAreCertainExactlyWhereTheirTableSaysSo) {
    Open({{"ShopBox", std::string(boxColumns) + "1^1^100127;1^1^3;2|5;3^1;10^1;9^100129^4^100\n"},
          {"Drop", std::string(dropColumns) + "1^2^^^100100;1^0^^\n2^2^^^100101;1^0^^\n3^2^^^100102;1^0^^\n"}});
    std::string drawn;
    for (int i = 0; i < 12; i++)
        drawn += "abc"[Stall().OpenTreasureBox(box, 1, BoxCost::Money).Drawn.at(0).Id - 100100];
    // The best one is due with the fifth, and starts the lesser one anew.
    EXPECT_EQ(drawn, "aabacaabacaa");
    EXPECT_EQ(Stall().GetBoxTimes(box), 88);
    EXPECT_EQ(PlayerManager::Ins().GetOpenTreasureBox(int(box)), 12);
}

TEST_F(Shop, TheFirstBoxBringsWhomeverLuckChooses) {
    Open();
    constexpr int carrot = 506001, rose = 501001, chilli = 502001, leek = 507001;  // nine of ten boxes hold one of them
    const std::set own{carrot, rose, chilli, leek};
    for (const int hero : own) HeroSystemData::Ins().CreateHero(HeroCid{hero});
    int known = 0;
    for (int i = 0; i < 20; i++) {
        Profile().OpenTreasureBoxTimes = {};
        known += int(own.contains(Stall().OpenTreasureBox(box, 1, BoxCost::Keys).Drawn.at(0).Id));
    }
    EXPECT_GT(known, 0);
}

TEST_F(Shop, BoxesTakeKeysOnlyWhenThereAreEnough) {
    Open({{"ShopBox", std::string(boxColumns) + "1^1^100127;1^1^^1;10^1;9^100129^4^25\n"},
          {"Drop", std::string(dropColumns) + "1^2^^^100100;1^0^^\n"}});
    Ledger().Add(100129, 6, {});  // one more is in the pocket of a new player
    const auto held = [](int item) { return Ledger().GetResItemNum(item); };
    const struct {
        int times;
        bool isBought;
        int keys, gold, left;
    } steps[]{{10, true, 7, 910, 15}, {1, true, 6, 910, 14}, {10, true, 6, 820, 4}, {10, false, 6, 820, 4}};
    for (const auto& step : steps) {
        EXPECT_EQ(Stall().BuyTreasureBox(box, step.times), step.isBought);
        EXPECT_EQ(held(100129), step.keys);
        EXPECT_EQ(held(ItemId::Gold), step.gold);
        EXPECT_EQ(Stall().GetBoxTimes(box), step.left);
    }

    EXPECT_EQ(Stall().GetADBoxSeconds(box), 0);
    Stall().OpenTreasureBox(box, 1, BoxCost::Film);
    EXPECT_EQ(Stall().GetADBoxSeconds(box), 4 * 3600) << "also when no window looks on";
    Tessel::LocalDataManager::Ins().CheckSave();
    Start(morning + 30 * 86400);
    EXPECT_GT(Stall().GetADBoxSeconds(box), 0) << "a phone's clock that is ahead brings no box";
}

TEST_F(Shop, ABoxThatCannotGiveAnythingIsNotSold) {
    Open({{"ShopBox", std::string(boxColumns) + "1^1^100127;1^1^^1;10^1;9^100106^4^25\n"},
          {"Drop", std::string(dropColumns) + "1^2^^^^0^^\n"}});
    Ledger().Spend(100106, 1, "test");
    EXPECT_FALSE(Stall().BuyTreasureBox(box, 1));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), 1000);
    EXPECT_TRUE(Stall().OpenTreasureBox(box, 1, BoxCost::Film).Drawn.empty()) << "and does not draw for ever";
}

TEST_F(Shop, KeepsWhatASaveHasAndAddsWhatItLacks) {
    Open();
    Data().BoxMultiLeast.Edit()[101] = {7};
    Data().BoxTimes.Edit().erase(102);
    Data().AdBoxTiming.Edit()[1] = "soon";
    Data().DailyShopGoods = {};
    Tessel::LocalDataManager::Ins().CheckSave();
    Start(morning);
    Stall().Init();
    TimeManager::Ins().SetSeconds(morning);
    EXPECT_EQ(Data().BoxMultiLeast->find(101)->at(0), 7);
    EXPECT_EQ(Data().BoxMultiLeast->find(101)->size(), 2u);
    EXPECT_EQ(Stall().GetBoxTimes(TreasureBoxType::Fruit), 20);
    EXPECT_EQ(Stall().GetADBoxSeconds(box), 0);
    EXPECT_EQ(Stall().GetADBoxSeconds(TreasureBoxType::S), -1);
    EXPECT_EQ(Data().AdBoxTiming->find(101)->substr(0, 10), "12/01/2035") << "never, as it is saved";
    EXPECT_FALSE(Stall().GetDailyShopGoods().empty());
}

TEST_F(Shop, AsksForAttentionWhileSomethingCostsNothingOrAFilm) {
    Open();
    EXPECT_TRUE(Stall().IsShowShopRedDot());
    Profile().FreeDimondTimes = Profile().FreeGoldTimes = 1;
    Ledger().Spend(100129, 1, "test");
    for (const int box : {1, 2}) Data().AdBoxTiming.Edit()[box] = "12/02/2025 00:00:00";
    EXPECT_TRUE(Stall().IsShowShopRedDot()) << "diamonds for a film";
    Profile().AdDimondTimes = 2;
    EXPECT_FALSE(Stall().IsShowShopRedDot());
    Data().AdBoxTiming.Edit()[1] = "11/30/2025 00:00:00";
    EXPECT_TRUE(Stall().IsShowShopRedDot()) << "a box for a film";
    Data().AdBoxTiming.Edit()[1] = "12/02/2025 00:00:00";
    Ledger().Add(101102, 1, {});
    EXPECT_FALSE(Stall().IsShowShopRedDot()) << "the box of this key is not there yet";
    Ledger().LevelDB.CurrentLevel = 5;
    EXPECT_TRUE(Stall().IsShowShopRedDot()) << "a key in the pocket";
}

TEST_F(Shop, SellsForItemsAndCountsPacks) {
    Open();
    const auto held = [](int item) { return Ledger().GetResItemNum(item); };
    const auto& gold = *MainGame::DiamondShop::GetPacks(MainGame::PackShelf::Gold).at(1);
    EXPECT_TRUE(MainGame::DiamondShop::BuyForItem(gold));
    EXPECT_EQ(held(ItemId::Diamond), 92);
    EXPECT_EQ(held(ItemId::Gold), 1000 + MainGame::DiamondShop::GetAmount(gold));

    const auto* pack = Tessel::TableManager::Ins().Row<ShopGiftPackCfg>(601);
    const auto buy = [&] {
        app->tasks.start([](const ShopGiftPackCfg& row) -> eng::Task<> {
            co_await GiftPackTool::Buy(row, "", {"ChapterGift", "ShopChapterReward"});
        }(*pack));
        step();
    };
    buy();
    EXPECT_EQ(held(ItemId::Diamond), 52) << "half price";
    EXPECT_EQ(PlayerManager::Ins().GetGiftTimes(601), 1);
    buy();
    EXPECT_EQ(held(ItemId::Diamond), 52) << "there was only one";
}

TEST_F(Shop, TheBonusOfAFirstPurchaseComesOnceAlsoForDiamonds) {
    Open({{"ShopResource", "ID^ShopType^ResourceNum^ResourceType^Price^ExtraType^ExtraReward\n^^^^^^\n"
                           "9^1^100100;5^2^100002;10^1^100100;3\n"}});
    std::string shown;
    Displays::Ins().Rewards = [&shown](const std::vector<RewardShow>& rewards, const auto&, const auto&) {
        for (const auto& reward : rewards) shown += fmt::format("{} ", reward.Number);
    };
    const auto& pack = *MainGame::DiamondShop::GetPacks(MainGame::PackShelf::Diamonds).at(0);
    for (int held : {8, 13}) {
        EXPECT_TRUE(MainGame::DiamondShop::BuyForItem(pack));
        EXPECT_EQ(Ledger().GetResItemNum(100100), held);
        step();
    }
    EXPECT_EQ(shown, "5 3 5 ") << "the bonus stands by itself";
}

TEST_F(Shop, ACodeBringsItsGiftOnceAndInTime) {
    const auto day = [](const char* date) { return fmt::format("ID^Code^Reward^Time\n^^^\n1^ROSE^89001^{}\n", date); };
    const struct {
        const char* typed;
        const char* until;
        bool isGood;
    } cases[]{{"ROSE", "", true},          {"rose", "", false},         {"ROSE ", "", false},         {"", "", false},
              {"ROSE", "2025;12;2", true}, {"ROSE", "2025;12;1", true}, {"ROSE", "2025;11;30", false}};
    for (const auto& one : cases) {
        SCOPED_TRACE(fmt::format("'{}' until '{}'", one.typed, one.until));
        std::filesystem::remove_all(folder.path + "/data");
        Open({{"GiftCode", day(one.until)}});
        const int before = Ledger().GetResItemNum(ItemId::Diamond);
        EXPECT_EQ(GiftCodes::Redeem(one.typed), one.isGood);
        EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond) - before, one.isGood ? 50 : 0);
        EXPECT_FALSE(GiftCodes::Redeem(one.typed));
    }
}
