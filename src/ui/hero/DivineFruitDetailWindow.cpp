#include "ui/hero/DivineFruitDetailWindow.h"

#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/common/SimTools.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/items/RewardTools.h"
#include "meta/tables/GrowthTables.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Cells.h"
#include "ui/common/PopUpWindow.h"
#include "ui/common/Text.h"
#include "ui/hero/DivineFruitRefineWindow.h"
#include "ui/hero/DivineTreeWindow.h"

namespace ZavUroz {

WINDOW(DivineFruitDetail, "DivineFruitDetailWin", UILayer::PopWin, CacheTime::Once)
EXAMPLE(DivineFruitDetail, 1000011, false)

void DivineFruitDetailPresenter::OnCreated() {
    OnTap(*view->attach, [this] { OnAttachClick(); });
    OnTap(*view->refine, [this] {
        UIManager::Ins().ShowWindow<DivineFruitRefinePresenter>(fruit_);
        Close();
    });
}

void DivineFruitDetailPresenter::RefreshView(int cid, bool isOnTree) {
    const auto* fruit = TableManager::Ins().Row<DivineTreeFruitCfg>(cid);
    if (!fruit) return Close();
    tree_ = fruit->TreeID;
    fruit_ = cid;
    isOnTree_ = isOnTree;
    auto& panel = *view->panel;
    FillReward(panel.get<eng::ui::Component>("item"), RewardTools::GetRewardShowById(cid, 0));
    panel.set({{"ground", SimTools::GetFloorQualityBgIcon(fruit->Quality)},
               {"title", Text(fruit->FruitName)},
               {"text", DescriptionOf(cid)},
               {"tag/quality", SimTools::GetQualityName(fruit->Quality)}});
    panel.get("helps").visible = !fruit->Influence.empty();
    panel.get<eng::ui::List>("helps/list").setItems(fruit->Influence, [](eng::ui::Component& mark, int whom) {
        constexpr int groups = 100, hero = 3;
        mark.set("type", whom < groups ? whom - 1 : hero);
        if (whom >= groups) mark.set("icon", DAded::XCommonTools::HeroFigure(whom));
    });
    view->attach->set("title", Text(isOnTree ? "DivineTree_Detach" : "DivineTree_Attach"));
    view->refine->visible = !isOnTree && fruit->Refine.id;
    ShowPlaces(false);
}

// `isChoice`: all places are taken by other kinds, and one of them makes room.
void DivineFruitDetailPresenter::ShowPlaces(bool isChoice) {
    view->panel->set("choice", isChoice);
    view->places->setCount(DivineTree::Positions, [this, isChoice](eng::ui::Component& row, int position) {
        ShowHanging(row, DivineTreeManager::Ins().GetFruitAt(tree_, position));
        row.set("isChoice", isChoice);
        OnTap(row, [this, position] { Attach(position); });
    });
}

void DivineFruitDetailPresenter::OnAttachClick() {
    auto& trees = DivineTreeManager::Ins();
    const auto& tree = *trees.GetTreeByCid(tree_);
    if (isOnTree_) {
        trees.DetachFruit(tree_, tree.PositionOf(fruit_));
        return Close();
    }
    const int position = trees.GetPositionFor(fruit_), alike = trees.GetPositionOfKind(fruit_);
    if (position != -1) return Attach(position);
    if (alike == -1) return ShowPlaces(true);
    view->places->item(alike)->transition("flash").play();
    SimTools::Refuse(tree.IsFruitAttached(fruit_) ? "DivineTree_17" : "DivineTree_18");
}

void DivineFruitDetailPresenter::Attach(int position) {
    DivineTreeManager::Ins().AttachFruit(tree_, fruit_, position);
    Close();
}

}
