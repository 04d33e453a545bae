#include "ui/city/SimScene.h"

#include "framework/UIManager.h"
#include "meta/model/GameConfig.h"
#include "meta/model/SimDataManager.h"
#include "meta/profile/PlayerManager.h"
#include "meta/services/GuideManager.h"
#include "meta/services/PayTool.h"
#include "meta/services/SettingManager.h"
#include "meta/services/SoundManager.h"
#include "ui/city/CityWindow.h"

namespace ZavUroz {
using MainGame::PlayerManager, MainGame::SettingManager, MainGame::SoundManager;

SimScene::SimScene() : BaseScene(SceneConfig::SimSceneName, "Scenes/City") {}

eng::Task<> SimScene::OnLoading() {
    auto& player = PlayerManager::Ins().PlayerData;
    if (!player.IsFirstCombatComplete) player.IsFirstCombatComplete = 1;
    SoundManager::Ins().PlayBgm(SoundNameDefine::BackgroundMusic, true);
    SimDataManager::Ins().CheckPlayerLvUpgrade();
    Tessel::UIManager::Ins().ShowWindow<CityPresenter>();
    co_return;
}

void SimScene::OnLoadComplete() {
    auto& settings = SettingManager::Ins().Data();
    if (settings.IsFirst == 1) settings.IsFirst = 0;
    if (!Tessel::SceneManager::Ins().HasEnteredSim()) Main::Utility::Tool::PayTool::Ins().AskForLateOrders();
    MainGame::GuideManager::Ins().CheckSimGuide();
}

}
