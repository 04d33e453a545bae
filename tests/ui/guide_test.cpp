#include "data/LocalDataManager.h"
#include "engine/device/input.h"
#include "engine/play/test.h"
#include "framework/UIManager.h"
#include "meta/guide/Define.h"
#include "TestFolder.h"
#include "ui/common/GuideWindow.h"

using namespace ZavUroz;
using Tessel::UIManager;

namespace {

struct LawnPresenter : Tessel::BasePersenter<> {
    void OnCreated() override {
        NamePart("the last button", [this] { return view->content->find("lit/btn_fight"); });
    }
    void OnOpened() { view->content->add(*eng::ins<eng::ui::Ui>().create("ui://Gallery/lit")); }
};
WINDOW(Lawn, "Gallery", Tessel::UILayer::BaseWin, Tessel::CacheTime::Max)

// A step that points at the button "Fight" of a window.
struct GuideWindow : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path + "/data", .scene = ""}};
    GuideWindows windows;
    eng::Scope tasks;
    GuideConfigCfg step;
    MainGame::GuideAim aim;
    std::string end;  // how it ended

    void Begin(const char* target = "lit/btn_fight", bool isLawnOpen = true) {
        step.ID = 60001;
        step.SpeakLanguage = "Guide_Training";
        step.GuideWin = "Lawn";
        step.GetGuideObjFun = target;
        eng::make<Tessel::LocalDataManager>();
        eng::make<UIManager>();
        if (isLawnOpen) UIManager::Ins().ShowWindow<LawnPresenter>();
        Run(0.1f);
        tasks.start(Ask());
        Run(1);
    }
    eng::Task<> Ask() {
        windows.Block();
        co_await eng::delay(200);
        end += co_await windows.ShowStep(step, aim) ? "done" : "broken off";
    }
    void Run(float seconds) {
        app.stepUntil([] { return false; }, seconds);
    }
    // On the map, which says when it hears a touch
    void BeginOnMap() {
        if (!eng::tryIns<UIManager>()) {
            eng::make<Tessel::LocalDataManager>();
            eng::make<UIManager>();
            UIManager::Ins().ShowWindow<LawnPresenter>();
            Run(0.1f);
            Part("Lawn", "lit/spot").click.add([this] { end += "game "; });
        }
        step.SpeakLanguage = "Guide_103";
        step.GuideWidth = step.GuideHeight = 100;
        tasks.start(Ask());
        Run(0.4f);
    }
    static eng::Vec2 Middle() {
        const auto& fight = Part("Lawn", "lit/btn_fight");
        return fight.toRoot({fight.width / 2, fight.height / 2});
    }
    void Touch(eng::Vec2 at) {
        auto& input = eng::ins<eng::Input>();
        input.press(eng::ins<eng::ui::Ui>().root().toScreen(at));
        Run(0.05f);
        input.release();
        Run(0.2f);
    }
    static eng::ui::Node& Part(const char* window, std::string_view path) {
        return UIManager::Ins().GetWindowWithName(window)->View().content->get(path);
    }
};

}

TEST_F(GuideWindow, ATapOnWhatIsLitGoesOn) {
    Begin();
    auto& fight = Part("Lawn", "lit/btn_fight");
    fight.click.add([this] { end += " and tapped"; });
    const auto* elsewhere = eng::ins<eng::ui::Ui>().root().hit({540, 100});
    EXPECT_EQ(elsewhere ? elsewhere->name : "the game", "bg") << "nothing but the step can be touched";
    eng::tap("Guide/action_btn");
    Run(0.1f);
    EXPECT_EQ(end, "done and tapped");
    EXPECT_FALSE(windows.IsShown());
    windows.Block();
    auto& root = eng::ins<eng::ui::Ui>().root();
    const auto* touched = root.touched(root.toScreen(Middle()));
    EXPECT_EQ(touched ? touched->name : "", "GuideBg") << "a touch slips in before the next step";
}

TEST_F(GuideWindow, TheNextStepMayBeginWhileThisOneEnds) {
    Begin("the last button");
    tasks.start([](GuideWindow& test) -> eng::Task<> {
        co_await eng::until([&] { return !test.end.empty(); });
        for (int i = 0; i < 2; i++) test.end += co_await test.windows.ShowStep(test.step, {}) ? "+" : "-";
    }(*this));
    for (const char* expected : {"done", "done+", "done++"}) {
        eng::tap("Guide/action_btn");
        Run(1);
        EXPECT_EQ(end, expected);
    }
}

TEST_F(GuideWindow, EndsWithTheWindowItPointsAt) {
    Begin();
    EXPECT_EQ(end, "");
    UIManager::Ins().HideWindow<LawnPresenter>();
    Run(0.1f);
    EXPECT_EQ(end, "broken off");
    EXPECT_FALSE(windows.IsShown());
}

// Nobody is ever stuck: the next touch anywhere ends it.
TEST_F(GuideWindow, AStepWhoseTargetIsMissingEndsWithTheNextTouch) {
    Begin("1/btn_flee");
    Touch({540, 100});
    EXPECT_EQ(end, "") << "it may still come";
    Run(2);
    Touch({540, 100});
    EXPECT_EQ(end, "done");
}

TEST_F(GuideWindow, WaitsForTheWindowItPointsAtButNotForEver) {
    Begin("lit/btn_fight", false);
    Run(5);
    EXPECT_EQ(end, "");
    Touch({540, 100});
    EXPECT_EQ(end, "done");
}

// It is found, and goes before it has stood still for long enough to be pointed at.
TEST_F(GuideWindow, AWindowThatClosesMeanwhileBlocksNobody) {
    Begin("lit/btn_fight", false);
    UIManager::Ins().ShowWindow<LawnPresenter>();
    Run(0.1f);
    UIManager::Ins().HideWindow<LawnPresenter>();
    Run(6);
    Touch({540, 100});
    EXPECT_EQ(end, "done");
}

TEST_F(GuideWindow, PointsAtAButtonThatBreathes) {
    Begin("1/btn_flee");  // it is not there, so the other one can begin to breathe before it is looked for
    auto& fight = Part("Lawn", "lit/btn_fight");
    fight.centrePivot();
    fight.width = 600;
    step.GetGuideObjFun = "lit/btn_fight";
    const auto breathe = [&] {
        const float wave = std::sin(float(eng::ins<eng::Time>().realNow) * 10.f);
        fight.scaleX = fight.scaleY = 1.05f + .05f * wave;
        return windows.Asked().has_value();
    };
    EXPECT_TRUE(app.stepUntil(breathe, 2));
}

TEST_F(GuideWindow, OnTheMapATouchDoesWhatItAlwaysDoes) {
    aim.spot = [] { return std::optional(Middle()); };
    aim.tapped = [this] { end += "tapped "; };
    BeginOnMap();
    Touch(Middle());
    EXPECT_EQ(end, "game tapped done");
}

TEST_F(GuideWindow, WhatIsToBeDraggedCanBeTouchedUntilItHasGone) {
    bool isThere = true;
    aim.from = [&] { return isThere ? std::optional(Middle()) : std::nullopt; };
    aim.to = [] { return std::optional(eng::Vec2{540, 900}); };
    aim.low = [] { return std::optional(eng::Vec2{0, 800}); };
    aim.high = [] { return std::optional(eng::Vec2{1080, 1500}); };
    BeginOnMap();
    Touch(Middle());
    EXPECT_EQ(end, "game ") << "a touch is no drag";
    isThere = false;
    Run(0.1f);
    EXPECT_EQ(end, "game done");
}

TEST_F(GuideWindow, WhatATouchElsewhereDoes) {
    struct Case {
        Ints setting;
        const char *early, *late;  // right after the step has appeared, and a second later
    };
    aim.spot = [] { return std::optional(eng::Vec2{540, 300}); };
    aim.tapped = [this] { end += "tapped "; };
    for (const auto& [setting, early, late] : std::initializer_list<Case>{{{0, 0}, "", ""},
                                                                          {{1, 0}, "", "done"},
                                                                          {{2, 0}, "", "tapped done"},
                                                                          {{3, 0}, "game ", "game game "},
                                                                          {{1, 1}, "", ""}}) {
        SCOPED_TRACE(setting[0] * 10 + setting[1]);
        step.ClickMaskType = setting;
        end = "";
        BeginOnMap();
        Touch(Middle());
        EXPECT_EQ(end, early);
        Run(1);
        Touch(Middle());
        EXPECT_EQ(end, late);
        eng::ins<eng::Events>().send(EventConfig::CompleteGuide);
        Run(0.2f);
        EXPECT_TRUE(end.ends_with("done"));
    }
}
