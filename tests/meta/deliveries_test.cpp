#include "CityGame.h"
#include "engine/device/sim_sdk.h"
#include "meta/activities/Carnival.h"
#include "meta/common/Times.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/shop/DiamondShop.h"
#include "meta/shop/FirstRecharge.h"
#include "meta/shop/FundTools.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/LimitedOffers.h"
#include "meta/shop/MonthCardTool.h"
#include "meta/shop/PayTool.h"
#include "meta/shop/PiggyBank.h"

#include <fmt/format.h>

#include <filesystem>

using namespace ZavUroz;
using Main::Utility::Tool::PayTool;

namespace {

struct Deliveries : CityGame {
    void Open() {
        Start(morning);
        TimeManager::Ins().SetSeconds(morning);
        SignIn();
        HeroRoleManager::Ins().Init();
        DivineTreeManager::Ins().Init();
        MainGame::RegisterDiamondShop();
        MonthCardTool::Register();
        RegisterOffers();
        Ledger().LevelDB.CurrentLevel = 7;
    }
    void Pay(int price, const std::string& ext) {
        app->tasks.start(
            [](int price, std::string ext) -> eng::Task<> { co_await PayTool::Ins().Pay(price, ext); }(price, ext));
    }
    void Play() {
        for (int frame = 0; frame < 20; frame++) app->step();
    }
    static int Diamonds() { return Ledger().GetResItemNum(ItemId::Diamond); }
};

void TakeFirstDay() { FirstRecharge::Receive(1, 0); }
void TakeFund() {
    for (const auto* row : FundTools::GetFundConfig(1)) FundTools::Receive(*row, FundLevel::FundBase, {});
}

// A bank with 120 diamonds has been there since midnight; one from last week is long gone.
std::string Bank(std::int64_t start, int promised) {
    auto& bank = PiggyBank::Data();
    bank.StartTime = MainGame::CommonTools::Date2TimeList(CityGame::morning);
    bank.CId = 1;
    bank.DiamondNum = 120;
    bank.Promised.Edit()[int(start)] = promised;
    return fmt::format("1;{}", start);
}

// Each kind of goods that is sold for money: how many diamonds one order brings, and how many two of them.
const struct Goods {
    const char* name;
    int price;
    const char* ext;
    int once, twice;
    void (*take)(){};  // what waits after the purchase
} goods[]{{"diamonds, with a bonus for the first time", 1, "1", 120, 180},
          {"film card", 801, "101", 60, 120},
          {"diamond card", 201, "101", 100, 160},
          {"carnival pack", 1051, "1051;502", 60, 120},
          {"older carnival pack", 1051, "1051", 60, 120},
          {"first purchase", 101, "1", 30, 60, TakeFirstDay},
          {"fund", 1001, "1001", 380, 760, TakeFund},
          {"older fund", 1001, "4", 380, 760, TakeFund},
          {"piggy bank", 401, "", 240, 480},
          {"pack after a level", 702, "702;1;83011", 150, 300},
          {"pack after a level, of a strange order", 702, "702;1;81033", 150, 300},
          {"Pip's basket", 1201, "1201", 120, 240},
          {"boss's treasure", 1501, "702", 150, 300}};

}

// Paid, and the game is killed before the goods are there: the next start brings them, once. Paid twice: both.
TEST_F(Deliveries, BringWhatWasPaidWheneverTheGameDies) {
    for (const auto& sold : goods) {
        for (const int times : {1, 2}) {
            SCOPED_TRACE(fmt::format("{}, {} times", sold.name, times));
            std::filesystem::remove_all(folder.path);
            std::filesystem::create_directories(folder.path);
            Open();
            const std::string ext = *sold.ext ? sold.ext : Bank(morning, 240);
            eng::ins<eng::SimSdk>().pay = eng::SimSdk::Pay::Late;
            for (int i = 0; i < times; i++) Pay(sold.price, ext);
            Play();
            const int before = Diamonds();
            for (int starts = 0; starts < 2; starts++) {
                Tessel::LocalDataManager::Ins().CheckSave();
                Open();
                PayTool::Ins().AskForLateOrders();
                Play();
            }
            if (sold.take) sold.take();
            EXPECT_EQ(Diamonds() - before, times == 1 ? sold.once : sold.twice);
        }
    }
}

// The row of the week, which says what a day brings, is missing for one start.
TEST_F(Deliveries, AMonthOfDiamondsWaitsForWhatADayBrings) {
    const char* slip = "data/hotfix/MonthlyCard.csv";
    folder.Write(slip, "ID^PriceId^Day^BuyReward\n\n102^2;202^30^100002;200\n");
    Open();
    const int before = Diamonds();
    Pay(202, "102");
    Play();
    EXPECT_EQ(Diamonds(), before);
    Tessel::LocalDataManager::Ins().CheckSave();
    std::filesystem::remove(folder.path + '/' + slip);
    Open();
    PayTool::Ins().AskForLateOrders();
    Play();
    EXPECT_EQ(Diamonds() - before, 200 + 40);
}

TEST_F(Deliveries, AnOldPiggyBankLeavesTheNewOneWhole) {
    Open();
    const std::int64_t lastWeek = morning - 7 * 86400;
    const std::string order = Bank(lastWeek, 360);
    const int before = Diamonds();
    Pay(401, order);
    Play();
    EXPECT_EQ(Diamonds() - before, 360);
    EXPECT_EQ(PiggyBank::GetState(), PiggyBankState::Ing);
    PiggyBank::GiveUp();
    Pay(401, order);
    Play();
    PiggyBank::Data().CId = 2;
    MainGame::PlayerManager::Ins().PlayerData.Lv = 20;
    PiggyBank::AddBattle(1);
    EXPECT_EQ(*PiggyBank::Data().CId, 1) << "after one that was paid for comes a small one";
}

// He pays at a counter. Until the money has arrived, the wheel turns for the bank that he has bought.
TEST_F(Deliveries, APiggyBankThatGrowsBeforeItsPaymentArrivesBringsAllThatIsInIt) {
    for (const bool isOver : {false, true}) {
        Open();
        Bank(morning, 0);
        app->tasks.start([]() -> eng::Task<> {
            eng::ins<eng::SimSdk>().pay = eng::SimSdk::Pay::Late;
            EXPECT_FALSE(co_await PiggyBank::Buy({}));
        }());
        Play();
        PiggyBank::Grow();
        EXPECT_EQ(*PiggyBank::Data().DiamondNum, 360);
        if (isOver) PiggyBank::GiveUp();
        const int before = Diamonds();
        PayTool::Ins().AskForLateOrders();
        Play();
        EXPECT_EQ(Diamonds() - before, 360);
        std::filesystem::remove_all(folder.path);
        std::filesystem::create_directories(folder.path);
    }
}

TEST_F(Deliveries, OfTwoCarnivalPacksForOnePriceBringTheOneThatWasChosen) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Stall^Price^LimitNum^Reward\n^^^^^\n"
                                                 "1^5^1^1;1051^3^80502\n2^5^2^1;1051^3^80502\n"
                                                 "3^5^3^1^3^80502\n4^5^4^0^3^80502\n");
    Open();
    for (const int place : {1, 2, 3}) {
        app->tasks.start([](GiftStruct pack) -> eng::Task<> {
            co_await Carnival::TakeGift(pack);
        }(GiftPackTool::GetGiftCfg(int(EGiftType::Carnival), true, true).at(std::size_t(place))));
        Play();
    }
    std::vector<int> taken;
    for (const int pack : {1, 2, 3, 4}) taken.push_back(MainGame::PlayerManager::Ins().GetGiftTimes(pack));
    EXPECT_EQ(taken, (std::vector{0, 1, 0, 1})) << "the third one lacks its price, the last one is for a film";
}

TEST_F(Deliveries, ASecondFirstPurchaseKeepsNobodyWaiting) {
    Open();
    Pay(101, "1");
    Play();
    TimeManager::Ins().SetSeconds(morning + 2 * 86400);
    Pay(101, "1");
    Play();
    for (int day : {0, 1, 2}) EXPECT_EQ(FirstRecharge::StateOf(1, day), FirstRechargeState::CanReceive);
}
