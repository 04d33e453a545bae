#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "engine/play/play.h"
#include "engine/play/test.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/common/Displays.h"
#include "meta/common/TimeManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tasks/TaskManager.h"
#include "TestFolder.h"
#include "ui/city/CityWindow.h"
#include "ui/city/MainTagWindow.h"

using namespace ZavUroz;
using Tessel::Listed;

namespace {

// What a feature lists. They stand here in another order than in the city.
std::string opened;
int secondsLeft;
BtnState letters;
const Listed mail{
    CityEntry{.System = PlayerSystemUnlock::Mail, .Side = ECityListType::Left, .Open = [] { opened += "Mail "; }}};
const Listed gift{CityEntry{.System = PlayerSystemUnlock::RichGame,
                            .Side = ECityListType::Left,
                            .Open = [] { opened += "Gift "; },
                            .SecondsLeft = [] { return secondsLeft; },
                            .IsLively = true}};
const Listed friends{
    CityEntry{.System = PlayerSystemUnlock::Friend, .Side = ECityListType::Left, .Open = [] { opened += "Friends "; }}};
const Listed dot{RedDot{PlayerSystemUnlock::Mail, [] { return letters == BtnState::ShowRedPonit; },
                        [] { return letters == BtnState::New; }}};

struct City : testing::Test {
    TestFolder folder;
    std::optional<eng::App> app;

    City() {
        folder.Write("data/hotfix/SystemUnlock.csv",
                     "ID^SystemUnlock^SystemName^Type1^Pram1^ShowLockType^ShowLockPram^Icon\n^^^^^^^\n"
                     "0^Friend^System_Friend^3^5^1^0^system_Friend\n"
                     "9^Mail^System_Mail^0^0^0^0^system_Mail\n10^Setting^System_Setting^3^9^0^0^\n"
                     "11^Bag^System_Bag^3^5^0^0^system_Bag\n"
                     "21^Power^System_Power^3^99^0^0^\n25^Hero1^System_Hero^0^0^0^0^\n42^DivineTree^System_DivineTree^"
                     "3^3^0^0^\n35^RichGame^System_PotatoGift^0^0^0^0^gift\n");
        app.emplace(eng::Setup{.data = folder.path + "/data", .scene = "", .utc = 1'800'000'000});
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        eng::make<Tessel::LocalDataManager>();
        eng::make<Tessel::UIManager>();
        eng::make<Tessel::SceneManager>();
        MainGame::LanguageManager::Ins();
        opened.clear();
        secondsLeft = 3600;
        letters = BtnState::HideRedPoint;
        Displays::Ins().ShowTip = [](const Tip& tip) { opened += tip.Content + ' '; };
        auto& windows = Tessel::UIManager::Ins();
        windows.ShowWindow<MainTagPresenter>();
        windows.ShowWindow<CityPresenter>();
        Frames(5);
    }
    void Frames(int count) {
        while (count--) app->step();
    }
    void Tap(const std::string& path) {
        eng::tap(path);
        Frames(2);
    }
    static std::string Names() {
        auto& list = dynamic_cast<eng::ui::List&>(eng::ins<eng::Play>().get("City/list_left_btn_system"));
        std::string names;
        for (int i = 0; i < list.itemCount(); i++) names += list.item(i)->get<eng::ui::Text>("text_name").text + ' ';
        return names;
    }
    static int Status(int button, const char* side = "left") {
        const std::string path = std::string("City/list_") + side + "_btn_system";
        auto& list = dynamic_cast<eng::ui::List&>(eng::ins<eng::Play>().get(path));
        return list.item(button)->pages("status").page();
    }
};

}

TEST_F(City, ShowsWhatFeaturesList) {
    EXPECT_EQ(Names(), "Friends Mail Pip ");
    EXPECT_EQ(Status(0), int(BtnState::Lock));
    EXPECT_EQ(Status(0, "right"), int(BtnState::HideRedPoint)) << "the backpack is closed, too, but has no lock";
    for (const char* button : {"[0]", "[1]", "[2]"}) Tap(std::string("City/list_left_btn_system") + button);
    EXPECT_EQ(opened, "Reach level 5 to open [color=#FFF600]Friends[/color] Mail Gift ");

    letters = BtnState::ShowRedPonit;
    MainGame::PlayerManager::Ins().PlayerData.Lv = 5;
    RedDots::Ins().Renew();
    Frames(2);
    EXPECT_EQ(Status(0), int(BtnState::HideRedPoint));
    EXPECT_EQ(Status(1), int(BtnState::ShowRedPonit));
    letters = BtnState::New;  // while the game slept
    eng::ins<eng::Events>().send(EventConfig::AppFocusState, {true});
    Frames(2);
    EXPECT_EQ(Status(1), int(BtnState::New));
    letters = BtnState::ShowRedPonit;  // while he only looks at his garden
    for (int second = 0; second <= 60; second++) app->step(1);
    EXPECT_EQ(Status(1), int(BtnState::ShowRedPonit));

    const auto timer = [] { return eng::ins<eng::Play>().text("City/list_left_btn_system[2]/timer/title"); };
    EXPECT_EQ(timer(), "01:00:00");
    for (const int left : {-1, 1800}) {  // it does not run yet, and does
        secondsLeft = left;
        RedDots::Ins().Renew();
        Frames(2);
        EXPECT_EQ(timer(), left < 0 ? "" : "00:30:00");
    }
    secondsLeft = 0;
    Frames(65);
    EXPECT_EQ(Names(), "Friends Mail ");
    EXPECT_FALSE(CanGoTo(PlayerSystemUnlock::VirusHome)) << "nobody has built it";
}

// Technologies are still closed, and they come before the heroes.
TEST_F(City, ShowsTheNextTaskOfThePageAlsoWhileItIsClosed) {
    constexpr int chapter = 1006, technologies = 1008, heroes = 1009;
    auto& data = TaskManager::Ins().Data;
    data.Chapter = 2;
    data.MainTasks.Edit()[heroes] = {.TaskID = heroes};
    data.MainTasks.Edit()[technologies] = {.TaskID = technologies};
    data.MainTasks.Edit()[chapter] = {.TaskID = chapter, .IsCompleted = 1, .IsReceive = 1, .Progress = 1};
    const auto shown = [this] {
        RedDots::Ins().Renew();
        Frames(2);
        return eng::ins<eng::Play>().text("City/Com_MainTask/title");
    };
    EXPECT_EQ(shown(), "Unlock 2 technologies (0/2)");
    *data.MainTasks.Edit().find(heroes) = {.TaskID = heroes, .IsCompleted = 1, .Progress = 1};
    EXPECT_EQ(shown(), "Combine heroes: 1 (1/1)");
}

TEST_F(City, TabsSayWhyTheyAreClosed) {
    Tap("MainTag/BottomBar/com_tag/Btn_Talent");
    Tap("MainTag/BottomBar/com_tag/Btn_Talent");  // too soon after the first
    Frames(20);
    EXPECT_TRUE(GoTo(EMainBtnTag::Combat));
    Tap("MainTag/BottomBar/com_tag/Btn_Talent");  // the finger was still on what led here
    EXPECT_EQ(opened, "Closed: [color=#FFF600]Technology[/color] ");

    Frames(20);  // the tutorial has names of its own for them
    auto* bar = Tessel::UIManager::Ins().GetWindow<MainTagPresenter>();
    EXPECT_EQ(bar->FindPart("GetGuideTalentBtn"), &eng::ins<eng::Play>().get("MainTag/BottomBar/com_tag/Btn_Talent"));
    opened.clear();
    EXPECT_TRUE(bar->Perform("OnGuideTalentBtnClick"));
    EXPECT_EQ(opened, "Closed: [color=#FFF600]Technology[/color] ");
}
