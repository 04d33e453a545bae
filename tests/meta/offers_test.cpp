#include "CityGame.h"
#include "data/TableManager.h"
#include "meta/common/Displays.h"
#include "meta/common/GameRules.h"
#include "meta/common/Times.h"
#include "meta/shop/FirstRecharge.h"
#include "meta/shop/FundTools.h"
#include "meta/shop/GiftPackPush.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/LimitedOffers.h"
#include "meta/shop/MonthCardTool.h"
#include "meta/shop/PiggyBank.h"
#include "meta/tasks/SevenDays.h"

#include <nlohmann/json.hpp>
#include <ranges>

using namespace ZavUroz;
using MainGame::CommonTools::Date2TimeList;

namespace {

struct Offers : CityGame {
    Offers() {
        Player().Lv = 20;
        At(0);
    }
    static MainGame::PlayerDB& Player() { return MainGame::PlayerManager::Ins().PlayerData; }
    static void At(std::int64_t hours) { TimeManager::Ins().SetSeconds(morning + hours * 3600); }  // midnight UTC first
    static int Held(int item) { return Ledger().GetResItemNum(item); }
};

std::string DaysOf(int step) {
    std::string days;
    for (int day = 0; day < 3; day++) days += "+-."[int(FirstRecharge::StateOf(step, day))];  // to take, not yet, taken
    return days;
}

}

TEST_F(Offers, TheFirstPurchaseBringsAPresentEachDay) {
    EXPECT_TRUE(FirstRecharge::CanPop());
    FirstRecharge::ResetShowTime();
    EXPECT_FALSE(FirstRecharge::CanPop());
    Player().NewFirstRechargeBuyIds.Edit() = {1, 2};
    for (int step : {1, 2}) Player().NewFirstRechargeBuyTime.Edit()[step] = Date2TimeList(morning + 86399);
    At(23);
    EXPECT_EQ(DaysOf(1), "+--");
    EXPECT_TRUE(FirstRecharge::Receive(1, 0));
    EXPECT_FALSE(FirstRecharge::Receive(1, 0)) << "a double tap";
    At(24);
    EXPECT_EQ(DaysOf(1), ".+-") << "the day begins at midnight, UTC";
    EXPECT_TRUE(FirstRecharge::CanPop());
    At(24 * 30);
    for (int day : {2, 1}) EXPECT_TRUE(FirstRecharge::Receive(1, day));
    EXPECT_EQ(DaysOf(1), "...");
    EXPECT_TRUE(FirstRecharge::IsOffered()) << "another step still has presents";
    Tessel::LocalDataManager::Ins().CheckSave();
    Start(morning + 30 * 86400);
    EXPECT_EQ(DaysOf(2), "+--") << "the phone's clock may be ahead";
    At(24 * 30);
    for (int day : {0, 1, 2}) EXPECT_TRUE(FirstRecharge::Receive(2, day));
    EXPECT_FALSE(FirstRecharge::IsOffered());
}

TEST_F(Offers, APresentThatIsMissingInTheTablesWaitsForThem) {
    folder.Write("data/hotfix/Drop.csv", "ID\n\n");
    Start(morning);
    At(0);
    FirstRecharge::CheckFirstRecharge();
    EXPECT_FALSE(FirstRecharge::Receive(1, 0));
    EXPECT_EQ(DaysOf(1), "+--") << "he has paid for it";
}

TEST_F(Offers, WhatASlipInATableHidesIsThereAgainWithTheNextOne) {
    PiggyBank::AddBattle(1);
    MonthCardTool::UpdateMonthCardDeadline(MonthCardType::Diamond, 7 * 86400, false);
    Player().LastMonthCardReceiveTime = morning;
    const struct {
        const char *table, *text;
    } slips[]{{"Items", "ID\n\n100001\n"},
              {"MonthlyCard", "ID^DayReward\n\n101^999999;40\n"},
              {"PiggyBank", "ID\n\n2\n"},
              {"PiggyBank", "ID^ActivityTime\n\n1^soon\n"}};
    const auto comeHome = [this](int hour) {
        Tessel::LocalDataManager::Ins().CheckSave();
        Start(morning);
        At(hour);
        MonthCardTool::ClaimDays(MainGame::CommonTools::GetUtcTimeStamp());
        return PiggyBank::GetState();
    };
    int hour = 16, diamonds = Held(ItemId::Diamond);  // a new day
    for (const auto& [table, text] : slips) {
        const std::string file = std::string("data/hotfix/") + table + ".csv";
        folder.Write(file, text);
        comeHome(hour);
        PiggyBank::AddBattle(1);
        std::filesystem::remove(folder.path + '/' + file);
        EXPECT_EQ(comeHome(hour + 1), PiggyBankState::Ing) << text;
        EXPECT_EQ(PiggyBank::Data().CId, 1) << "another one took its place: " << text;
        EXPECT_EQ(Held(ItemId::Diamond), diamonds += 40) << text;
        hour += 24;
    }
}

TEST_F(Offers, AFundPaysForLevelsThatAreWonAndRowsThatAreBought) {
    Ledger().LevelDB.CurrentLevel = 3;
    EXPECT_EQ(FundTools::GetUnlockConfigType(), std::vector{1});
    const auto rows = FundTools::GetFundConfig(1);
    EXPECT_TRUE(FundTools::Receive(*rows[0], FundLevel::FundFree, {}));
    EXPECT_FALSE(FundTools::Receive(*rows[0], FundLevel::FundFree, {}));
    EXPECT_FALSE(FundTools::Receive(*rows[0], FundLevel::FundBase, {}));
    EXPECT_FALSE(FundTools::Receive(*rows[2], FundLevel::FundFree, {}));
    auto slip = *rows[1];
    slip.Free.id = 1;
    EXPECT_FALSE(FundTools::Receive(slip, FundLevel::FundFree, {})) << "it waits for better tables";
    EXPECT_TRUE(FundTools::Receive(*rows[1], FundLevel::FundFree, {}));
    EXPECT_EQ(Held(ItemId::Diamond), 125);
    EXPECT_FALSE(FundTools::CheckReceiveReward(1));
    EXPECT_EQ(FundTools::GetFirstStage(1), 1) << "he has come that far";
    Player().AllFundBuy.Edit()[1] = {2};
    EXPECT_TRUE(FundTools::CheckReceiveReward(1));
    EXPECT_EQ(FundTools::GetFirstStage(1), 0) << "what he has just bought begins there";
    Ledger().LevelDB.CurrentLevel = 4;
    EXPECT_EQ(FundTools::GetUnlockConfigType(), (std::vector{1, 2}));
    Ledger().LevelDB.CurrentLevel = 16;
    Ledger().LevelDB.MaxLayer = 9;
    EXPECT_EQ(CommonTools::GetCurPassLv(), 15);
    Ledger().LevelDB.MaxLayer = 10;
    EXPECT_EQ(CommonTools::GetCurPassLv(), 16) << "there is no next one to go on to";
}

TEST_F(Offers, APiggyBankGrowsWithEachOneThatIsLeft) {
    auto& bank = PiggyBank::Data();
    EXPECT_EQ(PiggyBank::GetState(), PiggyBankState::Never);
    std::string sizes;
    for (int week = 0; week < 5; week++) {
        At(week * 168);
        if (week == 4) bank.BuyTime = Date2TimeList(morning);  // the fourth is broken: after it comes a small one again
        PiggyBank::AddBattle(1);
        sizes += std::to_string(*bank.CId);
    }
    EXPECT_EQ(sizes, "12311");

    EXPECT_EQ(PiggyBank::AddBattle(5).To, 20 + 6 * 2);
    EXPECT_FALSE(PiggyBank::IsWheelDue());
    EXPECT_EQ(PiggyBank::AddBattle(500).To, 120);
    EXPECT_TRUE(PiggyBank::IsWheelDue());
    EXPECT_EQ(PiggyBank::GetNextFactor(), 3);
    PiggyBank::Grow();
    EXPECT_EQ(PiggyBank::GetStage(3), 1);
    EXPECT_EQ(*bank.DiamondNum, 360);
    EXPECT_FALSE(PiggyBank::IsWheelDue());
    At(4 * 168 + 95);
    EXPECT_EQ(PiggyBank::GetSecondsLeft(), 3600);
    At(4 * 168 + 96);
    EXPECT_EQ(PiggyBank::GetState(), PiggyBankState::Expired);
    EXPECT_EQ(PiggyBank::GetState(), PiggyBankState::Never);
}

TEST_F(Offers, APackComesAfterItsLevelForSomeHours) {
    using namespace GiftPackPush;
    Ledger().LevelDB.CurrentLevel = 5;
    At(24 * 9);
    for (int level : {4, 5}) OnCombatClear(level);
    At(24 * 9 + 2);
    OnCombatClear(6);
    EXPECT_EQ(GetPushPacks(), (std::vector{1, 2}));
    AddShowedPack(1);
    EXPECT_EQ(GetPushPacks(), std::vector{2}) << "each once in a run of the game";

    Tessel::LocalDataManager::Ins().CheckSave();
    Start(morning);
    At(24 * 9 + 22);
    EXPECT_EQ(GetPushPacks(), (std::vector{1, 2}));
    OnCombatClear(5);
    EXPECT_EQ(EndOf(1), morning + (24 * 9 + 23) * 3600) << "it does not begin anew";
    At(24 * 10);
    EXPECT_EQ(GetPushPacks(), std::vector{2});
    AddShowedPack(2);
    OnCombatClear(5);
    EXPECT_EQ(EndOf(1), 0) << "gone for good";
    EXPECT_EQ(EndOf(2), morning + (24 * 9 + 25) * 3600);
}

// The tables of today ask for won levels only.
TEST_F(Offers, PacksAnswerToAllThatATableMayAskFor) {
    using namespace GiftPackPush;
    folder.Write("data/hotfix/TimeGiftPack.csv", "ID^Type^Parameter^Time\n^^^\n1^1^7;0^60\n2^3^10;20;3^60\n"
                                                 "3^4^2;5^60\n4^5^2;5^60\n5^5^2;5^60\n");
    Start(morning);
    Ledger().LevelDB.CurrentLevel = 5;
    At(0);
    const struct {
        const char* what;
        void (*happens)();
        std::vector<int> packs;
    } cases[]{
        {"another level of the city", [] { OnMainCityUpgrade(6); }, {}},
        {"a level of the city", [] { OnMainCityUpgrade(7); }, {1}},
        {"three defeats on two levels",
         [] {
             for (int level : {15, 16, 15}) OnCombatFail(level);
         },
         {1}},
        {"the third one on a level", [] { OnCombatFail(15); }, {1, 2}},
        {"a part of a lower quality", [] { OnGetEquip(2, 4); }, {1, 2}},
        {"the first one of its quality", [] { OnGetEquip(2, 5); }, {1, 2, 3}},
        {"the same for a pet", [] { OnGetPet(2, 5); }, {1, 2, 3, 4}},
        {"again", [] { OnGetPet(2, 5); }, {1, 2, 3, 4}},
    };
    for (const auto& [what, happens, packs] : cases) {
        happens();
        EXPECT_EQ(GetPushPacks(), packs) << what;
    }
}

TEST_F(Offers, WhatIsSoldIsNeverGivenAway) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Price^LimitNum^Reward\n^^^^\n"
                                                 "603^6^0;511^1^80603\n604^6^2;0^1^80603\n605^6^1;0^1^80603\n"
                                                 "606^6^0;0^1^80603\n607^6^100002^1^80603\n608^6^^1^80603\n"
                                                 "701^7^0^1^80701\n702^7^2;0^1^80701\n703^7^100002;0^1^80701\n");
    Start(morning);
    At(0);
    const auto& packs = TableManager::Ins().Rows<ShopGiftPackCfg>();
    EXPECT_EQ(GiftPackTool::PriceOf(packs.at(0)).Kind, GiftPackTool::PackPrice::Money);
    app->tasks.start([](const auto& packs) -> eng::Task<> {
        for (const auto& pack : packs | std::views::drop(1) | std::views::take(5))
            EXPECT_FALSE(co_await GiftPackTool::Buy(pack, "", {})) << pack.ID;
        for (const auto& treasure : packs | std::views::drop(6)) co_await BuyBossTreasure(treasure, {});
    }(packs));
    EXPECT_EQ(*Player().BuyBossTreasureIds, std::vector{703}) << "it costs 0 diamonds";
}

TEST_F(Offers, OfTheFirstSevenDaysSellWhatStandsFirstOnTheirShelf) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Loop^Stall^Price^LimitNum^Reward^Duration\n^^^^^^^\n"
                                                 "1^101^1^2^100002;25^1^80102^60\n2^101^1^1^100001;10^1^95004^120\n");
    Start(morning);
    At(0);
    std::vector<int> introduced;
    Displays::Ins().Reveal = [&introduced](int id, bool) { introduced.push_back(id); };
    const int gold = Held(ItemId::Gold);
    EXPECT_EQ(SevenDays::GetGift(0).Id, 2);
    EXPECT_EQ(SevenDays::GetGiftSecondsLeft(0), 120 * 60);
    app->tasks.start([]() -> eng::Task<> { EXPECT_TRUE(co_await SevenDays::BuyGift(0)); }());
    EXPECT_EQ(SevenDays::GetGift(0).ResidueNum, 0);
    EXPECT_EQ(Held(ItemId::Gold), gold - 10);
    app->step();
    EXPECT_EQ(introduced, std::vector{101123});
}

TEST_F(Offers, PacksThatRanOutUnseenInOlderVersionsComeBack) {
    app.reset();
    std::filesystem::remove_all(folder.path + "/data");
    app.emplace(eng::Setup{.data = folder.path + "/data", .scene = "", .utc = morning});
    const char* saved = R"({"Ver":0,"PushPackDict":{"1":1700000000},"InvalidPackList":[2]})";
    EXPECT_TRUE(eng::make<Tessel::LocalDataManager>().SyncToDB({{"data", {{"GifPackPush_DB", saved}}}}));
    EXPECT_EQ(GiftPackPush::GetPushPacks(), std::vector{1});
}

TEST_F(Offers, OldPlansBecomeADiamondCardThatPaysEachDayOnce) {
    EXPECT_FALSE(MonthCardTool::Exchange({}));
    Ledger().Add(ItemId::HouseDrawings, 20, {});
    EXPECT_TRUE(MonthCardTool::Exchange({}));
    EXPECT_EQ(Held(ItemId::Diamond), 140) << "the first day";
    At(48);
    EXPECT_TRUE(MonthCardTool::Exchange({}));
    EXPECT_EQ(Held(ItemId::Diamond), 220) << "two days have waited";
    const auto now = [] { return CommonTools::GetUtcTimeStamp(); };
    EXPECT_TRUE(MonthCardTool::ClaimDays(now()).empty());
    At(14 * 24 - 1);
    const auto told = now();
    EXPECT_EQ(MonthCardTool::CheckMonthCardCanReceive(), 12);
    At(14 * 24 + 100);
    EXPECT_EQ(MonthCardTool::CheckMonthCardCanReceive(), 11) << "until it ended";
    EXPECT_EQ(MonthCardTool::ClaimDays(told).begin()->value, 40 * 12) << "it ended while he read of twelve";
    EXPECT_TRUE(MonthCardTool::ClaimDays(told).empty());
    Ledger().Add(ItemId::HouseDrawings, 10, {});
    MonthCardTool::UpdateMonthCardDeadline(MonthCardType::Diamond, 0, true);
    EXPECT_FALSE(MonthCardTool::CanExchange());
    EXPECT_FALSE(MonthCardTool::Exchange({}));
    EXPECT_EQ(Held(ItemId::HouseDrawings), 10) << "there is nothing to add to for ever";
}

TEST_F(Offers, WhatIsBoughtWhileTheServersClockIsAheadBeginsNow) {
    const auto wakeUp = [this](int day) {
        At(24 * day);
        app->step();
    };
    wakeUp(0);
    wakeUp(60);
    for (int i = 0; i < 2; i++) FirstRecharge::CheckFirstRecharge();
    EXPECT_EQ(*Player().NewFirstRechargeBuyIds, std::vector{1});
    MonthCardTool::AddMonthCard(MonthCardType::Diamond, MonthCardDurationType::Week);
    wakeUp(0);
    EXPECT_EQ(DaysOf(1), "+--");
    EXPECT_EQ(MonthCardTool::CheckMonthCardCanReceive(), 0);
    wakeUp(1);
    EXPECT_EQ(DaysOf(1), "++-");
    EXPECT_EQ(MonthCardTool::CheckMonthCardCanReceive(), 1);
}
