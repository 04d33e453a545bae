#include "framework/UIManager.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/activities/RankedBoss.h"
#include "meta/CityGame.h"
#include "meta/player/RedDot.h"
#include "ui/activities/ActivityWindow.h"

using namespace ZavUroz;

struct FairWindows : CityGame {
    void Begin(const std::string& rounds) {
        folder.Write("data/hotfix/ActiveCenter.csv",
                     "ID^ActiveUI^ActiveType^GroupPara^Time^Duration^RoundID\n^^^^^^\n" + rounds);
        Start(morning);
        eng::make<Tessel::UIManager>();
        EnterCity();
        TimeManager::Ins().SetSeconds(morning);
        OperationActivityManager::Ins().UpdateAllOperationActivites();
        ActiveDevilManager::Ins().Data.GroupID = "a";
        EnterActivityGroup(1);
    }
    Tessel::BaseView& Opened(const char* name) {
        const auto find = [name] { return Tessel::UIManager::Ins().GetWindowWithName(name); };
        EXPECT_TRUE(app->stepUntil([&] { return find() && find()->IsLoadDone(); })) << name;
        return find()->View();
    }
};

// The table may put any event between tabs, and these lie over the lower edge of its window.
TEST_F(FairWindows, TabsCoverNoButtonOfAnEvent) {
    Begin("1^WheelDraw^1001^1;1;;;ActiveTag_Group^202512010000^9^1001\n"
          "2^ActiveFindTreasure^1007^1;2;;;ActiveTag_Group^202512010000^9^1007\n"
          "3^ActiveDevil^1005^1;3;;;ActiveTag_Group^202512010000^9^1005\n");
    const auto& bar = Opened("ActiveTag").get<eng::ui::Component>("BottomBar");
    const std::pair<const char*, const char*> events[] = {{"WheelDraw", "act/paper/btn_start_1times"},
                                                          {"ActiveFindTreasure", "act/btn_start_1times"},
                                                          {"ActiveDevil", "btn_challeng"}};
    for (int tab = 0; const auto& [window, path] : events) {
        auto& button = *bar.find<eng::ui::List>("tabs/tabs")->item(tab++);
        button.fireClick();
        Opened(window);
        CloseActivity(OperationActivityManager::Ins().Shows()[0].ActivityTypes[std::size_t(tab - 1)]);
        app->stepUntil([] { return false; }, 1);
        button.fireClick();  // it opens again
        const auto& start = Opened(window).get(path);
        app->stepUntil([] { return false; }, 1);  // it rises to its place
        EXPECT_LE(start.toRoot({0, start.height}).y, bar.toRoot({}).y) << window;
    }
}

TEST_F(FairWindows, WhoIsAtTheFairWhenItEndsCanStillGoRound) {
    Begin("1^ActiveFindTreasure^1007^1;1;;;ActiveSum^202512010000^9^1007\n");
    auto& stalls = Opened("ActiveSum").get<eng::ui::List>("list");
    TimeManager::Ins().SetSeconds(morning + 9 * 86400);
    RedDots::Ins().Changed();
    stalls.item(0)->fireClick();
    auto& present = *Opened("ActiveFindTreasure").get<eng::ui::List>("act/presents/boxes").item(0);
    present.get("n0").fireClick();  // he has not earned it yet
    Opened("PopUp");
}
