#include "data/LocalDataManager.h"
#include "engine/play/test.h"
#include "framework/UIManager.h"
#include "TestFolder.h"
#include "ui/common/GuideWindow.h"

using namespace ZavUroz;
using Tessel::UIManager;

namespace {

struct LawnPresenter : Tessel::BasePersenter<> {
    void OnCreated() override {
        NamePart("the last button", [this] { return view->content->find("2/btn_fight"); });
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
    std::string end;  // how it ended

    void Begin(const char* target = "2/btn_fight", bool isLawnOpen = true) {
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
        end = co_await windows.ShowStep(step, {}) ? "done" : "broken off";
    }
    void Run(float seconds) {
        app.stepUntil([] { return false; }, seconds);
    }
    static eng::ui::Node& Part(const char* window, std::string_view path) {
        return UIManager::Ins().GetWindowWithName(window)->View().content->get(path);
    }
};

}

TEST_F(GuideWindow, ATapOnWhatIsLitGoesOn) {
    Begin();
    auto& fight = Part("Lawn", "2/btn_fight");
    fight.click.add([this] { end += " and tapped"; });
    const auto* elsewhere = eng::ins<eng::ui::Ui>().root().hit({540, 100});
    EXPECT_EQ(elsewhere ? elsewhere->name : "the game", "bg") << "nothing but the step can be touched";
    eng::tap("Guide/action_btn");
    Run(0.1f);
    EXPECT_EQ(end, "done and tapped");
    EXPECT_FALSE(windows.IsShown());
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

TEST_F(GuideWindow, DoesNotStayWhenItsTargetIsMissing) {
    Begin("1/btn_flee");
    EXPECT_EQ(end, "broken off");
}

TEST_F(GuideWindow, WaitsForTheWindowItPointsAtButNotForEver) {
    Begin("2/btn_fight", false);
    EXPECT_EQ(end, "");
    Run(5);
    EXPECT_EQ(end, "broken off");
}
