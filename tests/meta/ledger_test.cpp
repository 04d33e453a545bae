#include "CityGame.h"
#include "data/TableManager.h"
#include "engine/device/sim_sdk.h"
#include "engine/events.h"
#include "engine/play/play.h"
#include "meta/common/Displays.h"
#include "meta/common/SimTools.h"
#include "meta/hero/TechnologyData.h"
#include "meta/items/LedgerCommands.h"
#include "meta/tables/LevelTables.h"

#include <fmt/format.h>
#include <limits>
#include <nlohmann/json.hpp>

using namespace ZavUroz;
using MainGame::PlayerManager;

namespace {

struct LedgerTest : CityGame {
    // What is heard while `act` runs, until a moment later.
    std::string Heard(const std::function<void()>& act) {
        std::string heard;
        std::vector<eng::Sub> subs;
        auto& events = eng::ins<eng::Events>();
        using namespace EventConfig;
        const auto note = [&](int id) { return [&heard, id] { heard += std::to_string(id) + " "; }; };
        subs.push_back(events.on(OnResourceChange, note(OnResourceChange.id)));
        for (const auto& event : {OnGoldChange, OnTicketChange}) subs.push_back(events.on(event, note(event.id)));
        for (const auto& event : {OnTaskGetItem, OnResCost})
            subs.push_back(events.on(event, [&, id = event.id](const auto& change) {
                heard += fmt::format("{}:{} ", id, change.resList[0].Num);
            }));
        act();
        heard += "| ";
        app->step();
        app->step();
        return heard;
    }
};

}

TEST_F(LedgerTest, ReportsDiamondsUnlessTheirReasonIsOnlyLogged) {
    SignIn();
    auto& calls = eng::ins<eng::SimSdk>().calls;
    calls.clear();
    for (const char* reason : {Reason::ShopFreeDiamond, Reason::ShopAdDiamond, Reason::TaskMain, Reason::MailReceive})
        Ledger().Add(ItemId::Diamond, 5, {reason});
    std::string reported;
    for (const auto& call : calls)
        if (call.method == "track")
            reported +=
                eng::Json::parse(std::get<std::string>(call.arguments.at(1)))["diamond_reason"].get<std::string>() +
                " ";
    EXPECT_EQ(reported, "ShopFreeDiamond MailReceive ");
}

TEST_F(LedgerTest, PaysAllOrNothing) {
    auto& ledger = Ledger();
    ItemCounts price;
    price[ItemId::Gold] = 600;
    price[ItemId::Diamond] = 101;
    EXPECT_EQ(Heard([&] {
                  EXPECT_FALSE(ledger.Spend(ItemId::Diamond, 101, "test"));
                  EXPECT_FALSE(ledger.Spend(price, "test"));
                  EXPECT_FALSE(ledger.Spend(ItemId::Gold, -5, "test"));
              }),
              "| ");
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Gold), 1000);

    price[ItemId::Diamond] = 100;
    EXPECT_EQ(Heard([&] { EXPECT_TRUE(ledger.Spend(price, "test")); }), "913:600 701 913:100 701 | ");
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Gold), 400);
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Diamond), 0);
    EXPECT_EQ(PlayerManager::Ins().GetCostItemsNum(ItemId::Gold), 600);
}

TEST_F(LedgerTest, TellsWhatWasGained) {
    auto& ledger = Ledger();
    const auto gain = [&](int item, bool fly) {
        return Heard([&] { ledger.Add(item, 5, {.reason = "test", .fly = fly}); });
    };
    EXPECT_EQ(gain(ItemId::Gold, false), "905:5 701 | ");
    EXPECT_EQ(gain(ItemId::Gold, true), "905:5 | 702 ");
    EXPECT_EQ(gain(ItemId::Ticket, true), "704 905:5 | 704 ");
    EXPECT_EQ(gain(100106, false), "701 905:5 701 | ");
    EXPECT_EQ(gain(ItemId::SevenDayActivity, true), "701 905:5 701 | ");
    EXPECT_EQ(gain(123456, false), "| ");  // there is no such item
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Gold), 1010);

    ledger.Add(ItemId::Gold, std::numeric_limits<int>::max(), {});
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Gold), std::numeric_limits<int>::max());
}

// His first start falls into the hour in which a table has a slip.
TEST_F(LedgerTest, ANewPlayerKeepsWhatHeBeginsWithAlsoWhereATableLacksIt) {
    folder.Write("data/hotfix/Items.csv", "ID^NameKey\n-\n100001^Gold\n");
    Start(morning);
    Ledger().Add(ItemId::Gold, 1, {});
    Tessel::LocalDataManager::Ins().CheckSave();
    std::filesystem::remove(folder.path + "/data/hotfix/Items.csv");
    Start(morning);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), 100);
}

TEST_F(LedgerTest, GivesToOthersWhatIsTheirs) {
    std::string taken;
    auto& ledger = Ledger();
    const auto take = [&](int id, int count) { taken += std::to_string(id) + "*" + std::to_string(count) + " "; };
    ledger.OnKind(RewardType::Hero, take);
    ledger.OnKind(RewardType::Bee, take);
    ledger.OnItem(ItemId::VipWeekCard, take);
    TimeManager::Ins().SetSeconds(morning);  // a card waits for it
    for (int id : {506001, 100009, 103302}) ledger.Add(id, 2, {});
    EXPECT_EQ(taken, "506001*2 100009*2 103302*2 ");
    EXPECT_EQ(ledger.GetResItemNum(100009), 0);
    ledger.Add(100010, 1, {});  // nobody has flowerpots yet
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 1u);
}

TEST_F(LedgerTest, ABoxGivesWhatIsInItOnceForEachOne) {
    constexpr int box = 105101;
    auto& ledger = Ledger();
    EXPECT_FALSE(ledger.Spend(box, 1, "test"));
    ledger.Add(box, 0, {});
    EXPECT_EQ(ledger.GetResItemNum(102101), 0);
    eng::ins<eng::Random>().script({0, 0, 0});
    ledger.Add(box, 3, {});
    EXPECT_EQ(ledger.GetResItemNum(102101), 3);
    EXPECT_EQ(ledger.GetResItemNum(box), 0);
}

TEST_F(LedgerTest, ExperienceBecomesLevelsInTheCity) {
    auto& ledger = Ledger();
    ledger.Add(ItemId::Exp, 30 + 70 + 10, {});
    EXPECT_EQ(PlayerManager::Ins().GetLv(), 1);  // on the way to a battle
    EnterCity();
    EXPECT_TRUE(ledger.CheckPlayerLvUpgrade());
    EXPECT_EQ(PlayerManager::Ins().GetLv(), 3);
    EXPECT_EQ(PlayerManager::Ins().GetEXP(), 10);
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Gold), 1000 + 400 + 500);  // for each level, also for one that was passed

    std::vector<int> shown;
    Displays::Ins().LevelUp = [&](int level, const ItemCounts&) { shown.push_back(level); };
    ledger.Add(ItemId::Exp, 110 + 180 + 249, {});
    for (int i = 0; i < 2; i++) app->step();
    EXPECT_EQ(shown, (std::vector{3, 5}));
    EXPECT_EQ(PlayerManager::Ins().GetEXP(), 249);
}

TEST_F(LedgerTest, ARewardIsOnDiskBeforeItIsSeen) {
    bool wasSaved = false;
    std::function<void()> close;
    Displays::Ins().Rewards = [&](std::vector<RewardShow> rewards, std::function<void()> closed, std::string) {
        wasSaved = Tessel::LocalDataManager::Ins().IsSaved();
        EXPECT_EQ(rewards.size(), 2u);
        EXPECT_EQ(rewards[0].Icon, "ui://Common/item_100001");
        close = closed;
    };
    ShowRewardStruct show;
    show.RewardDic[ItemId::Gold] = 500;
    show.RewardDic[ItemId::Diamond] = 5;
    show.IsAddRwd = true;
    eng::Scope scope;
    scope.start(SimTools::ShowRewardAsync(show, "test"));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), 1500);
    Ledger().LevelDB.LevelBox.Edit().push_back(1);  // what belongs to it
    EXPECT_FALSE(close);
    app->step();
    ASSERT_TRUE(close);
    EXPECT_TRUE(wasSaved);
    EXPECT_TRUE(scope.busy());
    close();
    EXPECT_FALSE(scope.busy());

    Start(morning);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), 105);
    EXPECT_EQ(Ledger().LevelDB.LevelBox->size(), 1u);
}

TEST_F(LedgerTest, TheFirstTicketOfAFullStockStartsTheTimer) {
    auto& timing = Ledger().LevelDB.Timing;
    TimeManager::Ins().SetSeconds(morning);
    EXPECT_TRUE(Ledger().Spend(ItemId::Ticket, 5, "test"));
    EXPECT_EQ(timing, morning);
    app->sleep(60);
    EXPECT_TRUE(Ledger().Spend(ItemId::Ticket, 5, "test"));
    EXPECT_EQ(timing, morning);
}

TEST_F(LedgerTest, ChestsOfEarlierChaptersCountAsTakenInAnOldSave) {
    for (auto [stored, taken] :
         {std::pair(R"({"CurrentChapterLevel":4})", 9), std::pair(R"({"CurrentChapterLevel":1})", 0),
          std::pair(R"({"CurrentChapterLevel":4,"LevelBox":[2]})", 1)}) {
        app.reset();
        std::filesystem::remove_all(folder.path + "/data");
        app.emplace(eng::Setup{.data = folder.path + "/data", .scene = ""});
        const eng::Json save{{"data", {{"Level_DB", stored}}}};
        EXPECT_TRUE(eng::make<Tessel::LocalDataManager>().SyncToDB(save));
        EXPECT_EQ(std::ssize(*Ledger().LevelDB.LevelBox), taken) << stored;
    }
}

TEST_F(LedgerTest, PartsOfTheGameOpenByLevelAndProgress) {
    folder.Write("data/hotfix/SystemUnlock.csv", R"(ID^SystemUnlock^Type1^Pram1^Type2^Pram2^ShowLockType^ShowLockPram
^^^^^^^
11^Bag^0^0^0^0^0^0
18^Shop^1^1^3^5^3^3
)");
    auto& player = PlayerManager::Ins();
    SystemUnlockStruct why;
    EXPECT_TRUE(player.CheckSystemUnlock(PlayerSystemUnlock::Bag));
    EXPECT_FALSE(player.CheckSystemUnlock(PlayerSystemUnlock::Shop, &why));
    EXPECT_EQ(why.Type, SystemUnlockCondition::PassLv);
    Ledger().LevelDB.CurrentLevel = 2;
    EXPECT_FALSE(player.CheckSystemUnlock(PlayerSystemUnlock::Shop, &why));
    EXPECT_EQ(why.Type, SystemUnlockCondition::PlayerLv);
    EXPECT_EQ(why.UnlockLv, 5);
    EXPECT_FALSE(player.CheckSystemCanShow(PlayerSystemUnlock::Shop));
    player.PlayerData.Lv = 3;
    EXPECT_TRUE(player.CheckSystemCanShow(PlayerSystemUnlock::Shop));
    player.PlayerData.Lv = 5;
    EXPECT_TRUE(player.CheckSystemUnlock(PlayerSystemUnlock::Shop));
    EXPECT_FALSE(player.CheckSystemUnlock(PlayerSystemUnlock::Mail));  // not in the table
}

TEST_F(LedgerTest, WhoHasWonTheLastChapterGoesOnWhenThereAreMore) {
    const int last = int(std::ssize(Tessel::TableManager::Ins().Rows<MapTitleCfg>()));
    for (const auto& [won, next] : {std::pair{6, 7}, {last, last}}) {
        Ledger().LevelDB.CurrentLevel = won;
        Ledger().LevelDB.MaxLayer = 10;
        Tessel::LocalDataManager::Ins().CheckSave();
        Start(morning);
        EXPECT_EQ(Ledger().LevelDB.CurrentLevel, next);
        EXPECT_EQ(Ledger().LevelDB.MaxLayer, next == won ? 10 : 0);
    }
}

TEST_F(LedgerTest, TechnologiesOfAKindComeOneAfterTheOther) {
    auto& techs = Tessel::LocalDataManager::Ins().GetData<TechnologyData>();
    EXPECT_EQ(techs.GetNormalReddotId(), 1);
    EXPECT_FALSE(techs.UnlockTech(1));  // level 2 is needed
    PlayerManager::Ins().PlayerData.Lv = 4;
    Ledger().Add(ItemId::Gold, 1000, {});
    EXPECT_TRUE(techs.UnlockTech(1));
    EXPECT_FALSE(techs.UnlockTech(1));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), 1500);
    EXPECT_EQ(techs.GetNormalReddotId(), 2);
    EXPECT_TRUE(techs.UnlockTech(2));
    EXPECT_EQ(techs.GetNormalReddotId(), 3);
    EXPECT_EQ(techs.GetSpecialReddotId(), 1001);
    EXPECT_EQ(techs.HeroSizeValues->find(1)->AttrValues, (IntRows{{17, 3}}));
}

TEST(Purse, IsFoundAgainAfterARestart) {
    TestFolder folder;
    folder.Write("script.txt", R"(
        check item 100001 = 1000
        check item 100002 = 100
        check item 100003 = 30
        do item 100001 500
        do spend 100003 5
        do item 100004 45
        check level = 2
        do drop 1002
        run 0.1
        check item 100001 = 2200
        check days = 1
        clock +1d
        run 0.1
        check days = 2
        run 2
        kill

        check item 100001 = 2200
        check item 100003 = 25
        check item 100004 = 15
        check level = 2
        run 0.1
        check days = 2
    )");
    const auto open = [] {
        CityGame::Open();
        CityGame::LoadCity();
        RegisterLedgerCommands();
        TimeManager::Ins().SetSeconds(eng::ins<eng::Time>().utc());
    };
    EXPECT_EQ(eng::play({.width = 270, .height = 480, .scene = "", .utc = CityGame::morning},
                        {.script = folder.path + "/script.txt", .shots = folder.path}, folder.path + "/device", open),
              0);
}
