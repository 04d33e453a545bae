#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "engine/play/test.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/common/GameConfig.h"
#include "meta/common/TimeManager.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/PlayerManager.h"
#include "TestFolder.h"
#include "ui/city/Arrival.h"

#include <gtest/gtest.h>

using namespace ZavUroz;
using Tessel::Listed, Tessel::UIManager;

namespace {

struct Visitor;
Visitor* visitor;

struct LetterPresenter : Tessel::BasePersenter<> {
    void OnOpened() {}
};
WINDOW(Letter, "GuideBgWin", Tessel::UILayer::PopWin, Tessel::CacheTime::Once)
struct TaskListPresenter : Tessel::BasePersenter<> {
    void OnOpened() {}
};
WINDOW(TaskList, "GuideBgWin", Tessel::UILayer::PopWin, Tessel::CacheTime::Once)

// Two kinds of windows wait in a city without others. They are listed in another order than they show.
struct Visitor : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path + "/data", .prefs = folder.path + "/prefs.json", .scene = ""}};
    int letters{}, gifts{}, offers{}, cards{};
    std::string seen;

    Visitor() {
        visitor = this;
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        eng::make<Tessel::LocalDataManager>();
        eng::make<UIManager>();
        eng::make<Tessel::SceneManager>();
        struct Screen : MainGame::GuideScreen {
            eng::Task<bool> ShowStep(const GuideConfigCfg& step, MainGame::GuideAim) override {
                if (step.ID == GameConfig::Guide::TalentGuideId) visitor->seen += "tutorial ";
                co_return true;
            }
        };
        MainGame::GuideManager::Ins().Screen = std::make_unique<Screen>();
        eng::ins<CommonConfig>().isGuide = true;
        auto& player = MainGame::PlayerManager::Ins();
        player.PlayerData.Lv = 2;  // the technologies wait to be explained
        FuncPushManager::Ins().SaveData(PlayerSystemUnlock::Power);
    }
    ~Visitor() override { visitor = nullptr; }

    void Arrive() {
        struct City : Tessel::BaseScene {
            City() : BaseScene("City", "") {}
            void OnLoadComplete() override { Tasks.start(ShowPopViewAsync()); }
        };
        Tessel::SceneManager::Ins().LoadScene<City>();
        Run(1);
    }
    void Run(float seconds) {
        app.stepUntil([] { return false; }, seconds);
    }
    void Read() {
        UIManager::Ins().HideWindow<LetterPresenter>();
        Run(0.5f);
    }
};

const Listed gift{PopView{.Kind = EnterGamePopView::PiggyBank,
                          .Due = [] { return visitor ? visitor->gifts : 0; },
                          .Show = []() -> eng::Task<> {
                              visitor->gifts--;
                              visitor->seen += "gift ";
                              if (visitor->gifts == 1) throw std::runtime_error("it is empty");
                              co_await UIManager::Ins().ShowWindowAsync<LetterPresenter>();
                          }}};
const Listed letter{PopView{.Kind = EnterGamePopView::CheckIn,
                            .Due = [] { return visitor ? visitor->letters : 0; },
                            .Show =
                                [] {
                                    visitor->letters--;
                                    visitor->seen += "letter ";
                                    return UIManager::Ins().ShowWindowAsync<LetterPresenter>();
                                }}};
const Listed offer{PopView{.Kind = EnterGamePopView::FirstRecharge,
                           .Due = [] { return visitor ? visitor->offers : 0; },
                           .Show =
                               [] {
                                   visitor->offers--;
                                   visitor->seen += "offer ";
                                   return UIManager::Ins().ShowWindowAsync<LetterPresenter>();
                               },
                           .IsOffer = true}};
const Listed card{PopView{.Kind = EnterGamePopView::MonthCard,
                          .Due = [] { return visitor ? visitor->cards : 0; },
                          .Show =
                              [] {
                                  visitor->cards--;
                                  visitor->seen += "card ";
                                  return UIManager::Ins().ShowWindowAsync<LetterPresenter>();
                              },
                          .IsOffer = true}};

}

TEST_F(Visitor, SeesWhatWaitsOneAfterAnotherAndTheTutorialLast) {
    letters = 2;
    gifts = 2;  // the first of them fails, and stops nobody
    Arrive();
    EXPECT_EQ(seen, "letter ");
    Read();
    EXPECT_EQ(seen, "letter letter ");
    Read();
    EXPECT_EQ(seen, "letter letter gift gift ");
    EXPECT_EQ(eng::logged(eng::Level::Exception).size(), 1u);
    Read();
    EXPECT_EQ(seen, "letter letter gift gift tutorial ");
    Run(1);
    EXPECT_EQ(seen, "letter letter gift gift tutorial ");
}

TEST_F(Visitor, WhoStaysOvernightSeesTheNewsOfTheDayWhenHeComesHome) {
    Arrive();
    letters = 1;
    eng::ins<eng::Events>().send(EventConfig::DailyChange);
    Run(1);
    EXPECT_EQ(seen, "tutorial ");
    Arrive();
    EXPECT_EQ(seen, "tutorial letter ");
}

TEST_F(Visitor, IsNotDisturbedBeforeHeIsBackInTheBareCity) {
    Arrive();
    EXPECT_EQ(seen, "tutorial ");
    UIManager::Ins().ShowWindow<LetterPresenter>();
    gifts = 1;
    FuncPushManager::Ins().NeedToCheck = true;
    Run(1);
    EXPECT_EQ(seen, "tutorial ");
    Read();
    EXPECT_EQ(seen, "tutorial gift ");
}

TEST_F(Visitor, IsGreetedAgainOnceTheServerHasToldTheTime) {
    Arrive();
    letters = 1;
    Run(1);
    EXPECT_EQ(seen, "tutorial ");
    TimeManager::Ins().SetSeconds(1800000000);
    Run(1);
    EXPECT_EQ(seen, "tutorial letter ");
}

TEST_F(Visitor, SeesAtOnceWhatANewLevelBrings) {
    Arrive();
    UIManager::Ins().ShowWindow<TaskListPresenter>();  // where he has reached it
    letters = 1;
    auto& push = FuncPushManager::Ins();
    push.NeedToCheck = true;
    Run(1);
    EXPECT_EQ(seen, "tutorial ");
    push.IsLevelNew = true;
    Run(1);
    EXPECT_EQ(seen, "tutorial letter ");
}

TEST_F(Visitor, IsOfferedAllThatIsDueEachTimeHeComesHome) {
    offers = cards = gifts = 1;
    Arrive();
    EXPECT_TRUE(IsPopViewDue());
    for (int i = 0; i < 3; i++) Read();
    EXPECT_EQ(seen, "offer gift card tutorial ");
    offers = 1;
    Arrive();
    Read();
    EXPECT_EQ(seen, "offer gift card tutorial offer ");
}
