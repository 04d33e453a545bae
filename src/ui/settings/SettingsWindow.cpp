#include "ui/settings/SettingsWindow.h"

#include "data/HotFixManager.h"
#include "data/LocalDataManager.h"
#include "data/sdk/RUVURA.h"
#include "data/sdk/TAParams.h"
#include "data/sdk/TASDK.h"
#include "engine/device/device.h"
#include "framework/TesselLog.h"
#include "framework/UIManager.h"
#include "meta/common/Displays.h"
#include "meta/common/SimTools.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/player/CommunityData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SettingManager.h"
#include "meta/shop/Goods.h"
#include "meta/tables/DataManager.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/Moves.h"

#include <fmt/format.h>

namespace ZavUroz {
using Scripts::Modules::HotFix::HotFixManager;

WINDOW(Settings, "SettingsWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})

namespace {

enum ShareState { NotShared = 1, Waiting, Rewarded };

// Buttons that open another window
constexpr struct {
    const char* button;
    const char* window;
    bool isHideable;  // the server may ask to hide it
} ways[] = {{"btn_lang", "SetLanguage", false},
            {"btn_code", "GiftCode", true},
            {"btn_envelope", "Feedback", true},
            {"btn_announcement", "Announcement", true},
            {"btn_version_preview", "VersionPreview", true}};

bool HasNews() { return PlayerManager::Ins().CanReceiveAnnouncementReward(); }
bool HasPreview() { return PlayerManager::Ins().CanReceiveVersionPreviewReward(); }
bool HasShareReward() {
    const auto& settings = SettingManager::Ins();
    return settings.GetShareFacebookState() != Rewarded || settings.GetShareDiscardState() != Rewarded;
}
bool CanWrite() { return PlayerManager::Ins().GetLv() >= GameConfig::RewardLv::Email; }
bool HasNeverWritten() { return CanWrite() && !LocalDataManager::Ins().GetData<CommunityData>().HasSubmitFeedback; }

const Listed entry{CityEntry{.System = PlayerSystemUnlock::Setting, .Side = ECityListType::RightTop, .Open = [] {
                                 UIManager::Ins().ShowWindow<SettingsPresenter>();
                             }}};
const Listed dot{RedDot{PlayerSystemUnlock::Setting, [] {  // a gift can be had
                            return HasShareReward() || (!HotFixManager::Ins().IsNeedSnrw() &&
                                                        (HasNews() || HasPreview() || HasNeverWritten()));
                        }}};

}

// The two places where players of the game meet.
struct SettingsPresenter::Community {
    const char *button, *reward;
    GlobalConfig address;
    std::size_t drop;  // of ShareReward
    const char *name, *reason;
    Prop<std::vector<int>> SettingData::*firstVisit;
    Prop<bool> SettingData::*isRewarded;
    int (SettingManager::*state)() const;
};
const SettingsPresenter::Community SettingsPresenter::communities[] = {
    {"action/facebook_btn", "action/face_reward", GlobalConfig::FacebookUrl, 0, "facebook", Reason::ShareFacebookReward,
     &SettingData::FirstShareFacebookData, &SettingData::IsGetShareFacebookReward,
     &SettingManager::GetShareFacebookState},
    {"action/discard_btn", "action/dis_reward", GlobalConfig::DiscordUrl, 1, "discord", Reason::ShareDiscardReward,
     &SettingData::FirstShareDiscardData, &SettingData::IsGetShareDiscardReward,
     &SettingManager::GetShareDiscardState}};

void SettingsPresenter::OnCreated() {
    auto& settings = SettingManager::Ins();
    OnTap(view->panel->get("btn_music"), [&settings, this] {
        settings.SetBgmActive(!settings.GetBgmActive());
        RefreshSwitches();
    });
    OnTap(view->panel->get("btn_audio"), [&settings, this] {
        settings.SetEftActive(!settings.GetEftActive());
        RefreshSwitches();
    });
    for (const auto& way : ways) {
        auto& button = view->panel->get(way.button);
        button.visible = !way.isHideable || !HotFixManager::Ins().IsNeedSnrw();
        OnTap(button, [&way] { UIManager::Ins().ShowWindowWithName(way.window); });
    }
    OnTap(view->panel->get("btn_account"), OpenAccountCenter);

    for (auto [button, sheet] : {std::pair{"btn_share", &*view->share}, std::pair{"btn_gameSetting", &*view->game}}) {
        OnTap(view->panel->get(button), [sheet] { OpenSheet(*sheet); });
        for (const char* way : {"mask", "action/btn_close"})
            OnTap(sheet->get(way), [sheet] { sheet->visible = false; });
    }
    for (const auto& community : communities) {
        OnTap(view->share->get(community.button), [this, &community] { OpenPage(community); });
        auto& cell = view->share->get<eng::ui::Component>(community.reward);
        OnTap(cell, [this, &community, &cell] { TakeReward(community, cell); });
    }
}

void SettingsPresenter::OnOpened() {
    const auto& game = GameFacade::Ins();
    view->content->set(
        {{"ActMain/text_uid", game.UID.empty() ? "" : "UID:" + game.UID},
         {"ActMain/text_version", fmt::format("{}{}-{}", LanguageManager::Ins().GetString("setting_version_info"),
                                              game.Settings.AppVer, HotFixManager::Ins().HotFixVersion())}});
    RefreshSwitches();
    RefreshWays();
    RefreshShareView();
    auto& merges = SettingManager::Ins().Data().BagAutoMixState;
    auto& choice = view->game->pages("action/autoState");
    choice.set(merges);
    choice.changed.set([&merges](int page) { merges = page; });
}

void SettingsPresenter::RefreshWays() {
    view->panel->set({{"btn_announcement/status", HasNews()},
                      {"btn_version_preview/status", HasPreview()},
                      {"btn_envelope/status", HasNeverWritten()}});
    view->panel->get("btn_envelope").visible = CanWrite() && !HotFixManager::Ins().IsNeedSnrw();
}

void SettingsPresenter::RefreshSwitches() {
    const auto& settings = SettingManager::Ins();
    view->panel->set({{"btn_music/select", !settings.GetBgmActive()}, {"btn_audio/select", !settings.GetEftActive()}});
}

void SettingsPresenter::RefreshShareView() {
    bool isWaiting = false;
    const auto& settings = SettingManager::Ins();
    for (const auto& community : communities) {
        const int state = (settings.*community.state)();
        isWaiting = isWaiting || state != Rewarded;
        view->share->set(fmt::format("{}/reddot", community.button), state == NotShared);
        auto rewards = RewardTools::RollDrop(DataManager::GlobalCfgs(GlobalConfig::ShareReward).Int(community.drop));
        if (rewards.items.empty()) continue;
        const auto& [id, count] = *rewards.items.begin();
        auto show = RewardTools::GetRewardShowById(id, count);
        show.ShowMask = state == Rewarded;
        show.RedDot = state == Waiting;
        FillReward(view->share->get<eng::ui::Component>(community.reward), show);
    }
    view->panel->set("btn_share/status", isWaiting);
}

void SettingsPresenter::OpenPage(const Community& community) {
    auto& data = SettingManager::Ins().Data();
    data.*community.firstVisit = CommonTools::Date2TimeList(CommonTools::GetUtcTimeStamp());
    const std::string address = DataManager::GlobalCfgs(community.address).Text();
    auto& device = eng::ins<eng::Device>();
    device.openUrl(address);
    device.copyText(address);
    RefreshShareView();
    TASDK::Ins().Track(ta::Share{.share_way = community.name});
}

void SettingsPresenter::TakeReward(const Community& community, eng::ui::Component& cell) {
    auto& settings = SettingManager::Ins();
    const int drop = DataManager::GlobalCfgs(GlobalConfig::ShareReward).Int(community.drop);
    ShowRewardStruct show;
    show.RewardDic = RewardTools::RollDrop(drop).items;
    switch ((settings.*community.state)()) {
    case Rewarded: return SimTools::RefuseWith(LanguageManager::Ins().GetString("Common_Get_Rewards"));
    case Waiting:
        if (!Goods::CanGiveDrop(drop)) return;  // it waits for its table
        settings.Data().*community.isRewarded = true;
        show.IsAddRwd = true;
        SimTools::ShowReward(show, community.reason);
        RefreshShareView();
        return;
    default:
        if (const auto& explain = Displays::Ins().Explain; explain && !show.RewardDic.empty())
            explain(show.RewardDic.begin()->key, cell.toRoot({cell.width / 2, 0}), {});
    }
}

// Whoever signs in as somebody else, or deletes the account, starts anew.
void SettingsPresenter::OpenAccountCenter() {
    using SDK::SDKStatusCode;
    SDK::OrbikG::RUVURA::Ins().ShowAccountCenter([](const auto& answer) {
        if (answer.Status == SDKStatusCode::Failure)
            return TesselLog::Log(answer.Error ? answer.Error->Error : "the account centre failed");
        if (answer.Status == SDKStatusCode::Success) TesselLog::Log("the account centre tells " + answer.EventStr);
        constexpr std::string_view switches[] = {"EVENT_SWITCH_APPLE", "EVENT_SWITCH_EMAIL", "EVENT_SWITCH_GOOGLE",
                                                 "EVENT_SWITCH_FACEBOOK"};
        const bool isDeleted = answer.EventStr == "EVENT_DELETE_ACCOUNT";
        if (isDeleted || std::ranges::count(switches, answer.EventStr)) {
            auto& player = PlayerManager::Ins();
            eng::App::current().tasks.start(player.Run(player.ChangeAccount(isDeleted)));
        }
    });
}

}
