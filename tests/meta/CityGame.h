#pragma once

#include "data/LocalDataManager.h"
#include "data/sdk/Reports.h"
#include "data/sdk/TASDK.h"
#include "engine/test.h"
#include "framework/SceneManager.h"
#include "meta/model/GameConfig.h"
#include "meta/model/SimDataManager.h"
#include "meta/model/TimeManager.h"
#include "meta/profile/PlayerManager.h"
#include "TestFolder.h"

// The rules of the city without a screen, in a fresh folder.
struct CityGame : testing::Test {
    static constexpr std::int64_t morning = 1'764'547'200;  // Monday, 1 December 2025, 08:00 UTC+8

    TestFolder folder;
    std::optional<eng::App> app;
    Tessel::ManagerHost* host{};

    CityGame() { Start(morning); }

    // Also again, as the same player.
    void Start(std::int64_t utc) {
        app.reset();
        app.emplace(
            eng::Setup{.data = folder.path + "/data", .prefs = folder.path + "/prefs.json", .scene = "", .utc = utc});
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        Tessel::SDK::Social::FBSDK::Ins().Init({});
        eng::make<Tessel::LocalDataManager>();
        eng::make<Tessel::SceneManager>();
        host = &eng::make<Tessel::ManagerHost>();
        host->AddManager(MainGame::PlayerManager::Ins());
        host->AddManager(ZavUroz::SimDataManager::Ins());
        host->AddManager(ZavUroz::TimeManager::Ins());
        host->Init();
        host->StartGame();
    }

    void EnterCity() {
        struct City : Tessel::BaseScene {
            City() : BaseScene("City", "") {}
        };
        Tessel::SceneManager::Ins().LoadScene<City>();
        EXPECT_TRUE(app->stepUntil([] { return Tessel::SceneManager::Ins().CurScene(); }));
    }

    static ZavUroz::SimDataManager& Ledger() { return ZavUroz::SimDataManager::Ins(); }
};
