#include "ui/city/SimScene.h"

#include "battle/BattleConfig.h"
#include "data/HotFixManager.h"
#include "engine/device/input.h"
#include "framework/GameFacade.h"
#include "framework/UIManager.h"
#include "meta/guide/GuideManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SettingManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/shop/PayTool.h"
#include "ui/city/Arrival.h"
#include "ui/city/CityStay.h"
#include "ui/city/CityWindow.h"
#include "ui/city/ExitNotice.h"
#include "ui/city/LoadingWindow.h"
#include "ui/city/MainTagWindow.h"
#include "ui/city/SwitchSceneWindow.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/GMWindow.h"
#include "ui/common/RewardAnimWindow.h"

using namespace MainGame;

namespace ZavUroz {
namespace {

// The server can close an account. The player is told why, and comes no further.
eng::Task<bool> MayEnter() {
    using Scripts::Modules::HotFix::HotFixManager, Scripts::Modules::HotFix::UserDataStatus;
    const auto status = HotFixManager::Ins().GetUserDataStatus();
    if (status != UserDataStatus::Lock && status != UserDataStatus::Ban) co_return true;
    const bool isLocked = status == UserDataStatus::Lock;
    auto& texts = LanguageManager::Ins();
    co_await ShowConfirmDialog(texts.GetString(isLocked ? "Abnormal_Account_01" : "Abnormal_Account_03"),
                               texts.GetString(isLocked ? "Abnormal_Account_02" : "Abnormal_Account_04"));
    co_return false;
}

// The hero of a story belongs to its battle alone.
void SendStoryHeroAway() {
    auto& roster = HeroSystemData::Ins();
    std::vector<HeroUid> guests;
    for (const auto& [uid, hero] : *roster.AllHeros)
        if (hero.Cid == HeroCid{GameConfig::PotatoStory::PotatoHeroCID}) guests.push_back(uid);
    for (auto guest : guests) roster.RemoveHero(guest);
}

}

SimScene::SimScene() : BaseScene(SceneConfig::SimSceneName, "Scenes/City") {}

eng::Task<> SimScene::ShowTypeLoading(std::string previousScene) { return CoverScreen(std::move(previousScene)); }

eng::Task<> SimScene::OnLoading() {
    auto& loading = LoadingWinTool::Ins();
    loading.SetProgress(70);
    auto& player = PlayerManager::Ins().PlayerData;
    if (!player.IsFirstCombatComplete) player.IsFirstCombatComplete = 1;
    isBarred_ = !co_await MayEnter();
    if (isBarred_) co_return;
    loading.SetProgress(80);

    SoundManager::Ins().PlayBgm(SoundNameDefine::BackgroundMusic, true);
    SendStoryHeroAway();
    auto& windows = UIManager::Ins();
    windows.ShowWindow<MainTagPresenter>();
    windows.ShowWindow<CityPresenter>();
    windows.ShowWindow<RewardAnimPresenter>();
    ShowDeveloperPanel();
    Tasks.start(ServeRequest());
    Tasks.start(ShowPopViewAsync());
    isOpen_ = true;
    loading.SetProgress(100);
}

// A request is served once, also when its window fails. What has waited for the player takes its place, and the
// tutorial has other plans for him.
eng::Task<> SimScene::ServeRequest() {
    const auto request = std::exchange(eng::ins<CommonConfig>().OpenSimState, OpenSimState::Default);
    const auto& windows = CityRequests::Ins().Open;
    const auto window = windows.find(request);
    if (window == windows.end() || IsPopViewDue()) co_return;
    co_await eng::delay(100);
    if (!GuideManager::Ins().IsLeading()) window->second();
}

// Nobody touches the garden: it lives on with half as many frames, until the next touch or whatever opens.
eng::Task<> SimScene::SpareBattery() {
    if (!eng::App::current().setup().realClock) co_return;  // headless time knows no battery
    constexpr float patience = 5;                           // seconds
    auto& input = eng::ins<eng::Input>();
    const int usual = GameFacade::Ins().Settings.TargetFPS;
    const eng::Defer back{[usual] { eng::App::current().setFps(usual); }};
    while (true) {
        co_await eng::until([&input] { return input.rest > patience && IsInBareCity(); });
        eng::App::current().setFps(usual / 2);
        co_await eng::until([&input] { return input.rest == 0 || !IsInBareCity(); });
        eng::App::current().setFps(usual);
    }
}

void SimScene::CloseTypeLoading() {
    if (!isBarred_) UncoverScreen();
}

void SimScene::OnLoadComplete() {
    if (!isOpen_) return;
    auto& settings = SettingManager::Ins().Data();
    if (settings.IsFirst == 1) settings.IsFirst = 0;
    if (!SceneManager::Ins().HasEnteredSim()) PayTool::Ins().AskForLateOrders();
    CityStay::Ins().Begin();
    Tasks.start(SpareBattery());
    ExitNotice::Ins().ShowInCity();
}

}
