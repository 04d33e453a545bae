#include "CityGame.h"
#include "data/TableManager.h"
#include "engine/device/sim_sdk.h"
#include "meta/activities/ActivityTaskManager.h"
#include "meta/activities/GiftChainManager.h"
#include "meta/activities/LuckyWheel.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/activities/SeasonPassManager.h"
#include "meta/activities/TreasureHunt.h"
#include "meta/common/GameConfig.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/ItemTables.h"

#include <cmath>
#include <fmt/format.h>

using namespace ZavUroz;
using TaskDefine::TaskBoxState;

namespace {

constexpr int token = 101101, ribbon = 101103, goldenKey = 100131, seedBag = 105101;  // the bag is opened at once
constexpr std::int64_t day = 86400;

// All events of the fair run from the first morning on, and a second round of each follows after ten days.
struct Fair : CityGame {
    Fair() {
        std::string rows = "ID^ActiveType^EndDeleteItem^Time^Duration^RoundID\n^^^^^\n";
        for (const int type : {1001, 1002, 1003, 1007})
            for (const int round : {1, 2})
                rows += fmt::format("{}^{}^{}^{}^10^{}\n", type * 10 + round, type, type == 1003 ? "104002" : "",
                                    round == 1 ? "202512010000" : "202512110000", type);
        folder.Write("data/hotfix/ActiveCenter.csv", rows);
        Begin(morning);
    }
    void Begin(std::int64_t time) {
        Start(time);
        HeroRoleManager::Ins().Init();
        GiftChainManager::Ins().Init();
        SeasonPassManager::Ins().Init();
        Now(time);
    }
    static void Now(std::int64_t time) {
        TimeManager::Ins().SetSeconds(time);
        OperationActivityManager::Ins().UpdateAllOperationActivites();
    }
    static LuckyWheel& Wheel() { return LuckyWheel::Ins(); }
    static TreasureHunt& Hunt() { return TreasureHunt::Ins(); }
    static SeasonPassManager& Pass() { return SeasonPassManager::Ins(); }
    static GiftChainManager& Chain() { return GiftChainManager::Ins(); }
};

const auto nextRound = CityGame::morning + 10 * day;

}

// ---- The wheel ----

TEST_F(Fair, TenThousandTurnsOfTheWheelMatchItsTable) {
    constexpr int turns = 10000;
    const auto& round = *LuckyWheel::Round();
    const auto& places = Tessel::TableManager::Ins().Row<DropCfg>(round.TurntableReward)->RandomDropItem;
    ASSERT_EQ(places.size(), 12u);
    Ledger().Add(token, 5, {});
    std::vector<int> hits(places.size());
    int drawn = 0, luck = 0;
    for (const auto& turn : Wheel().Turn(turns)) {
        const auto& place = places.at(std::size_t(turn.Places.at(0)));
        if (place[0] != seedBag) EXPECT_EQ(turn.Rewards.at(0).Id, place[0]) << "it gives what it stops at";
        if (++luck == round.LuckLimit)
            EXPECT_EQ(place[0], round.FinalReward) << "certain by now";
        else
            drawn++, hits[std::size_t(turn.Places[0])]++;
        if (place[0] == round.FinalReward) luck = 0;
    }
    EXPECT_EQ(Wheel().Data.LuckyValue, luck);
    EXPECT_EQ(Wheel().Data.DrawCount, turns);
    for (std::size_t i = 0; i < places.size(); i++) {
        const double chance = places[i].at(2) / 10000.0, expected = drawn * chance;
        EXPECT_NEAR(hits[i], expected, 4.5 * std::sqrt(expected * (1 - chance))) << "place " << i;
    }
}

TEST_F(Fair, WhatWasPaidAndDrawnIsSavedBeforeItIsShown) {
    Ledger().Add(token, 15, {});
    ASSERT_EQ(Wheel().Turn(5).size(), 5u);
    ASSERT_EQ(Hunt().Dig(10).size(), 10u);
    ASSERT_FALSE(Pass().ReceiveAll().empty());
    ItemCounts bag;
    for (const auto& item : Ledger().GetAllItems()) bag[item.Id] += item.Num;
    const int luck = Wheel().Data.LuckyValue, lawns = Hunt().Data.GameLoop;

    Begin(morning);  // the phone died in that very frame
    for (const auto& item : Ledger().GetAllItems()) EXPECT_EQ(bag[item.Id], item.Num) << item.Id;
    EXPECT_EQ(Ledger().GetResItemNum(token), 0);
    EXPECT_EQ(Wheel().Data.DrawCount, 5);
    EXPECT_EQ(Wheel().Data.LuckyValue, luck);
    EXPECT_EQ(Hunt().Data.TotalTimes, 10);
    EXPECT_EQ(Hunt().Data.GameLoop, lawns);
    EXPECT_TRUE(Pass().ReceiveAll().empty());
}

TEST_F(Fair, TheWheelStopsAtAllThatOneTurnWins) {
    folder.Write("data/hotfix/Drop.csv",
                 "ID^RandomType^RandomDropItem\n^^\n90001^1^100001;300;10000|100131;1;0|100002;15;10000\n");
    Begin(morning);
    const auto turn = Wheel().Turn(1).at(0);
    EXPECT_EQ(turn.Places, (std::vector{0, 2}));
    EXPECT_EQ(turn.Rewards.size(), 2u);
}

TEST_F(Fair, OneTurnADayIsFree) {
    EXPECT_TRUE(Wheel().HasNews());
    EXPECT_TRUE(Wheel().Turn(5).empty()) << "five at once never are";
    EXPECT_EQ(Wheel().Turn(1).size(), 1u);
    EXPECT_FALSE(Wheel().HasNews());
    TimeManager::Ins().SetSeconds(morning + day);
    EXPECT_EQ(Wheel().GetPrice(1).count, 1);
    TimeManager::Ins().SetSeconds(morning + day + 1);
    EXPECT_EQ(Wheel().GetPrice(1).count, 0);
}

TEST_F(Fair, TurnsBringPresentsAndRibbonsBuyPrizes) {
    Ledger().Add(token, 10, {});
    EXPECT_TRUE(Wheel().GetPresents().Take(0).empty());
    Wheel().Turn(5), Wheel().Turn(5);
    EXPECT_TRUE(Wheel().HasNews());
    EXPECT_EQ(Wheel().GetPresents().Take(0).at(0).Id, ItemId::Diamond);
    EXPECT_TRUE(Wheel().GetPresents().Take(0).empty()) << "once";

    const auto& key = *LuckyWheel::GetPrizes().at(2);
    ASSERT_EQ(key.Reward.id, goldenKey);
    const int ribbons = Ledger().GetResItemNum(ribbon), keys = Ledger().GetResItemNum(goldenKey);
    Ledger().Add(ribbon, 100 - ribbons, {});
    for (int i = 0; i < 3; i++) Wheel().Swap(key);
    EXPECT_EQ(Ledger().GetResItemNum(goldenKey), keys + 2) << "two in each round";
    EXPECT_EQ(Ledger().GetResItemNum(ribbon), 40);

    const auto& frame = *LuckyWheel::GetPrizes().at(0);
    Ledger().Add(ribbon, 20, {});
    EXPECT_EQ(Wheel().Swap(frame).size(), 1u);
    Now(nextRound);
    EXPECT_EQ(Wheel().GetLeft(key), 2);
    EXPECT_EQ(Wheel().GetLeft(frame), 0) << "he wears it already";
    EXPECT_EQ(Wheel().GetPresents().StateOf(0), TaskBoxState::Deficiency);
}

TEST_F(Fair, PresentsWaitWhereATableHasLostThem) {
    Wheel().Data.DrawCount = 10;
    Tessel::LocalDataManager::Ins().CheckSave();
    folder.Write("data/hotfix/Drop.csv", "ID^Type\n\n1^2\n");
    Begin(morning);
    EXPECT_TRUE(Wheel().GetPresents().Take(0).empty());
    Tessel::LocalDataManager::Ins().CheckSave();
    std::filesystem::remove(folder.path + "/data/hotfix/Drop.csv");
    Begin(morning);
    EXPECT_FALSE(Wheel().GetPresents().Take(0).empty());
}

TEST_F(Fair, NobodyPaysWhileATableHasLostWhatTheWheelAndItsStallGive) {
    folder.Write("data/hotfix/Drop.csv", "ID^Type\n\n1^2\n");
    folder.Write("data/hotfix/ActiveSecretTreasureExchange.csv",
                 "ID^ExchangeID^Reward^Consume^Limit\n\n1^1001^^101103;5^1\n");
    Begin(morning);
    for (const int price : {token, ribbon}) Ledger().Add(price, 5, {});
    for (const int turns : {1, 5}) EXPECT_TRUE(Wheel().Turn(turns).empty());
    EXPECT_TRUE(Wheel().Swap(*LuckyWheel::GetPrizes().at(0)).empty());
    for (const int price : {token, ribbon}) EXPECT_EQ(Ledger().GetResItemNum(price), 5);
    EXPECT_EQ(Wheel().GetSecondsToFree(), 0) << "the free turn is still his";
}

TEST_F(Fair, PresentsThatNobodyHasTakenComeWhenTheFairIsOver) {
    const IntRows presents[]{LuckyWheel::Round()->TotalReward, TreasureHunt::Round()->TotalReward};
    Wheel().Data.DrawCount = presents[0].at(1).at(0);
    Hunt().Data.GameLoop = presents[1].at(0).at(0);
    EXPECT_FALSE(Wheel().GetPresents().Take(0).empty());
    eng::OrderedMap<int, int> owed;
    for (const int drop : {presents[0][1].at(1), presents[1][0].at(1)})
        for (const auto& gift : RewardTools::GetAllRewardShowListByDrop(drop)) owed[gift.Id] += gift.Number;
    for (auto& [item, count] : owed) count += Ledger().GetResItemNum(item);
    Now(nextRound);
    for (const auto& [item, count] : owed) EXPECT_EQ(Ledger().GetResItemNum(item), count) << item;
}

// ---- The hunt ----

TEST_F(Fair, AKeyBringsTheRestOfItsRowAndTheLastOneANewLawn) {
    Ledger().Add(token, 500, {});
    Hunt().Dig(1);
    const auto second = Hunt().Dig(1).at(0);
    if (second.Row == 0) EXPECT_TRUE(second.Before[0][std::size_t(second.Place)].IsKey) << "a lesson";

    int digs = 2;
    for (; Hunt().Data.GameLoop < 2; digs++) {
        const auto find = Hunt().Dig(1).at(0);
        const auto& row = find.Before[std::size_t(find.Row)];
        const auto& found = row[std::size_t(find.Place)];
        ASSERT_GT(found.Left(), 0);
        int count = 0, left = 0;
        for (const auto& reward : find.Rewards) count += reward.Number;
        for (const auto& treasure : row) left += treasure.Left() * treasure.Config->ItemsNum;
        EXPECT_EQ(count, found.IsKey ? left : found.Config->ItemsNum);
        const Lawn after = Hunt().GetLawn();
        if (!found.IsKey) continue;
        const bool isLast = find.Row + 1 == std::ssize(find.Before);
        EXPECT_EQ(TreasureHunt::GetOpenRow(after), isLast ? 0 : find.Row + 1);
        EXPECT_EQ(Hunt().Data.GameLoop, find.Loop + isLast);
        EXPECT_EQ(TreasureHunt::GetCurProgress(after) > TreasureHunt::GetCurProgress(find.Before), !isLast);
    }
    EXPECT_EQ(Hunt().Data.TotalTimes, digs);
    EXPECT_EQ(Hunt().GetPresents().Take(1).size(), 1u);
    EXPECT_TRUE(Hunt().GetPresents().Take(1).empty());

    Hunt().Dig(1);
    Now(nextRound);
    EXPECT_EQ(Hunt().Data.GameLoop, 0);
    EXPECT_EQ(Hunt().GetPresents().StateOf(1), TaskBoxState::Deficiency);
    for (const auto& row : Hunt().GetLawn())
        for (const auto& treasure : row) EXPECT_EQ(treasure.Found, 0) << "the lawn of the last round";
}

TEST_F(Fair, NobodyPaysForALawnWithoutTreasures) {
    folder.Write("data/hotfix/ActiveTemplate02_Wave.csv", "ID^GameLoopID^WaveID^WaveGroupID\n^^^\n1^1^1^11\n");
    Begin(morning);
    Ledger().Add(token, 10, {});
    EXPECT_TRUE(Hunt().Dig(10).empty()) << "the second lawn has no rows";
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 1u);
    EXPECT_EQ(Ledger().GetResItemNum(token), 10);
}

TEST_F(Fair, SellsNothingWhosePriceATableHasLost) {
    folder.Write("data/hotfix/ActiveTemplate02.csv", "ID^Consume^GameLoopID^TotalReward\n\n1007^^1;2^1;91001;0\n");
    folder.Write("data/hotfix/ActiveSecretTreasureExchange.csv",
                 "ID^ExchangeID^Reward^Consume^Limit\n\n1^1001^101120;1^^1\n");
    Begin(morning);
    EXPECT_TRUE(Hunt().Dig(10).empty());
    EXPECT_TRUE(Wheel().Swap(*LuckyWheel::GetPrizes().at(0)).empty());
}

// ---- The pass ----

TEST_F(Fair, ExperienceBecomesLevelsAndEachRowIsClaimedOnce) {
    using enum SeasonPassLevel;
    const auto levels = SeasonPassManager::GetLevels();
    ASSERT_EQ(levels.size(), 30u);
    Ledger().Add(ItemId::ActivityExp, 3 * 80 + 7, {});
    EXPECT_EQ(Pass().Data.SeasonCurLv, 4);
    EXPECT_EQ(Pass().GetExperience().Held, 7);

    EXPECT_EQ(Pass().GetState(*levels[4], SeasonPassFree), SeasonPassState::Lock);
    EXPECT_EQ(Pass().GetState(*levels[0], SeasonPassBase), SeasonPassState::Lock);
    EXPECT_TRUE(Pass().Receive(*levels[0], SeasonPassBase).empty());
    EXPECT_EQ(Pass().Receive(*levels[0], SeasonPassFree).at(0).Number, 400);
    EXPECT_TRUE(Pass().Receive(*levels[0], SeasonPassFree).empty());
    EXPECT_EQ(Pass().ReceiveAll().size(), 3u);
    EXPECT_FALSE(Pass().HasRewards());

    Pass().Data.AllBuy.Edit().push_back(int(SeasonPassPremium));
    EXPECT_EQ(Pass().GetState(*levels[3], SeasonPassPremium), SeasonPassState::CanReceive) << "bought late";
    EXPECT_EQ(Pass().GetState(*levels[3], SeasonPassBase), SeasonPassState::Lock);

    Ledger().Add(ItemId::ActivityExp, 100 * 120, {});
    EXPECT_EQ(Pass().Data.SeasonCurLv, 30) << "there is nothing above";

    Now(nextRound);
    EXPECT_EQ(Pass().Data.SeasonCurLv, 1);
    EXPECT_FALSE(Pass().IsBought(SeasonPassPremium));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::ActivityExp), 0);
}

TEST_F(Fair, ALevelThatNeedsNothingIsPassedByItself) {
    folder.Write("data/hotfix/SeasonPass.csv", "ID^SeasonId^Level^Need\n^^^\n"
                                               "a^1003^1^104002;0\nb^1003^2^104002;99\nc^1003^2^104002;5\nd^1003^3^\n");
    Begin(morning);
    EXPECT_EQ(SeasonPassManager::GetLevels().size(), 3u);
    EXPECT_EQ(Pass().Data.SeasonCurLv, 2);
    Ledger().Add(ItemId::ActivityExp, 5, {});
    EXPECT_EQ(Pass().Data.SeasonCurLv, 3);
}

// Its cells are empty for one start.
TEST_F(Fair, ALevelWithoutPriceOrRewardsWaitsForItsTable) {
    folder.Write("data/hotfix/SeasonPass.csv", "ID^SeasonId^Level^Need^Free\n^^^^\na^1003^1^^\nb^1003^2^^\n");
    Begin(morning);
    Ledger().Add(ItemId::ActivityExp, 80, {});
    EXPECT_EQ(Pass().Data.SeasonCurLv, 1);
    EXPECT_FALSE(Pass().HasRewards());
    EXPECT_TRUE(Pass().ReceiveAll().empty());
    Tessel::LocalDataManager::Ins().CheckSave();
    std::filesystem::remove(folder.path + "/data/hotfix/SeasonPass.csv");
    Begin(morning);
    Ledger().Add(ItemId::Gold, 1, {});
    EXPECT_EQ(Pass().Data.SeasonCurLv, 2);
    EXPECT_EQ(Pass().ReceiveAll().size(), 2u);
}

TEST_F(Fair, ASeasonThatHasEndedByAWrongClockGoesOn) {
    using enum SeasonPassLevel;
    Ledger().Add(ItemId::ActivityExp, 3 * 80, {});
    Pass().Data.AllBuy.Edit().push_back(int(SeasonPassBase));
    const auto& first = *SeasonPassManager::GetLevels()[0];
    EXPECT_FALSE(Pass().Receive(first, SeasonPassBase).empty());
    for (int times = 0; times < 2; times++) {
        Now(nextRound);
        EXPECT_FALSE(Pass().IsBought(SeasonPassBase));
        Now(morning);
        EXPECT_TRUE(Pass().IsBought(SeasonPassBase));
        EXPECT_EQ(Pass().Data.SeasonCurLv, 4);
        EXPECT_EQ(Pass().GetState(first, SeasonPassBase), SeasonPassState::Received);
    }
}

TEST_F(Fair, APassCanBeHadForFilmsWhereTheTableSaysSo) {
    using enum SeasonPassLevel;
    SignIn();
    const auto watch = [this](SeasonPassLevel row) {
        app->tasks.start([](SeasonPassLevel row) -> eng::Task<> { co_await Pass().Watch(row); }(row));
        app->stepUntil([] { return false; }, 10);
    };
    watch(SeasonPassBase);
    EXPECT_FALSE(Pass().IsBought(SeasonPassBase)) << "only for money";

    folder.Write("data/hotfix/Global.csv", "ID^Key^Num\n^^\n1^AD_SeasonPass^2;3\n");
    Begin(morning);
    SignIn();
    watch(SeasonPassPremium);
    watch(SeasonPassBase);
    EXPECT_FALSE(Pass().IsBought(SeasonPassBase));
    watch(SeasonPassBase);
    EXPECT_TRUE(Pass().IsBought(SeasonPassBase));
    EXPECT_EQ(SeasonPassManager::GetFilms(SeasonPassBase).Seen, 0) << "the next season begins anew";
    EXPECT_EQ(SeasonPassManager::GetFilms(SeasonPassPremium).Seen, 1);

    watch(SeasonPassPremium);
    eng::ins<eng::SimSdk>().ad = eng::SimSdk::Ad::Late;
    app->tasks.start([]() -> eng::Task<> { co_await Pass().Watch(SeasonPassPremium); }());
    TimeManager::Ins().SetSeconds(nextRound);  // the season ends during the last film
    app->stepUntil([] { return false; }, 30);
    Now(nextRound);
    EXPECT_TRUE(Pass().IsBought(SeasonPassPremium)) << "for the next season";
}

// Paid at the end of a season, it comes during a battle: there no round ends, and at home it is for the next season.
TEST_F(Fair, APassThatComesLateWaitsForTheCity) {
    SignIn();
    eng::ins<eng::SimSdk>().pay = eng::SimSdk::Pay::Late;
    const auto buy = []() -> eng::Task<> { co_await Pass().Buy(SeasonPassLevel::SeasonPassBase); };
    for (int times = 0; times < 2; times++) app->tasks.start(buy());
    Tessel::LocalDataManager::Ins().CheckSave();

    Start(nextRound);
    SignIn();
    HeroRoleManager::Ins().Init();
    Pass().Init();
    TimeManager::Ins().SetSeconds(nextRound);
    struct Battle : Tessel::BaseScene {
        Battle() : BaseScene(SceneConfig::CombatSceneName, "") {}
    };
    Tessel::SceneManager::Ins().LoadScene<Battle>();
    Main::Utility::Tool::PayTool::Ins().AskForLateOrders();
    app->stepUntil([] { return false; }, 3);
    EXPECT_FALSE(Pass().IsBought(SeasonPassLevel::SeasonPassBase));
    const auto ends = [](EActivityType event) { return OperationActivityManager::Ins().GetActivityEndTime(event); };
    for (const auto event : {EActivityType::SeasonPass, EActivityType::DragonTreasure})
        EXPECT_LT(ends(event), nextRound) << "still there";

    const int before = Ledger().GetResItemNum(ItemId::Diamond);
    EnterCity();
    app->stepUntil([] { return false; }, 1);
    EXPECT_TRUE(Pass().IsBought(SeasonPassLevel::SeasonPassBase));
    EXPECT_GT(ends(EActivityType::SeasonPass), nextRound);
    EXPECT_GT(Ledger().GetResItemNum(ItemId::Diamond), before) << "the second one brings its presents at once";
}

// ---- The chain ----

TEST_F(Fair, EachGiftOpensTheNextOne) {
    const auto gifts = GiftChainManager::GetGifts();
    ASSERT_GE(gifts.size(), 3u);
    EXPECT_FALSE(Chain().CanTake(*gifts[1]));
    eng::Scope window;
    window.start(
        [](const ShopGiftPackCfg& gift) -> eng::Task<> { co_await GiftChainManager::Ins().Take(gift); }(*gifts[0]));
    EXPECT_EQ(Chain().Data.Stall, 2);
    EXPECT_FALSE(Chain().CanTake(*gifts[0])) << "once";
    EXPECT_TRUE(Chain().CanTake(*gifts[1]));
    EXPECT_TRUE(Chain().HasNews()) << "a film is no money";

    Now(nextRound);
    EXPECT_EQ(Chain().Data.Stall, 1);
    EXPECT_TRUE(Chain().CanTake(*gifts[0]));
}

TEST_F(Fair, GiftsBesideTheChainAreThereAgainInTheNextRound) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Stall^GiftType^Price^LimitNum\n^^^^^\n7^1002^5^0^2^1\n");
    Begin(morning);
    const auto& gift = *GiftChainManager::GetGifts().at(0);
    PlayerManager::Ins().PlayerData.GiftTimes.Edit()[gift.ID] = 1;
    EXPECT_FALSE(Chain().CanTake(gift));
    Now(nextRound);
    EXPECT_TRUE(Chain().CanTake(gift));
}

TEST_F(Fair, AGiftWithoutAPriceLeavesTheCityItsButtons) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Stall^GiftType\n^^^\n7^1002^1^1\n");
    Begin(morning);
    for (const auto& show : OperationActivityManager::Ins().Shows())
        EXPECT_NO_THROW(OperationActivityManager::Ins().GetBtnState(show));
}

TEST_F(Fair, AGiftThatCanBeHadTwiceIsAStepEachTime) {
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Stall^GiftType^Price^LimitNum^Reward\n^^^^^^\n"
                                                 "1^1002^1^1^2^2^90201\n2^1002^2^1^2^1^90201\n3^1002^3^1^2^1^90201\n");
    Begin(morning);
    const auto& first = *GiftChainManager::GetGifts().at(0);
    for (const int stall : {2, 3, 3}) {
        app->tasks.start([](const ShopGiftPackCfg& gift) -> eng::Task<> { co_await Chain().Take(gift); }(first));
        EXPECT_EQ(Chain().Data.Stall, stall);
    }
}

// A payment may take so long that he pays again: he gets two, and still the free one behind it.
TEST_F(Fair, AGiftThatWasPaidTwiceSkipsNoOther) {
    SignIn();
    const auto gifts = GiftChainManager::GetGifts();
    const auto sold = std::ranges::find(gifts, GiftChainManager::Money,
                                        [](const auto* gift) { return GiftChainManager::PriceOf(*gift); });
    ASSERT_NE(sold, gifts.end());
    Chain().Data.Stall = (*sold)->Stall;
    eng::ins<eng::SimSdk>().pay = eng::SimSdk::Pay::Late;
    const auto buy = [](const ShopGiftPackCfg& gift) -> eng::Task<> { co_await Chain().Take(gift); };
    for (int times = 0; times < 2; times++) app->tasks.start(buy(**sold));
    Main::Utility::Tool::PayTool::Ins().AskForLateOrders();
    app->stepUntil([] { return false; }, 3);
    EXPECT_EQ(PlayerManager::Ins().GetGiftTimes((*sold)->ID), 2);
    EXPECT_EQ(Chain().Data.Stall, (*sold)->Stall + 1);

    const auto& before = **std::ranges::find(gifts, (*sold)->Stall - 1, &ShopGiftPackCfg::Stall);
    Chain().Data.Stall = before.Stall;  // on a phone that lags behind
    app->tasks.start(buy(before));
    EXPECT_EQ(Chain().Data.Stall, (*sold)->Stall + 1) << "he has that one already";
}

// For one start, the tasks of the running season are missing in their table.
TEST_F(Fair, TheTasksOfASeasonOutliveASlip) {
    folder.Write("data/hotfix/ActiveCenter.csv",
                 "ID^ActiveType^Time^Duration^RoundID\n^^^^\n1^1004^202512010000^90^1004\n");
    const auto start = [this] {
        Begin(morning);
        auto& season = ActivityTaskManager::Ins();
        season.Init();
        Tessel::LocalDataManager::Ins().CheckSave();
        return season.GetTaskData().size();
    };
    const auto tasks = start();
    EXPECT_GT(tasks, 0u);
    folder.Write("data/hotfix/ActiveTask.csv", "ID\n\n");
    EXPECT_EQ(start(), 0u);
    std::filesystem::remove(folder.path + "/data/hotfix/ActiveTask.csv");
    EXPECT_EQ(start(), tasks);
}
