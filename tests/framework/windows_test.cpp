#include "framework/SceneManager.h"
#include "framework/UIManager.h"

#include "engine/device/device.h"
#include "engine/play/test.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using namespace Tessel;

namespace {

std::string* trace;

struct NoteView : BaseView {
    Child<eng::ui::Button> claim{this, "btn_claim"};
};
struct NotePresenter : BasePersenter<NoteView> {
    void OnCreated() override { *trace += "created "; }
    void OnOpened(std::string text, int count = 1) {
        *trace += "opened:" + text + " ";
        OnTap(*view->claim, [this, count] { return Claim(count); });
        Expose("Greet", [] { *trace += "greeted "; });
        if (text == "bye") Close();
    }
    void OnClosed() override { *trace += "closed "; }
    void OnDestroyed() override { *trace += "destroyed "; }
    eng::Task<> Claim(int count) {
        co_await eng::delay(100);
        *trace += "claimed" + std::to_string(count) + " ";
    }
};
WINDOW(Note, "NoteWin", UILayer::PopWin, CacheTime::Once)

struct HubPresenter : BasePersenter<> {
    void OnOpened() {}
};
WINDOW(Hub, "HubWin", UILayer::BaseWin, CacheTime::Max)

struct PausePresenter : BasePersenter<> {
    void OnOpened() {}
};
WINDOW(Pause, "HubWin", UILayer::TopWin, CacheTime::Max, {.standstill = true})

struct GiftPresenter : BasePersenter<> {
    void OnOpened() {}
};
WINDOW(Gift, "GiftWin", UILayer::RewardWin, CacheTime::Max, {.waitsForOpen = 1})

struct LostPresenter : BasePersenter<> {
    void OnOpened() {}
};
WINDOW(Lost, "NoSuchWin", UILayer::PopWin, CacheTime::Once)

struct ShortRow : ChildBase {
    using ChildBase::ChildBase;
    void Bind(eng::ui::Component&) override { throw std::out_of_range("a row is too short"); }
};
struct TornView : BaseView {
    ShortRow offer{this, "offer"};
    Child<eng::ui::Button> claim{this, "btn_claim"};
};
struct TornPresenter : BasePersenter<TornView> {
    void OnOpened() { *trace += view->claim->name; }
};
WINDOW(Torn, "NoteWin", UILayer::PopWin, CacheTime::Once)

struct Windows : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("windows" + std::to_string(getpid()));
    std::string log;
    std::unique_ptr<eng::App> app;
    UIManager* ui{};

    void SetUp() override {
        trace = &log;
        Write("FGUIPackages/NoteWin/NoteWin.xml",
              R"(<package><component name="Main"><button name="btn_claim" size="99,99"/></component></package>)");
        Write("FGUIPackages/HubWin/HubWin.xml",
              R"(<package><component name="Main">
                <graph name="ResBar" size="9,9"/><graph name="BottomBar" at="0,b0" size="-0,176"/>
              </component></package>)");
        Write("FGUIPackages/GiftWin/GiftWin.xml", R"(<package><component name="Main">
                <transition name="Open" like="fade" node="shade"/><graph name="shade" size="-0,-0" fill="#000000"/>
              </component></package>)");
        for (std::string scene : {"City", "XScene", "Loading"})
            Write("Scenes/" + scene + ".xml", R"(<scene><object name="Camera"><Camera half="9.6"/></object></scene>)");
        app = std::make_unique<eng::App>(eng::Setup{.assets = folder, .scene = ""});
        ui = &eng::make<UIManager>();
    }
    void TearDown() override {
        app.reset();
        std::filesystem::remove_all(folder);
    }
    void Write(const std::string& file, const std::string& text) {
        std::filesystem::create_directories((folder / file).parent_path());
        std::ofstream(folder / file) << text;
    }
    std::string Take() { return std::exchange(log, {}); }
    void Frames(int count) {
        while (count--) app->step();
    }
};

}

TEST_F(Windows, liveThroughTheirHooksAndComeBackFromTheCache) {
    auto* note = ui->ShowWindow<NotePresenter>(std::string("a"));
    EXPECT_EQ(Take(), "created ");
    EXPECT_FALSE(note->IsLoadDone());
    ui->ShowWindow<NotePresenter>(std::string("b"));  // before it has opened: the newest arguments hold
    Frames(1);
    EXPECT_EQ(Take(), "opened:b ");
    EXPECT_TRUE(note->IsLoadDone());

    EXPECT_EQ(ui->ShowWindow<NotePresenter>(std::string("c")), note);  // open: only raised
    Frames(2);
    EXPECT_EQ(Take(), "");

    ui->HideWindow<NotePresenter>();
    EXPECT_EQ(ui->GetWindow<NotePresenter>(), nullptr);
    Frames(2);
    EXPECT_EQ(Take(), "closed ");
    EXPECT_EQ(ui->ShowWindow<NotePresenter>(std::string("d")), note);
    Frames(2);
    EXPECT_EQ(Take(), "opened:d ");

    ui->HideWindow<NotePresenter>();
    Frames(90);
    EXPECT_EQ(Take(), "closed destroyed ");
}

TEST_F(Windows, showingOvertakesClosing) {
    auto* note = ui->ShowWindow<NotePresenter>(std::string("a"));
    Frames(2);
    ui->HideWindow<NotePresenter>();
    ui->ShowWindow<NotePresenter>(std::string("b"));
    Frames(3);
    EXPECT_EQ(Take(), "created opened:a closed opened:b ");
    EXPECT_TRUE(note->View().parent());
    EXPECT_TRUE(note->IsLoadDone());
}

// One finger may come down and leave within a slow frame.
TEST_F(Windows, keepTouchesFromWhatLiesBelowAlsoBeforeTheyAreSeen) {
    const auto& below = ui->ShowWindow<PausePresenter>()->View();
    Frames(2);
    const auto isBelowTouched = [&below] {
        auto* touched = eng::ins<eng::ui::Ui>().root().touched({500, 500});
        return touched && touched->inside(below);
    };
    EXPECT_TRUE(isBelowTouched());
    ui->ShowWindow<GiftPresenter>();
    EXPECT_FALSE(isBelowTouched());
    Frames(60);
    ui->HideWindow<GiftPresenter>();
    ui->ShowWindow<GiftPresenter>();  // again, while it closes
    EXPECT_FALSE(isBelowTouched());
}

TEST_F(Windows, mayCloseWhileTheyOpen) {
    auto* note = ui->ShowWindow<NotePresenter>(std::string("bye"));
    Frames(1);
    EXPECT_FALSE(note->IsLoadDone());
    EXPECT_FALSE(note->View().content->visible);
    Frames(2);
    EXPECT_EQ(Take(), "created opened:bye closed ");
}

TEST_F(Windows, haveTheirOtherPartsWhenOneCannotBeFilled) {
    ui->ShowWindow<TornPresenter>();
    Frames(3);
    EXPECT_EQ(Take(), "btn_claim");
}

TEST_F(Windows, aTapThatIsStillAtWorkIsNotHeardTwice) {
    ui->ShowWindow<NotePresenter>(std::string("a"), 5);
    Frames(1);
    Take();
    auto& claim = ui->GetWindow<NotePresenter>()->View().content->get("btn_claim");
    claim.fireClick();
    claim.fireClick();
    Frames(10);
    EXPECT_EQ(Take(), "claimed5 ");
    claim.fireClick();
    ui->HideWindow<NotePresenter>();  // what a window began ends with it
    Frames(10);
    EXPECT_EQ(Take(), "closed ");
}

TEST_F(Windows, lieInLayersAndTheLastShownOnTop) {
    auto* note = ui->ShowWindow<NotePresenter>(std::string("a"));
    auto* pause = ui->ShowWindow<PausePresenter>();
    auto* hub = ui->ShowWindow<HubPresenter>();
    auto order = [](IUIPresenter* window) { return window->View().index(); };
    EXPECT_LT(order(hub), order(note));
    EXPECT_LT(order(note), order(pause));
    EXPECT_FALSE(ui->IsOnlyCityView());
    Frames(1);
    ui->HideWindow<NotePresenter>();
    ui->ShowWindow<PausePresenter>();
    EXPECT_LT(order(note), order(pause)) << "it still closes, and covers nothing";
}

TEST_F(Windows, keepTheirBarsOffTheStripsThatAPhoneCovers) {
    auto& hub = *ui->ShowWindow<HubPresenter>()->View().content;
    Frames(1);
    eng::ins<eng::Device>().safeArea = {0, 60, 1080, 1730};  // 130 at the top, 60 at the bottom
    Frames(2);
    EXPECT_EQ(hub.get("ResBar").y, 130);
    EXPECT_EQ(hub.get("BottomBar").y, 1920 - 60 - 176);
    EXPECT_EQ(hub.get("BottomBar").height, 60 + 176);
}

TEST_F(Windows, keepAPackageThatIsOpenedInTheFrameOfTheCleaning) {
    ui->ShowWindow<HubPresenter>();
    ui->CleanAll();
    ui->ShowWindow<HubPresenter>();
    Frames(2);
    EXPECT_TRUE(eng::ins<eng::ui::Ui>().create("ui://HubWin/Main"));
}

TEST_F(Windows, whoeverWaitsForAClosingIsAnswered) {
    std::string done;
    auto wait = [](std::string* done, const char* name, eng::Task<> closing) -> eng::Task<> {
        co_await std::move(closing);
        *done += name;
    };
    app->tasks.start(wait(&done, "a", ui->ShowWindowAsync<HubPresenter>()));
    app->tasks.start(wait(&done, "b", ui->ShowWindowAsync<HubPresenter>()));
    app->tasks.start(wait(&done, "lost", ui->ShowWindowAsync<LostPresenter>()));
    EXPECT_EQ(done, "lost");  // a window that can't be built keeps nobody waiting
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 2u);
    Frames(2);
    ui->HideWindow<HubPresenter>();
    Frames(2);
    EXPECT_EQ(done, "lostab");
    app->tasks.start(wait(&done, "c", ui->ShowWindowAsync<HubPresenter>()));
    app.reset();
    EXPECT_EQ(done, "lostab");  // who ends the game has closed no window
}

TEST_F(Windows, followOneAnotherWithoutAFrameBetweenThem) {
    app->tasks.start([](UIManager* ui) -> eng::Task<> {
        co_await ui->ShowWindowAsync<NotePresenter>(std::string("a"));
        co_await ui->ShowInTurn<NotePresenter>(std::string("b"));
        ui->ShowWindow<PausePresenter>();
    }(ui));
    Frames(2);
    for (const char* closed : {"a", "b"}) {
        ui->HideWindow<NotePresenter>();
        for (int frame = 0; frame < 4; frame++) {
            Frames(1);
            int seen = 0;
            for (auto* window : eng::ins<eng::ui::Ui>().root().children())
                seen += dynamic_cast<BaseView&>(*window).content->visible;
            EXPECT_EQ(seen, 1) << closed << ' ' << frame;
        }
    }
    EXPECT_EQ(Take(), "created opened:a closed opened:b closed ");
}

TEST_F(Windows, canBeLookedAtForAsLongWhenOneFollowsTheOther) {
    for (int i = 0; i < 2; i++) app->tasks.start(ui->ShowInTurn<GiftPresenter>());
    const auto framesToTaps = [this] {
        int frames = 0;
        for (; !ui->GetWindow<GiftPresenter>()->IsLoadDone() && frames < 99; frames++) Frames(1);
        return frames;
    };
    const int first = framesToTaps();
    ui->HideWindow<GiftPresenter>();
    Frames(2);
    EXPECT_GE(framesToTaps() + 1, first);
}

// Also who asks while one closes loses nothing to those that have waited for it.
TEST_F(Windows, areAllShownOneAfterAnother) {
    const auto show = [this](const char* text) { app->tasks.start(ui->ShowInTurn<NotePresenter>(std::string(text))); };
    for (const char* text : {"a", "b"}) show(text);
    Frames(2);
    ui->HideWindow<NotePresenter>();
    for (const char* text : {"c", "d"}) show(text);
    for (int i = 0; i < 3; i++) {
        Frames(4);
        ui->HideWindow<NotePresenter>();
    }
    Frames(4);
    EXPECT_EQ(Take(), "created opened:a closed opened:c closed opened:b closed opened:d closed ");
}

TEST_F(Windows, doNotFadeAwayWhenTheyAreShownAgainWhileTheyClose) {
    Write("FGUIPackages/HubWin/HubWin.xml",
          R"(<package><component name="Main">
            <transition name="Open" like="fade" node="shade"/>
            <transition name="Close"><step node="shade" alpha="1>0" time="0.15"/></transition>
            <graph name="shade" size="120,120"/>
          </component></package>)");
    const auto& shade = ui->ShowWindow<HubPresenter>()->View().content->get("shade");
    Frames(30);
    ui->HideWindow<HubPresenter>();
    ui->ShowWindow<HubPresenter>();
    Frames(30);
    EXPECT_EQ(shade.alpha, 1);
}

TEST_F(Windows, partsMoveInFromBesideTheirPlaceAlsoInTheFirstFrame) {
    Write("FGUIPackages/HubWin/HubWin.xml",
          R"(<package><component name="Main">
            <transition name="Open"><step node="paper" y="-300>0" time="1"/></transition>
            <graph name="paper" at="c,c" size="120,120"/>
          </component></package>)");
    const auto& paper = ui->ShowWindow<HubPresenter>()->View().content->get("paper");
    Frames(1);
    EXPECT_NEAR(paper.y, 900 - 300, 20);
}

TEST_F(Windows, stayBelowWhatTheyGiveUntilItsShadeIsThere) {
    auto* note = ui->ShowWindow<NotePresenter>(std::string("a"));
    Frames(2);
    ui->ShowWindow<GiftPresenter>();
    ui->HideWindow<NotePresenter>();
    Frames(6);
    EXPECT_TRUE(note->View().parent());
    EXPECT_LT(note->View().content->alpha, 1);
    EXPECT_EQ(Take(), "created opened:a closed ");  // whoever waits for it goes on already
    ui->ShowWindow<NotePresenter>(std::string("b"));
    EXPECT_EQ(note->View().content->alpha, 1);
    ui->HideWindow<NotePresenter>();
    Frames(12);
    EXPECT_FALSE(note->View().parent());
}

TEST_F(Windows, holdTheBattleStillWhileTheyAreShown) {
    ui->ShowWindow<PausePresenter>();
    EXPECT_TRUE(eng::ins<eng::Time>().paused());
    Frames(2);
    ui->HideWindow<PausePresenter>();
    EXPECT_FALSE(eng::ins<eng::Time>().paused());
}

TEST_F(Windows, openByNameAndPerformOnlyWhatTheyExpose) {
    EXPECT_EQ(ui->ShowWindowWithName("Note"), nullptr);  // it needs a text
    EXPECT_EQ(ui->ShowWindowWithName("NoSuch"), nullptr);
    ASSERT_TRUE(ui->ShowWindowWithName("Hub"));
    auto* note = ui->ShowWindow<NotePresenter>(std::string("a"));
    Frames(1);
    Take();
    EXPECT_TRUE(note->Perform("Greet"));
    EXPECT_FALSE(note->Perform("OnDestroyed"));
    EXPECT_EQ(Take(), "greeted ");
}

namespace {

template <char name> struct Place : BaseScene {
    Place(int visit = 0)
        : BaseScene(name == 'C' ? "City" : "Battle", name == 'C' ? "Scenes/City" : "Scenes/XScene"), visit(visit) {}
    void OnEnter() override { *trace += std::string("enter") + name + std::to_string(visit) + " "; }
    eng::Task<> OnLoading() override {
        if (visit == 13) throw std::runtime_error("no such level");
        co_await eng::nextFrame();
        *trace += "loaded ";
    }
    void Update() override {
        if (visit != 7) return;
        SceneManager::Ins().LoadScene<Place<'C'>>();
        visit = 0;  // it is still there
    }
    void CloseTypeLoading() override {
        if (visit == 13) *trace += "uncovered ";
    }
    void OnExit() override { *trace += std::string("exit") + name + " "; }
    int visit;
};

}

TEST_F(Windows, andScenesAreSwitchedOneAtATime) {
    auto& scenes = eng::make<SceneManager>();
    auto arrived = [&] { return !scenes.IsSwitchScene(); };
    ui->ShowWindow<HubPresenter>();
    scenes.LoadScene<Place<'C'>>();
    ASSERT_TRUE(app->stepUntil(arrived));
    EXPECT_TRUE(ui->GetWindow<HubPresenter>());  // the first switch leaves the boot's windows open
    EXPECT_EQ(Take(), "enterC0 loaded ");
    EXPECT_TRUE(scenes.CurScene()->MainCamera);
    EXPECT_TRUE(scenes.HasEnteredSim());

    eng::ins<eng::Time>().scale = 1.8f;
    scenes.LoadScene<Place<'X'>>(1);
    scenes.LoadScene<Place<'X'>>(2);  // replaced before its turn came
    scenes.LoadScene<Place<'X'>>(3);
    ASSERT_TRUE(app->stepUntil(arrived));
    EXPECT_EQ(Take(), "exitC enterX1 loaded exitX enterX3 loaded ");
    EXPECT_EQ(eng::ins<eng::Time>().scale, 1);
    EXPECT_FALSE(ui->GetWindow<HubPresenter>());

    scenes.LoadScene<Place<'X'>>(13);  // fails, and the next switch works all the same
    ASSERT_TRUE(app->stepUntil(arrived));
    scenes.LoadScene<Place<'C'>>();
    ASSERT_TRUE(app->stepUntil(arrived));
    EXPECT_EQ(Take(), "exitX enterX13 uncovered exitX enterC0 loaded ");

    scenes.LoadScene<Place<'X'>>(7);  // leaves by itself
    ASSERT_TRUE(app->stepUntil([&] { return arrived() && scenes.GetCurScene<Place<'C'>>(); }));
    EXPECT_EQ(Take(), "exitC enterX7 loaded exitX enterC0 loaded ");
}
