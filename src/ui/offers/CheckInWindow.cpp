#include "ui/offers/CheckInWindow.h"

#include "framework/UIManager.h"
#include "meta/common/GameConfig.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/city/Arrival.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(CheckIn, "CheckInWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})

namespace {

const Listed entry{CityEntry{.System = PlayerSystemUnlock::CheckIn7, .Side = ECityListType::Right, .Open = [] {
                                 UIManager::Ins().ShowWindow<CheckInPresenter>();
                             }}};

int IsMorning() {
    return eng::ins<CommonConfig>().isGreeted &&
           PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::CheckIn7, nullptr, true) &&
           CheckIns::CanCheckIn(CheckIns::daily);
}
const Listed morning{PopView{.Kind = EnterGamePopView::CheckIn,
                             .Due = IsMorning,
                             .Show = [] { return UIManager::Ins().ShowWindowAsync<CheckInPresenter>(); },
                             .IsOnce = true}};

}

void CheckInPresenter::OnOpened() {
    OnTap(*view->mask, [this] { Take(); });
    OnTap(*view->submit, [this] { Take(); });
    OnTap(*view->close, [this] { Close(); });
    RefreshView();
}

void CheckInPresenter::RefreshView() {
    auto days = days_ = CheckIns::GetDays(CheckIns::daily);
    const bool isDue = CheckIns::CanCheckIn(CheckIns::daily);
    view->submit->set({{"due", isDue}, {"title", Text(isDue ? "CHECK_IN_CHECK" : "CHECK_IN_CHECKED")}});
    view->submit->grey = !isDue;

    // A tap on today's day takes its present, on any other one tells what it is.
    const auto fill = [this](eng::ui::Component& day, const CheckInItem& item, int place) {
        day.set({{"state", item.State}, {"text_day", eng::fill(Text("CHECK_IN_DAY"), place + 1)}});
        const bool isToday = item.State == CheckInState::CanCheckIn;
        if (isToday && !item.Rewards.empty()) view->submit->set("gift", item.Rewards[0].Icon);
        day.click.set([this, isToday] {
            if (isToday) Take();
        });
    };
    const auto show = [](eng::ui::Component& place, const RewardShow& reward, bool isToday) {
        auto& cell = place.get<eng::ui::Component>("cell");
        isToday ? FillReward(cell, reward) : FillGift(cell, reward);
        cell.touchable = !isToday;
    };
    if (days.size() > 6) {
        fill(*view->lastDay, days[6], 6);
        view->lastDay->get<eng::ui::List>("list_reward")
            .setItems(days[6].Rewards,
                      [show, isToday = days[6].State == CheckInState::CanCheckIn](
                          eng::ui::Component& cell, const RewardShow& reward) { show(cell, reward, isToday); });
        days.resize(6);
    }
    view->sixDays->setItems(days, [fill, show](eng::ui::Component& day, const CheckInItem& item, int place) {
        fill(day, item, place);
        if (!item.Rewards.empty())
            show(day.get<eng::ui::Component>("prop"), item.Rewards[0], item.State == CheckInState::CanCheckIn);
    });
}

void CheckInPresenter::Take() {
    if (!CheckIns::CheckIn(CheckIns::daily, days_)) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    Close();
}

}
