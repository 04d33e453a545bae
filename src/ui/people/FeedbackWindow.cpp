#include "ui/people/FeedbackWindow.h"

#include "data/LocalDataManager.h"
#include "data/Prompts.h"
#include "data/sdk/TAParams.h"
#include "data/sdk/TASDK.h"
#include "data/services/FeedbackService.h"
#include "framework/GameFacade.h"
#include "framework/UIManager.h"
#include "meta/common/GameConfig.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/CommunityData.h"
#include "meta/player/Define.h"
#include "meta/player/RedDot.h"
#include "ui/settings/SettingsWindow.h"

namespace ZavUroz {

WINDOW(Feedback, "FeedbackWin", UILayer::PopWin, CacheTime::Once)

namespace {

CommunityData& Community() { return LocalDataManager::Ins().GetData<CommunityData>(); }

}

void FeedbackPresenter::OnOpened() {
    stars_ = 0;
    view->message->text.clear();
    view->address->text.clear();
    view->award->visible = !Community().HasSubmitFeedback;
    view->award->set({{"gift/icon", RewardTools::GetRewardShowById(ItemId::Diamond).Icon},
                      {"gift/title", GameConfig::Community::FeedbackAward}});
    OnTap(*view->submit, [this] { return Submit(); });
    ShowStars();
}

void FeedbackPresenter::ShowStars() {
    constexpr int most = 5;
    view->stars->setCount(most, [this](eng::ui::Component& star, int place) {
        star.set("lit", place < stars_);
        star.click.set([this, place] {
            stars_ = place + 1;
            ShowStars();
        });
    });
}

eng::Task<> FeedbackPresenter::Submit() {
    constexpr int least = 15;  // letters
    const std::string message = view->message->text, address = view->address->text;
    if (message == "#73" && eng::ins<CommonConfig>().GMOrderEnable) {
        GameFacade::Ins().IsDebug = true;
        co_return eng::log(eng::Level::Log, "Start Debug...");
    }
    if (!stars_) co_return SimTools::Refuse("MailBoxscoretips");
    if (view->message->length() < least) co_return SimTools::Refuse("connect_us_6");
    try {
        const auto cover = Prompts::Ins().Cover();
        co_await Main::Module::Services::FeedbackService::Ins().Report(message, address);
    } catch (const Service::ServerException&) {
        co_return SimTools::Refuse("Tips_network_error_1");
    } catch (const std::exception& failure) {
        eng::log(eng::Level::Warning, failure.what());
        co_return SimTools::Refuse("NETWORK_PROMPT_NET_ERROR");
    }
    Thank();
    auto& analytics = TASDK::Ins();
    analytics.Track(ta::ConnetUs{.connect_us = message, .connect_email = address});
    analytics.Track(ta::ScoreType{.score_type = stars_});
    view->message->text.clear();
    SimTools::ShowStringTipHud("connect_us_7");
}

void FeedbackPresenter::Thank() {
    if (Community().HasSubmitFeedback) return;
    Community().HasSubmitFeedback = 1;
    const auto from = view->award->toRoot({view->award->width / 2, view->award->height / 2});
    view->award->visible = false;
    SimDataManager::Ins().Add(ItemId::Diamond, GameConfig::Community::FeedbackAward,
                              {.reason = Reason::FeedbackReward, .fly = true, .from = {from.x, from.y, 0}});
    if (auto* settings = UIManager::Ins().GetWindow<SettingsPresenter>()) settings->RefreshWays();
    RedDots::Ins().Renew();
}

}
