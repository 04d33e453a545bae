#include "ui/campaign/AFKWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/UIManager.h"
#include "meta/common/Looks.h"
#include "meta/common/Times.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/AFKTool.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/LevelTables.h"
#include "ui/campaign/MainLevelPatrolWindow.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
using CommonTools::Time2String;

WINDOW(AFK, "AFKWin", UILayer::PopWin, CacheTime::Once)

namespace {

const Listed entry{CityEntry{.System = PlayerSystemUnlock::AFK, .Side = ECityListType::Right, .Open = [] {
                                 UIManager::Ins().ShowWindow<AFKPresenter>();
                             }}};

constexpr int room = 8;                               // baskets on the shelves
constexpr int betweenBaskets = 60, untilEmpty = 240;  // ms

int Baskets() { return AFKTool::Interval() > 0 ? std::clamp(AFKTool::Limit() / AFKTool::Interval(), 1, room) : 0; }

// A basket stands for one interval. Were there more intervals than places, it would stand for several.
int SecondsOfOne() { return std::max(AFKTool::Limit() / std::max(Baskets(), 1), 1); }
std::int64_t Earned() { return AFKTool::GetSeconds() / std::max(AFKTool::Interval(), 1); }  // intervals
int FullBaskets() { return int(std::min<std::int64_t>(AFKTool::GetSeconds() / SecondsOfOne(), Baskets())); }

std::string TimeText(std::int64_t seconds) { return Time2String(seconds, seconds < 3600 ? 2 : 3); }

}

void AFKPresenter::OnOpened() {
    OnTap(*view->get, [this] { return OnClickGet(); });
    OnTap(*view->quick, [] { UIManager::Ins().ShowWindow<MainLevelPatrolPresenter>(); });
    OnTap(*view->boss, [this] { view->boss->transition("duck").play(); });
    SetBaseReward();
    UpdateRewardList();
    view->tasks.start(CountTime());
}

void AFKPresenter::SetBaseReward() {
    const auto basket = AFKTool::GetCurBaseReward();
    const int anHour = AFKTool::Interval() > 0 ? 3600 / AFKTool::Interval() : 0;
    view->paper->set({{"text_gold/title", fmt::format("{}/h", basket.gold * anHour)},
                      {"text_exp/title", fmt::format("{}/h", basket.exp * anHour)},
                      {"text_exp/icon", "Common/icon_exp"}});
    view->bubble->set("text_limit", eng::fill(Text("patrol_03"), AFKTool::Limit() / 3600));
}

// The level that is to be won next lies behind the hedge, and its last boss looks over it. Once all baskets are full he
// stands on it.
void AFKPresenter::SetStage() {
    auto& tables = TableManager::Ins();
    const int next = SimDataManager::Ins().LevelDB.CurrentLevel;
    if (const auto* chapter = tables.Find<MapTitleCfg>(next)) view->map->url = PathDF::XCommon + chapter->Picture;
    const auto* level = tables.Find<XLevelCfg>(next);
    const auto* boss = level && !level->BossID.empty() ? tables.Row<XMonsterCfg>(level->BossID.back()) : nullptr;
    view->boss->visible = boss;
    if (!boss) return;
    const float size = 130 + 70 * boss->Scale;  // UI units for one of the world
    constexpr float onIt = 0.62f, behindIt = 0.1f;
    auto& figure =
        CommonTools::CreatEffect(*view->figure, PathConfig::GetMonsterPath(boss->MonsterModel), {size, size});
    const bool isOnIt = full_ > 0 && full_ == Baskets();
    figure.at.y = size * (isOnIt ? onIt : behindIt);
    if (auto* body = figure.find("Figure")) body->get<eng::Sprite>()->stands = isOnIt;  // or he would not see over it
}

// ---- Time passes ----

eng::Task<> AFKPresenter::CountTime() {
    while (true) {
        UpdateTime();
        co_await eng::delay(1000, eng::Clock::Real);
    }
}

void AFKPresenter::UpdateTime() {
    const auto seconds = AFKTool::GetSeconds();
    const bool canCollect = AFKTool::CanCollect(), isFilling = seconds < AFKTool::Limit();
    view->get->grey = !canCollect;
    view->paper->set(
        {{"time/text_time1", isFilling},
         {"time/text_time2", isFilling ? Time2String(seconds, 3) : Text("patrol_07")},
         {"btn_get/title", canCollect ? Text("Common_Get") : Time2String(AFKTool::Interval() - seconds, 3)}});
    const int before = full_;
    if (FullBaskets() == before && Earned() == earned_) {
        if (auto* next = view->baskets->item(before)) FillBasket(*next, before);
        return;
    }
    UpdateRewardList();
    if (full_ > before) SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    for (int i = before; i < full_; i++) view->baskets->item(i)->transition("hop").play();
}

void AFKPresenter::UpdateRewardList() {
    rewards_ = AFKTool::GetAFkRewards();
    view->rewards->setItems(rewards_, FillGift);
    full_ = FullBaskets();
    earned_ = Earned();
    const int all = Baskets();
    view->paper->set({{"text_empty", rewards_.empty()}, {"text_full", eng::fill(Text("Baskets_Full"), full_, all)}});
    view->baskets->setCount(all, [this](eng::ui::Component& basket, int place) { FillBasket(basket, place); });
    SetStage();
}

// Gold lies in every basket, and between it what else has been found.
void AFKPresenter::FillBasket(eng::ui::Component& basket, int place) {
    enum class State { Later, Filling, Full };
    constexpr int goods = 3;
    const int one = SecondsOfOne();
    const auto passed = std::clamp<std::int64_t>(AFKTool::GetSeconds() - std::int64_t{place} * one, 0, one);
    const auto state = place < full_ ? State::Full : place == full_ ? State::Filling : State::Later;
    basket.set({{"state", state}, {"bar", double(passed) * 100 / one}, {"bar/text", TimeText(one - passed)}});
    for (int i = 0; i < goods; i++) {
        auto& good = basket.get<eng::ui::Pic>(fmt::format("basket/good{}", i));
        good.visible = state == State::Full || passed * goods > std::int64_t{i} * one;
    }
    if (rewards_.empty()) return;
    const auto& found = rewards_[std::size_t(place) % rewards_.size()];
    if (found.Type == RewardType::Item) basket.set("basket/good2", found.Icon);
}

// ---- They are emptied ----

eng::Task<> AFKPresenter::OnClickGet() {
    if (!AFKTool::CanCollect()) co_return;
    SoundManager::Ins().PlayEft(SoundNameDefine::GetCoins);
    for (int i = 0; i < full_; i++) {
        view->baskets->item(i)->transition("tip").play();
        co_await eng::delay(betweenBaskets, eng::Clock::Real);
    }
    co_await eng::delay(untilEmpty, eng::Clock::Real);
    AFKTool::CollectAFKRewards();
    Close();
}

}
