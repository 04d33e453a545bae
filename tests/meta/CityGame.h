#pragma once

#include "data/sdk/SDKHandler.h"
#include "engine/play/test.h"
#include "meta/Begin.h"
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

    static void Open() { BeginRules(); }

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
