#include "app/Launcher.h"
#include "data/LocalServer.h"
#include "engine/device/sim_sdk.h"
#include "engine/play/play.h"
#include "engine/play/test.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/items/SimDataManager.h"
#include "ui/city/SimScene.h"
#include "ui/settings/SettingsWindow.h"

using namespace ZavUroz;

// Whoever signs in as somebody else leaves nothing behind on this device, and loses nothing either: what the cloud did
// not have yet reaches it first.
TEST(Account, IsSentBeforeTheDeviceForgetsIt) {
    TestFolder folder;
    LocalServer server{folder.path + "/server"};
    std::optional<eng::App> app;
    const auto isReady = [](const char* window) { return eng::ins<eng::Play>().window(window).ready; };
    const auto start = [&] {
        app.reset();
        app.emplace(eng::Setup{.data = folder.path + "/data",
                               .prefs = folder.path + "/prefs.json",
                               .scene = "",
                               .utc = 1'800'000'000,
                               .server = std::ref(server)});
        Tessel::GameFacade::Ins().Settings.QA.Host = "http://game";
        eng::make<MainGame::Launcher>();
        ASSERT_TRUE(app->stepUntil([] { return Tessel::SceneManager::Ins().CurScene(); }));
        Tessel::SceneManager::Ins().LoadScene<SimScene>();
        ASSERT_TRUE(app->stepUntil([&] { return isReady("City"); }));
    };
    start();
    Tessel::UIManager::Ins().ShowWindow<SettingsPresenter>();
    ASSERT_TRUE(app->stepUntil([&] { return isReady("Settings"); }));
    SimDataManager::Ins().Add(ItemId::Gold, 500, {});
    eng::ins<eng::SimSdk>().accountEvent = "EVENT_SWITCH_MAILS";
    eng::tap("Settings/ActMain/panel/btn_account");
    for (int i = 0; i < 100; i++) app->step();
    EXPECT_FALSE(isReady("ConfirmDialog")) << "he is still the same";

    eng::ins<eng::SimSdk>().accountEvent = "EVENT_SWITCH_GOOGLE";
    eng::tap("Settings/ActMain/panel/btn_account");
    ASSERT_TRUE(app->stepUntil([&] { return isReady("ConfirmDialog"); })) << "he is told to start the game again";
    EXPECT_FALSE(std::filesystem::exists(folder.path + "/data/Q7DBFILEV1"));

    start();
    EXPECT_EQ(SimDataManager::Ins().GetResItemNum(ItemId::Gold), 1500);
}
