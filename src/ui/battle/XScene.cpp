#include "ui/battle/XScene.h"

#include "data/ServerDataManager.h"
#include "framework/UIManager.h"
#include "meta/common/GameConfig.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/Meadow.h"
#include "ui/battle/XMainWindow.h"
#include "ui/city/CityStay.h"
#include "ui/city/LoadingWindow.h"
#include "ui/city/SwitchSceneWindow.h"

namespace DAded {
using MainGame::SoundManager, Tessel::ServerDataManager;

XScene::XScene(CombatType kind, int level)
    : BaseScene(ZavUroz::SceneConfig::CombatSceneName, "Scenes/XScene"), Kind(kind), Level(level) {}

eng::Task<> XScene::ShowTypeLoading(std::string previousScene) {
    return ZavUroz::CoverScreen(std::move(previousScene));
}

void XScene::OnEnter() { ZavUroz::CityStay::Ins().Report(); }

eng::Task<> XScene::OnLoading() {
    auto& loading = ZavUroz::LoadingWinTool::Ins();
    loading.SetProgress(70);
    ServerDataManager::Ins().Stop();
    SoundManager::Ins().PlayBgm(ZavUroz::SoundNameDefine::BattleBackgroundMusic, true);
    SoundManager::Ins().PreLoadCombatSound();
    Tessel::UIManager::Ins().ShowWindow<XMainPresenter>();
    FillMeadow();
    loading.SetProgress(100);
    co_return;
}

void XScene::CloseTypeLoading() { ZavUroz::UncoverScreen(); }

void XScene::OnExit() { ServerDataManager::Ins().Start(); }

}
