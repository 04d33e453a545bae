#include "ui/common/TipHudWindow.h"

#include "data/sdk/TAParams.h"
#include "data/sdk/TASDK.h"
#include "meta/common/Records.h"

namespace ZavUroz {
namespace {

constexpr float usualSeconds = 2, risesTo = 260;

}

WINDOW(TipHud, "TipHudWin", UILayer::RewardWin, CacheTime::Max)

void TipHudPresenter::AddShowContent(const Tip& tip) {
    auto& around = *view->content;
    eng::ui::Component* button;
    if (idle_.empty()) {
        button = eng::ins<eng::ui::Ui>().create("ui://TipHudWin/Button_Tip");
        around.add(*button);
    } else {
        button = idle_.front();
        idle_.erase(idle_.begin());
        around.setIndex(*button, around.count());
    }
    view->tasks.start(Rise(*button, tip));
    if (!tip.LanguageId.empty()) TASDK::Ins().Track(ta::TipsTriggerSet{.tips_function = tip.LanguageId});
}

eng::Task<> TipHudPresenter::Rise(eng::ui::Component& button, Tip tip) {
    const float seconds = tip.Time > 0 ? tip.Time : usualSeconds;
    button.set({{"state", tip.IsReward}, {"isLong", false}, {"title", tip.Content}});
    button.settle();
    if (button.width > view->content->width) {
        button.set("isLong", true);
        button.settle();
    }
    button.x = (view->content->width - button.width) / 2;
    button.y = view->first->y;
    button.alpha = 1;
    button.visible = true;
    eng::tween(button, seconds, [&button](float part) {
        button.alpha = std::min(1.f, (1 - part) * 8);  // fades at the end of its way
    }).ease(eng::Ease::Linear);
    {
        const eng::Defer rest{[this, &button] {  // also when the window closes first
            button.visible = false;
            idle_.push_back(&button);
        }};
        co_await eng::moveTo(button, {button.x, risesTo}, seconds).finished();
    }
    if (tip.Callback) tip.Callback();
}

}
