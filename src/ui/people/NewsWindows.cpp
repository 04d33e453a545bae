#include "ui/people/NewsWindows.h"

#include "framework/UIManager.h"
#include "meta/common/Displays.h"
#include "meta/common/Numbers.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/Goods.h"
#include "meta/tables/DataManager.h"
#include "ui/common/Cells.h"
#include "ui/common/Text.h"
#include "ui/settings/SettingsWindow.h"

namespace ZavUroz {

WINDOW(Announcement, "AnnouncementWin", UILayer::RewardWin, CacheTime::Once, {.waitsForOpen = 1})
WINDOW(VersionPreview, "AnnouncementWin", UILayer::RewardWin, CacheTime::Once, {.waitsForOpen = 1})

struct NewsPresenter::News {
    const char *title, *subtitle;
    std::vector<const char*> text;
    const char* giftTitle;
    GlobalConfig gift;
    bool (*isDue)();      // the gift of this version has not been taken
    bool (*isOffered)();  // who began with this version has no news to read
    Prop<std::string> PlayerDB::*taken;
};

AnnouncementPresenter::AnnouncementPresenter()
    : NewsPresenter([]() -> const News& {
          static const News news{"Notice_title",
                                 "Notice_tips",
                                 {"Notice_text_Google"},
                                 "Notice_reward1",
                                 GlobalConfig::VersionUpdateRewards,
                                 [] { return PlayerManager::Ins().CanReceiveAnnouncementReward(); },
                                 [] {
                                     PlayerManager::Ins().CanReceiveAnnouncementReward();  // notes a first version
                                     return PlayerManager::Ins().PlayerData.NewPlayerVersion !=
                                            CommonTools::GetMajorMinor();
                                 },
                                 &PlayerDB::AnnouncementRewardVersion};
          return news;
      }()) {}

VersionPreviewPresenter::VersionPreviewPresenter()
    : NewsPresenter([]() -> const News& {
          static const News news{"settingname_10",
                                 "settingname_10",
                                 {"settingname_10_Google", "settingname_10_Text"},
                                 "settingname_10_Reward",
                                 GlobalConfig::VersionPreviewRewards,
                                 [] { return PlayerManager::Ins().CanReceiveVersionPreviewReward(); },
                                 [] { return true; },
                                 &PlayerDB::VersionPreviewRewardVersion};
          return news;
      }()) {}

void NewsPresenter::OnOpened() {
    isRead_ = false;  // each time anew
    view->text->scroll->moveTo({});
    std::string text;
    for (const char* part : news_.text) text += Text(part);
    view->panel->set({{"title/title", Text(news_.title)},
                      {"text_announcement", Text(news_.subtitle)},
                      {"sheet/com_text/text_des", text},
                      {"gift/text_reward_title", Text(news_.giftTitle)}});
    view->panel->get("text_announcement").visible = news_.subtitle != std::string_view(news_.title);
    OnTap(*view->receive, [this] { Receive(); });
    RefreshView();
    view->tasks.start(Read());
}

void NewsPresenter::OnClosed() {
    if (auto* settings = UIManager::Ins().GetWindow<SettingsPresenter>()) settings->RefreshWays();
    RedDots::Ins().Renew();
}

// A text that fits is read at once.
eng::Task<> NewsPresenter::Read() {
    co_await eng::nextFrame();
    co_await eng::until([this] { return view->text->scroll->atEnd(); });
    isRead_ = true;
    RefreshView();
}

NewsPresenter::State NewsPresenter::GiftState() const {
    if (!news_.isDue()) return Received;
    return isRead_ ? CanReceive : NeedsReading;
}

std::vector<IdAndCount> NewsPresenter::Gift() const {
    std::vector<IdAndCount> gift;
    if (!news_.isOffered()) return gift;
    for (const auto& reward : DataManager::GlobalCfgs(news_.gift).IntRows())
        if (reward.size() > 1) gift.push_back({reward[0], reward[1]});
    return gift;
}

void NewsPresenter::RefreshView() {
    std::vector<RewardShow> shows;
    for (const auto& [item, count] : Gift()) {
        shows.push_back(RewardTools::GetRewardShowById(item, count));
        shows.back().Selected = GiftState() == Received;
    }
    view->panel->set({{"reward", !shows.empty()}, {"reward_state", GiftState()}});
    view->rewards->setItems(shows, FillReward);
}

void NewsPresenter::Receive() {
    if (GiftState() != CanReceive) return;
    const auto show = Goods::GiveAtOnce(Gift(), Reason::NewsReceive);
    if (!show) return;
    PlayerManager::Ins().PlayerData.*news_.taken = CommonTools::GetMajorMinor();
    Displays::Ins().AfterSave(*show);
    RefreshView();
}

}
