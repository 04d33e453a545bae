#include "ui/battle/XScene.h"

#include "data/ServerDataManager.h"
#include "framework/UIManager.h"
#include "meta/model/GameConfig.h"
#include "meta/services/SoundManager.h"
#include "ui/battle/Meadow.h"
#include "ui/battle/XMainWindow.h"

namespace DAded {
using MainGame::SoundManager, Tessel::ServerDataManager;

XScene::XScene(CombatType kind, int level)
    : BaseScene(ZavUroz::SceneConfig::CombatSceneName, "Scenes/XScene"), Kind(kind), Level(level) {}

eng::Task<> XScene::OnLoading() {
    ServerDataManager::Ins().Stop();
    SoundManager::Ins().PreLoadCombatSound();
    Tessel::UIManager::Ins().ShowWindow<XMainPresenter>(Kind, Level);
    FillMeadow();
    co_return;
}

void XScene::OnExit() { ServerDataManager::Ins().Start(); }

}
