#include "app/Launcher.h"

#include "app/GameManager.h"
#include "data/HotFixManager.h"
#include "data/LocalDataManager.h"
#include "data/Prompts.h"
#include "data/sdk/SDKHandler.h"
#include "data/sdk/TASDK.h"
#include "data/ServerDataManager.h"
#include "data/TableManager.h"
#include "engine/device/device.h"
#include "engine/device/sim_sdk.h"
#include "framework/SceneManager.h"
#include "framework/TesselLog.h"
#include "framework/UIManager.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/VersionManager.h"
#include "meta/shop/DailyPacks.h"
#include "meta/shop/DiamondShop.h"
#include "meta/shop/LimitedOffers.h"
#include "meta/shop/MonthCardTool.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ShopTables.h"
#include "meta/tasks/SevenDays.h"
#include "ui/battle/XScene.h"
#include "ui/city/CityStay.h"
#include "ui/city/LoadingWindow.h"
#include "ui/city/SimScene.h"
#include "ui/city/VersionUpdateWindow.h"
#include "ui/common/ConnectWindows.h"

#include <cmath>
#include <fmt/format.h>

using namespace Tessel;
using Tessel::Scripts::Modules::HotFix::HotFixManager;
using Tessel::Scripts::Modules::HotFix::UserDataStatus;
using Tessel::SDK::SDKHandler;

namespace MainGame {
namespace {

constexpr float deviceIdSeconds = 10;
constexpr const char* lastDeviceId = "LAST_DEVID";

// Preferences can get lost. The cloud still knows this device by the id that lies beside the save.
void RecallDevice() {
    const std::string& known = *LocalDataManager::Ins().Flag().DeviceId;
    if (!known.empty() && eng::ins<eng::Prefs>().text(lastDeviceId).empty()) eng::ins<eng::Device>().rename(known);
}

// The device SDK may never answer. The device then keeps the id that it had, or its own.
eng::Task<std::string> DeviceId() {
    auto& prefs = eng::ins<eng::Prefs>();
    eng::log(eng::Level::Log, "Waiting for the device's id");
    const auto id = co_await eng::withTimeout(SDK::OrbikG::RUVURA::Ins().GetDeviceId(), deviceIdSeconds);
    if (id && !id->empty()) prefs.set(lastDeviceId, *id);
    co_return prefs.text(lastDeviceId, eng::ins<eng::Device>().id);
}

// The simulated store takes what the game says that a thing costs.
double PriceOf(std::string_view product) {
    const auto& prices = TableManager::Ins().Rows<ZavUroz::MoneyTemplateCfg>();
    const auto row = std::ranges::find(prices, product, &ZavUroz::MoneyTemplateCfg::GoogleID);
    return row == prices.end() ? 0 : std::round(row->Price * 100) / 100.;
}

// Testers play as somebody else.
void UseTestAccount() {
    auto& game = GameFacade::Ins();
    const auto& prefs = eng::ins<eng::Prefs>();
    const std::string uid = prefs.text("GM_TEST_USERID");
    if (game.Settings.APIEnvironment != Service::APIEnvironment::QA || uid.empty()) return;
    game.UID = uid;
    game.DevID = prefs.text("GM_TEST_DEVID", game.DevID);
}

}

Launcher::Launcher() {
    const auto& settings = GameFacade::Ins().Settings;
    HotFixManager::Ins().ForgetOtherVersions();
    eng::App::current().setFps(settings.TargetFPS);
    TesselLog::SetShown(settings.IsShowLog);
    auto& config = eng::ins<ZavUroz::CommonConfig>();
    config.GMOrderEnable = settings.IsOpenGM;
    if (settings.IsUseInitLanguage) config.InitLanguage = int(settings.Language);

    eng::make<LocalDataManager>();
    eng::make<ServerDataManager>();
    SDKHandler::Ins();
    eng::ins<eng::SimSdk>().priceOf = PriceOf;
    eng::make<UIManager>();
    eng::make<SceneManager>();
    eng::make<ZavUroz::CityStay>();
    LanguageManager::Ins();
    ConnectWindows();
    ZavUroz::LoadingWinTool::Ins().Start();
    tasks_.start(Boot());
}

eng::Task<> Launcher::Boot() {
    ZavUroz::LoadingWinTool::Ins().SetProgress(55);
    while (true) {
        const auto state = LocalDataManager::Ins().TryOpen();
        if (state == LocalDataManager::State::Open) break;
        const bool isInUse = state == LocalDataManager::State::InUse;
        TesselLog::LogError(isInUse ? "another game plays with this folder" : "there is no room to save anything");
        co_await Prompts::Ins().Notice(isInUse ? "Save_In_Use" : "Save_No_Room");
        if (isInUse) co_return eng::App::current().quit();
    }
    if (!co_await VersionManager::CheckVersion()) co_return SDKHandler::ShowUpdateDialog();
    co_await LogIn();
    co_await ReadStartConfig();
    for (Save save; (save = co_await LoadSave()) != Save::Ready;) {
        if (save == Save::TooOldGame)
            co_await UIManager::Ins().ShowWindowAsync<ZavUroz::VersionUpdatePresenter>();
        else
            co_await Prompts::Ins().NetworkPrompt();
    }
    eng::log(eng::Level::Log, fmt::format("{} plays on {}", GameFacade::Ins().UID, GameFacade::Ins().DevID));
    co_await StartManagers();
    OpenFirstScene();
}

eng::Task<> Launcher::LogIn() {
    auto& game = GameFacade::Ins();
    if (game.Settings.SimulationOnEditor && eng::ins<eng::Device>().kind == eng::DeviceKind::Desktop) {
        const auto& prefs = eng::ins<eng::Prefs>();
        game.UID = prefs.text("GAME_SETTING_USERID", "abc");
        game.DevID = prefs.text("GAME_SETTING_DEVID", "abc023");
        co_return;
    }
    RecallDevice();
    co_await SDKHandler::Ins().InitVXSDK();
    game.UID = SDKHandler::Ins().UID();
    game.DevID = co_await DeviceId();
}

// The game also starts without it, but not when the server has no use for this version any more.
eng::Task<> Launcher::ReadStartConfig() {
    try {
        co_await HotFixManager::Ins().UpdateSysInitConfigAndHotFix();
    } catch (const Service::ServerException&) {
        eng::log(eng::Level::Warning, "SysInit request failed");
    }
    // What was shown so far, a prompt say, has read tables that may be older than these.
    eng::drop<LanguageManager>();
    eng::drop<DataManager>();
    eng::drop<TableManager>();
    LanguageManager::Ins();
    if (HotFixManager::Ins().IsNeedUpdate())
        co_await UIManager::Ins().ShowWindowAsync<ZavUroz::VersionUpdatePresenter>();
}

// What is stored here and the cloud lacks is sent once, to its owner; then the cloud's copy takes its place. When the
// server orders a reload, somebody has changed that copy for this player, and nothing is sent over it.
eng::Task<Launcher::Save> Launcher::LoadSave() {
    UseTestAccount();
    const auto& settings = GameFacade::Ins().Settings;
    auto& cloud = ServerDataManager::Ins();
    cloud.SetServerUrl(settings.Server().Host, settings.Server().CipherKey);
    auto& saves = LocalDataManager::Ins();

    const bool isOrdered = HotFixManager::Ins().GetUserDataStatus() == UserDataStatus::Reload;
    const bool isAsked = isOrdered || eng::ins<eng::Prefs>().text("GAME_SETTING_LOAD_SERVER") == "true";
    const std::string& uid = GameFacade::Ins().UID;
    const std::string owner = *saves.Flag().Owner;
    const bool isOthers = !owner.empty() && owner != uid;
    if (isAsked || saves.NeedsCloudCopy() || isOthers) {
        const auto failure = [&uid](const ServerDataManager::Loaded& answer) {
            eng::log(eng::Level::Warning, fmt::format("ErrCode:{} LoadData from server UID:{}", answer.code, uid));
            return answer.IsTooOld() ? Save::TooOldGame : Save::NoAnswer;
        };
        if (saves.CheckSaving() && (isOthers || !isOrdered))
            if (const auto sent = co_await cloud.SendStored(owner.empty() ? uid : owner); !sent.ok)
                co_return failure(sent);
        if (!saves.GiveWay()) co_return Save::NoAnswer;
        if (isOthers) saves.MoveAside();
        // Now, and not with the copy: after a death in between, whoever logs in next would take that for his own.
        saves.Flag().Owner = uid;
        if (!saves.CheckSave()) co_return Save::NoAnswer;
        if (const auto loaded = co_await cloud.LoadData(); !loaded.ok) co_return failure(loaded);
    }
    saves.SetAppVer(settings.AppVer);
    auto& flag = saves.Flag();
    if (flag.IsLoading == 1) flag.IsLoading = 0;
    if (*flag.Owner != uid) flag.Owner = uid;
    if (const auto& device = eng::ins<eng::Device>().id; *flag.DeviceId != device) flag.DeviceId = device;
    saves.CheckSave();
    co_return Save::Ready;
}

eng::Task<> Launcher::StartManagers() {
    const auto clock = co_await ServerDataManager::Ins().GetServerTime();
    if (clock.ok) ZavUroz::TimeManager::Ins().SetSeconds(clock.seconds);
    eng::make<GameManager>().StartGame();
    RegisterDiamondShop();
    ZavUroz::RegisterDailyPacks();
    ZavUroz::SevenDays::Register();
    ZavUroz::MonthCardTool::Register();
    ZavUroz::RegisterOffers();

    auto& saves = LocalDataManager::Ins();
    saves.SetEnabled(true);
    if (saves.CheckSaving()) ServerDataManager::Ins().SaveAllToServer();
    TASDK::Ins().OnRefresh([](TASDK::PlayerState& player) {
        auto& ledger = ZavUroz::SimDataManager::Ins();
        player.level = PlayerManager::Ins().GetLv();
        player.gold = ledger.GetResItemNum(ZavUroz::ItemId::Gold);
        player.dia = ledger.GetResItemNum(ZavUroz::ItemId::Diamond);
        player.frid = HotFixManager::Ins().FriendId();
    });
}

void Launcher::OpenFirstScene() {
    if (PlayerManager::Ins().PlayerData.IsFirstCombatComplete)
        return SceneManager::Ins().LoadScene<ZavUroz::SimScene>();
    TASDK::Ins().Track(ta::TiliConsume{.tili_consume_num = 5, .tili_comsume_way = 1});
    SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::Main, 1);
}

}
