#include "ui/hero/DivineFruitRefineWindow.h"

#include "framework/WindowExample.h"
#include "meta/common/SimTools.h"
#include "meta/hero/FruitMixing.h"
#include "meta/items/RewardTools.h"
#include "ui/common/Bubble.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/PopUpWindow.h"

namespace ZavUroz {

WINDOW(DivineFruitRefine, "DivineFruitRefineWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})
EXAMPLE(DivineFruitRefine, 1000011)

void DivineFruitRefinePresenter::OnCreated() {
    OnTap(*view->sure, [this] { return OnClickSureBtn(); });
    OnTap(*view->notice, [this] { ShowOthers(!view->others->visible); });
    touched_ = eng::ins<eng::ui::Ui>().root().touchBegin.on([this](const eng::ui::Touch& touch) {
        if (touch.node && !touch.node->inside(*view->others) && !touch.node->inside(*view->notice)) ShowOthers(false);
    });
}

void DivineFruitRefinePresenter::RefreshView(int fruit) {
    fruit_ = fruit;
    FillReward(view->panel->get<eng::ui::Component>("exchange/lab_fruit"), RewardTools::GetRewardShowById(fruit, 1));
    view->panel->set("text_content", DescriptionOf(fruit));
    const auto cost = FruitMixing::RefineCost(fruit);
    view->sure->set("free", cost.empty());
    for (const auto& [item, count] : cost)
        ShowPrice(view->sure->get<eng::ui::Component>("price"), item, count, PriceStyle::HeldOfPrice);
}

void DivineFruitRefinePresenter::ShowOthers(bool isShown) {
    view->others->visible = isShown;
    if (!isShown) return;
    view->others->get<eng::ui::List>("list").setItems(
        FruitMixing::RefineResults(fruit_),
        [](eng::ui::Component& line, int other) { line.set("title", DescriptionOf(other)); });
    PlaceBubble(*view->others, view->notice->toRoot({view->notice->width / 2, 0}));
}

// Deaf until the new pear has been seen: whoever taps twice would exchange it, too.
eng::Task<> DivineFruitRefinePresenter::OnClickSureBtn() {
    for (const auto& [item, count] : FruitMixing::RefineCost(fruit_))
        if (SimTools::SubResCheck(item, count) > 0) {
            SimTools::Refuse("Tips_item_error_1");
            co_return;
        }
    const int other = FruitMixing::Refine(fruit_);
    if (!other) co_return;
    RefreshView(other);
    auto& change = view->content->transition("changed");
    change.play();
    co_await change.finished();
}

}
