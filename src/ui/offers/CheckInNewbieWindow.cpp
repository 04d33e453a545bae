#include "ui/offers/CheckInNewbieWindow.h"

#include "meta/activities/CheckIns.h"
#include "meta/settings/SoundManager.h"
#include "ui/common/Cells.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(CheckInNewbie, "CheckInNewbieWin", UILayer::PopWin, CacheTime::Once)

void CheckInNewbiePresenter::OnOpened() {
    OnTap(*view->mask, [this] { Take(); });
    OnTap(view->body->get<eng::ui::Button>("btn_close"), [this] { Close(); });
    RefreshView();
}

void CheckInNewbiePresenter::RefreshView() {
    int number = 0;
    for (const auto& item : CheckIns::GetDays(CheckIns::daily, true)) {
        auto& day = view->body->get<eng::ui::Component>("day" + std::to_string(++number));
        day.set({{"state", item.State}, {"text_day", eng::fill(Text("CHECK_IN_DAY"), number)}});
        if (item.State == CheckInState::CanCheckIn)
            day.click.set([this] { Take(); });
        else if (!item.Rewards.empty())
            ExplainOnTap(day, item.Rewards[0].Id);
        const bool isTold = number == 2 || number == 7;  // in words, beside a picture of its own
        if (!isTold && !item.Rewards.empty()) FillReward(day.get<eng::ui::Component>("reward"), item.Rewards[0]);
    }
}

void CheckInNewbiePresenter::Take() {
    if (!CheckIns::CheckIn(CheckIns::daily, CheckIns::GetDays(CheckIns::daily, true))) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    Close();
}

}
