#pragma once

#include "data/LocalDataManager.h"
#include "data/sdk/Reports.h"
#include "data/sdk/TASDK.h"
#include "framework/SceneManager.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"

// The rules of the game begin as at its start, and among them those that a test is about:
//
//   BeginRules<ArenaManager>();
template <class... Managers> void BeginRules() {
    Tessel::SDK::Analytics::TASDK::Ins().Init();
    Tessel::SDK::Social::FBSDK::Ins().Init({});
    eng::make<Tessel::LocalDataManager>().SetEnabled(true);
    eng::make<Tessel::SceneManager>();
    auto& host = eng::make<Tessel::ManagerHost>();
    host.AddManager(MainGame::PlayerManager::Ins());
    host.AddManager(ZavUroz::SimDataManager::Ins());
    (host.AddManager(Managers::Ins()), ...);
    host.AddManager(ZavUroz::TimeManager::Ins());
    host.Init();
    host.StartGame();
}
