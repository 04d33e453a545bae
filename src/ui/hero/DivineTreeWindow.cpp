#include "ui/hero/DivineTreeWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/player/RedDot.h"
#include "meta/tables/GrowthTables.h"
#include "ui/common/CityEntry.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/PopUpWindow.h"
#include "ui/common/Text.h"
#include "ui/hero/DivineTreeDetailWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(DivineTree, "DivineTreeWin", UILayer::BaseWin, CacheTime::Once)

static const Listed treeDot{RedDot{PlayerSystemUnlock::DivineTree,
                                   [] { return DivineTreeManager::Ins().GetMainRedDotType() == ERedDotType::Reddot; },
                                   [] { return DivineTreeManager::Ins().GetMainRedDotType() == ERedDotType::New; }}};

void ShowPlace(eng::ui::Component& place, const DivineTreeFruitCfg* fruit) {
    place.set("quality", fruit ? fruit->Quality : 0);
    if (fruit) place.set("icon", PathDF::Common + fruit->FruitIcon);
}

void ShowHanging(eng::ui::Component& row, const DivineTreeFruitCfg* fruit) {
    ShowPlace(row, fruit);
    row.set("title", fruit ? DescriptionOf(fruit->ID) : Text("DivineTree_10"));
}

void DivineTreePresenter::OnCreated() {
    OnTap(*view->back, [] { GoTo(EMainBtnTag::Combat); });
    ShowRulesOnTap(*view->rules, Text("DivineTree_24"));
}

void DivineTreePresenter::OnOpened() {
    const int count = int(DivineTreeManager::Ins().Data.Trees->size());
    view->trees->setCount(count, [count](eng::ui::Component& tree, int) { tree.set("many", count > 1); });
    RefreshView();
    changed_ = RedDots::Ins().Changed.on([this] { RefreshView(); });
}

// Not by filling the list again: the trees go on swaying.
void DivineTreePresenter::RefreshView() {
    const auto& trees = DivineTreeManager::Ins();
    for (int index = 0; const auto& [cid, data] : *trees.Data.Trees) {
        auto& tree = *view->trees->item(index++);
        const auto* row = TableManager::Ins().Row<DivineTreeCfg>(cid);
        tree.set({{"name/title", row ? Text(row->TreeName) : ""}, {"reddot", trees.GetTreeRedDotType(cid)}});
        for (int position = 0; position < DivineTree::Positions; position++) {
            const auto* fruit = trees.GetFruitAt(cid, position);
            auto& place = tree.get<eng::ui::Component>(fmt::format("tree/crown/fruit{}", position));
            ShowPlace(place, fruit);
            place.visible = fruit;
            tree.set(fmt::format("stars/star{}/quality", position), fruit ? fruit->Quality : 0);
        }
        OnTap(tree, [cid] { UIManager::Ins().ShowWindow<DivineTreeDetailPresenter>(cid); });
    }
}

}
