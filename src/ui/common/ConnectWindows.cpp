#include "ui/common/ConnectWindows.h"

#include "data/Prompts.h"
#include "framework/UIManager.h"
#include "meta/common/Displays.h"
#include "meta/common/Records.h"
#include "meta/common/SimTools.h"
#include "meta/guide/GuideManager.h"
#include "meta/items/Define.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/Define.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/challenges/ChallengeCard.h"
#include "ui/city/ExitNotice.h"
#include "ui/city/SimScene.h"
#include "ui/common/CityEntry.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/ExceptionCatcherWindow.h"
#include "ui/common/GMWindow.h"
#include "ui/common/GuideWindow.h"
#include "ui/common/NetworkPromptWindow.h"
#include "ui/common/PopUpWindow.h"
#include "ui/common/ProsperityUpgradeWindow.h"
#include "ui/common/ResPopWindow.h"
#include "ui/common/RewardAnimWindow.h"
#include "ui/common/RewardPopWindow.h"
#include "ui/common/TipHudWindow.h"
#include "ui/common/WaittingWindow.h"
#include "ui/garden/GardenGainRewardWindow.h"
#include "ui/garden/PlantManagerWindow.h"
#include "ui/hero/SeniorRewardWindow.h"
#include "ui/offers/AdvertisementWindow.h"
#include "ui/offers/GetTicketWindow.h"
#include "ui/shop/ShopPopWindow.h"

using namespace ZavUroz;

void ConnectWindows() {
    auto& windows = UIManager::Ins();
    const auto& settings = GameFacade::Ins().Settings;
    if (settings.IsOpenGM && settings.IsCatchException) ExceptionCatcher::Ins();

    eng::ins<eng::ui::Ui>().currency = GameConfig::Purchase::CurrencySymbol;
    auto& displays = Displays::Ins();
    displays.Rewards = ShowRewardPop;
    displays.Fly = FlyReward;
    displays.ShowTip = [&windows](const Tip& tip) {
        if (auto& button = eng::ins<eng::ui::Ui>().tapped; tip.IsRefusal && button) button->shake();
        if (auto* hud = windows.ShowWindow<TipHudPresenter>()) hud->AddShowContent(tip);  // above all others
    };

    displays.Reveal = [](int id, bool always) { RevealReward(id, always); };
    displays.Explain = ShowPopUp;
    displays.Lack = [&windows](int item, int missing, Displays::Then left) {
        if (item == ItemId::Ticket) return void(windows.ShowWindow<GetTicketPresenter>());
        windows.ShowWindow<ResPopPresenter>(item, missing, std::move(left));
    };
    displays.LevelUp = ShowLevelUp;
    displays.SkippedFilm = []() -> eng::Task<> {
        if (auto* panel = UIManager::Ins().GetWindow<GMPresenter>()) co_await panel->OpenGMSkipAd();
    };
    displays.Boxes = ShowOpenedBoxes;

    auto& garden = GardenDisplays::Ins();
    garden.Pots = [&windows] { windows.ShowWindow<PlantManagerPresenter>(); };
    garden.Gathered = [](Harvest harvest) {
        eng::App::current().tasks.start(UIManager::Ins().ShowInTurn<GardenGainRewardPresenter>(std::move(harvest)));
    };

    auto& prompts = Prompts::Ins();
    prompts.ShowTip = [](const std::string& languageKey) { SimTools::ShowStringTipHud(languageKey); };
    prompts.ShowNetworkPrompt = [&windows] { return windows.ShowWindowAsync<NetworkPromptWinPresenter>(); };
    prompts.ShowNotice = [](const std::string& languageKey) -> eng::Task<> {
        const auto standstill = eng::ins<eng::Time>().pause();  // it may come in the middle of a battle
        co_await ShowConfirmDialog(MainGame::LanguageManager::Ins().GetString("Common_Notice"),
                                   MainGame::LanguageManager::Ins().GetString(languageKey));
    };
    prompts.ShowWaiting = [&windows](bool shown) {
        if (shown)
            windows.ShowWindow<WaittingPresenter>();
        else
            windows.HideWindow<WaittingPresenter>();
    };

    AskBeforeFilms();
    auto& requests = CityRequests::Ins().Open;
    requests.try_emplace(OpenSimState::Hero, [] { GoTo(EMainBtnTag::Hero); });
    requests.try_emplace(OpenSimState::TechWin, [] { GoTo(EMainBtnTag::Tech); });
    requests.try_emplace(OpenSimState::DailyChallenge, [] { EnterChallenge(ChallengeView::FightDay); });
    requests.try_emplace(OpenSimState::PastWars, [] { EnterChallenge(ChallengeView::PastWars); });
    requests.try_emplace(OpenSimState::VirusHome, [] { GoTo(EMainBtnTag::Test); });  // it has no card on the board
    requests.try_emplace(OpenSimState::PPVE, [] { EnterChallenge(ChallengeView::TeamUp); });
    requests.try_emplace(OpenSimState::Arena, [] { EnterChallenge(ChallengeView::Arena); });
    requests.try_emplace(OpenSimState::Devil, [] { ReturnToActivity(EActivityType::ActiveDevil); });
    requests.try_emplace(OpenSimState::Mix, [] { ReturnToActivity(EActivityType::ActiveMix); });
    requests.try_emplace(OpenSimState::PVP, [] { EnterChallenge(ChallengeView::Pvp); });

    ExitNotice::Ins();
    MainGame::GuideManager::Ins().Screen = std::make_unique<GuideWindows>();
}
