#pragma once

#include "data/LocalDataManager.h"
#include "data/sdk/Reports.h"
#include "data/sdk/SDKHandler.h"
#include "data/sdk/TASDK.h"
#include "engine/play/test.h"
#include "framework/SceneManager.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "TestFolder.h"

// The rules of the city without a screen, in a fresh folder.
struct CityGame : testing::Test {
    static constexpr std::int64_t morning = 1'764'547'200;  // Monday, 1 December 2025, 08:00 UTC+8

    TestFolder folder;
    std::optional<eng::App> app;

    CityGame() { Start(morning); }

    // Also again, as the same player.
    void Start(std::int64_t utc) {
        app.reset();
        app.emplace(
            eng::Setup{.data = folder.path + "/data", .prefs = folder.path + "/prefs.json", .scene = "", .utc = utc});
        Open();
    }

    static void Open() {
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        Tessel::SDK::Social::FBSDK::Ins().Init({});
        eng::make<Tessel::LocalDataManager>().SetEnabled(true);
        eng::make<Tessel::SceneManager>();
        auto& managers = eng::make<Tessel::ManagerHost>();
        managers.AddManager(MainGame::PlayerManager::Ins());
        managers.AddManager(ZavUroz::SimDataManager::Ins());
        managers.AddManager(ZavUroz::TimeManager::Ins());
        managers.Init();
        managers.StartGame();
    }

    static void LoadCity() {
        struct City : Tessel::BaseScene {
            City() : BaseScene("City", "") {}
        };
        Tessel::SceneManager::Ins().LoadScene<City>();
    }
    void EnterCity() {
        LoadCity();
        EXPECT_TRUE(app->stepUntil([] { return Tessel::SceneManager::Ins().CurScene(); }));
    }

    // The device's SDK knows the player: films can be seen, and orders be paid.
    void SignIn() {
        auto& sdk = Tessel::SDK::SDKHandler::Ins();
        app->tasks.start(sdk.InitVXSDK());
        app->stepUntil([&sdk] { return !sdk.UID().empty(); });
    }

    static ZavUroz::SimDataManager& Ledger() { return ZavUroz::SimDataManager::Ins(); }
};
