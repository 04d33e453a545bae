#include "ui/challenges/SweepPopWindow.h"

#include "framework/WindowExample.h"
#include "meta/common/TimeManager.h"

namespace ZavUroz {

WINDOW(SweepPop, "SweepPopWin", UILayer::PopWin, CacheTime::Once)
EXAMPLE(SweepPop, std::string("Sweep through as far as your best run of the week: 95 points and its rewards."),
        std::function<void()>(), std::function<void()>())

void SweepPopPresenter::OnOpened(std::string text, std::function<void()> sweep, std::function<void()> fight) {
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] { Close(); });  // the week may be over
    view->content->set("act_com/des_text", text);
    const auto choose = [this](const std::function<void()>& choice) {
        Close();
        if (choice) choice();
    };
    OnTap(*view->sweep, [choose, sweep] { choose(sweep); });
    OnTap(*view->fight, [choose, fight] { choose(fight); });
}

}
