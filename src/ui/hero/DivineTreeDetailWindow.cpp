#include "ui/hero/DivineTreeDetailWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/common/Displays.h"
#include "meta/common/SimTools.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/FruitMixing.h"
#include "meta/items/RewardTools.h"
#include "meta/player/RedDot.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/SkillTables.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/Text.h"
#include "ui/hero/DivineFruitDetailWindow.h"
#include "ui/hero/DivineTreeWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(DivineTreeDetail, "DivineTreeDetailWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})

namespace {

enum Tab { Pears, Tree };

// Tasks that ask for pears lead to a tree, and from there he comes back to the orchard.
const Listed way{CityEntry{.System = PlayerSystemUnlock::DivineTree, .Open = [] {
                               if (GoTo(EMainBtnTag::DivineTree))
                                   UIManager::Ins().ShowWindow<DivineTreeDetailPresenter>();
                           }}};

std::string CardText(int card) {
    const auto* row = TableManager::Ins().Row<SkillListCfg>(card);
    return row ? DAded::XCommonTools::CardText(*row) : "";
}

// What was new on this tree has been seen.
void LookAt(int tree) {
    for (auto& [cid, fruit] : DivineTreeManager::Ins().Data.Fruits.Edit())
        if (const auto* row = TableManager::Ins().Find<DivineTreeFruitCfg>(cid); row && row->TreeID == tree)
            fruit.New = false;
}

int CountOf(const ItemCounts& fruits) {
    int sum = 0;
    for (const auto& [fruit, count] : fruits) sum += count;
    return sum;
}

}

void DivineTreeDetailPresenter::OnCreated() {
    OnTap(*view->mix, [this] { return OnClickMixBtn(); });
    touched_ = eng::ins<eng::ui::Ui>().root().touchBegin.on([this](const eng::ui::Touch& touch) { OnTouch(touch); });
}

void DivineTreeDetailPresenter::OnOpened() {
    const auto& trees = *DivineTreeManager::Ins().Data.Trees;
    if (trees.empty()) return Close();
    OnOpened(trees.begin()->key);
}

void DivineTreeDetailPresenter::OnOpened(int tree) {
    view->tabs.Show({Text("DivineTree_02"), Text("DivineTree_01")}, [this](int tab) { OnTabClick(tab); });
    view->tabs.SetIcon(Pears, "Common/fruit_1000001");
    view->tabs.SetIcon(Tree, "Common/tree");
    view->tabs.Again = [this] { OnTabClick(view->tabs.Chosen()); };
    SetCurrentTree(tree);
    changed_ = RedDots::Ins().Changed.on([this] { RefreshView(); });  // pears may come while he is here
}

void DivineTreeDetailPresenter::OnClosed() {
    changed_ = {};
    LookAt(std::exchange(tree_, 0));
    RedDots::Ins().Renew();
}

void DivineTreeDetailPresenter::SetCurrentTree(int tree) {
    if (const int before = std::exchange(tree_, tree)) LookAt(before);
    RefreshView();
}

// Whoever goes to the pears has seen that there are new ones. Which these are, the list still shows.
void DivineTreeDetailPresenter::OnTabClick(int tab) {
    view->paper->set("tab", tab);
    if (tab != Pears || !tree_) return;
    LookAt(tree_);
    ShowFruitTabDot();
}

// A touch elsewhere closes what is said of a pear, and does what it always does. Spare ones show themselves.
void DivineTreeDetailPresenter::OnTouch(const eng::ui::Touch& touch) {
    auto* pear = UIManager::Ins().GetWindow<DivineFruitDetailPresenter>();
    if (pear && touch.node && !touch.node->inside(pear->View()) && !touch.node->inside(*view->fruits)) pear->Close();
}

void DivineTreeDetailPresenter::RefreshView() {
    if (!UIManager::Ins().GetWindow<DivineFruitDetailPresenter>()) selected_ = 0;
    ShowWays();
    ShowTree();
    ShowFruits();
    ShowFruitTabDot();
}

void DivineTreeDetailPresenter::ShowFruitTabDot() {
    const auto dot = DivineTreeManager::Ins().GetTreeRedDotType(tree_);
    view->tabs.SetRedDot(Pears, dot != ERedDotType::Hide, dot == ERedDotType::New);
}

// An arrow leads to the next tree, and calls for all that stand on its side.
void DivineTreeDetailPresenter::ShowWays() {
    std::vector<int> all;
    for (const auto& [cid, tree] : *DivineTreeManager::Ins().Data.Trees) all.push_back(cid);
    const auto own = std::ranges::find(all, tree_);
    const auto show = [this](eng::ui::Button& arrow, const std::vector<int>& trees) {  // the nearest first
        arrow.visible = !trees.empty();
        if (trees.empty()) return;
        const auto has = [&trees](ERedDotType dot) {
            return std::ranges::any_of(
                trees, [dot](int tree) { return DivineTreeManager::Ins().GetTreeRedDotType(tree) == dot; });
        };
        const bool calls = has(ERedDotType::Reddot);
        arrow.get("reddot").visible = calls || has(ERedDotType::New);
        arrow.set("reddot/isNew", !calls);
        OnTap(arrow, [this, next = trees.front()] { SetCurrentTree(next); });
    };
    show(*view->left, {std::make_reverse_iterator(own), all.rend()});
    show(*view->right, {own + 1, all.end()});
}

void DivineTreeDetailPresenter::ShowTree() {
    const auto* row = TableManager::Ins().Row<DivineTreeCfg>(tree_);
    if (!row) return;
    view->content->set("name/title", Text(row->TreeName));
    std::vector<const DivineTreeFruitCfg*> places;
    for (int position = 0; position < DivineTree::Positions; position++) {
        const auto* fruit = places.emplace_back(DivineTreeManager::Ins().GetFruitAt(tree_, position));
        auto& place = view->tree->get<eng::ui::Component>(fmt::format("crown/fruit{}", position));
        ShowPlace(place, fruit);
        place.touchable = fruit;
        if (fruit) OnTap(place, [this, fruit] { ShowFruit(fruit->ID, true); });
    }
    view->hanging->setItems(places, ShowHanging);
    view->skills->setCount(int(row->SkillUnlock.size()), [row, places](eng::ui::Component& cell, int index) {
        const auto place = std::size_t(index);
        const int least = row->SkillUnlock[place].at(0), needed = row->SkillUnlock[place].at(1);
        const auto isGood = [least](const auto* fruit) { return fruit && fruit->Quality >= least; };
        const int count = int(std::ranges::count_if(places, isGood));
        cell.set({{"quality", least},
                  {"awake", count >= needed},
                  {"text", place < row->SkillID.size() ? CardText(row->SkillID[place].at(0)) : ""},
                  {"icon", place < row->SkillUnlockIcon.size() ? PathDF::Common + row->SkillUnlockIcon[place] : ""},
                  {"number", fmt::format("{}/{}", count, needed)}});
    });
}

void DivineTreeDetailPresenter::ShowFruits() {
    const auto& trees = DivineTreeManager::Ins();
    view->mix->get("reddot").visible = trees.CheckMix(tree_);
    view->mix->grey = !trees.CheckMix(tree_, 0);
    const auto fruits = trees.GetFruitItems(tree_);
    view->paper->set("empty", fruits.empty());
    view->fruits->setItems(fruits, [this](eng::ui::Component& cell, const FruitItem& fruit) {
        auto show = RewardTools::GetRewardShowById(fruit.Cid, fruit.ShowNum);
        show.ShowMask = fruit.IsAttach;  // one more hangs on the tree
        show.Selected = fruit.Cid == selected_;
        FillReward(cell, show);
        cell.set("red_dot", fruit.RedDot);
        OnTap(cell, [this, cid = fruit.Cid] { ShowFruit(cid, false); });
    });
}

// A second touch closes what is said of a spare one.
void DivineTreeDetailPresenter::ShowFruit(int cid, bool isOnTree) {
    auto* pear = UIManager::Ins().GetWindow<DivineFruitDetailPresenter>();
    if (pear && !isOnTree && cid == selected_) return pear->Close();
    selected_ = isOnTree ? 0 : cid;
    if (auto& fruits = DivineTreeManager::Ins().Data.Fruits; selected_ && fruits->find(cid)->New)
        fruits.Edit()[cid].New = false;  // now it has been seen
    if (pear)
        pear->RefreshView(cid, isOnTree);
    else
        UIManager::Ins().ShowWindow<DivineFruitDetailPresenter>(cid, isOnTree);
    RefreshView();
}

eng::Task<> DivineTreeDetailPresenter::OnClickMixBtn() {
    const auto plan = FruitMixing::PlanMix(tree_);
    if (plan.Made.empty()) {
        SimTools::Refuse("DivineTree_19");
        co_return;
    }
    const auto question = eng::fill(Text("DivineTree_Mix_Ask"), CountOf(plan.Used), CountOf(plan.Made));
    const auto answer = co_await ShowConfirmDialog(Text("DivineTree_Mix"), question,
                                                   RewardTools::CommonItemDict2RewardShowList(plan.Used));
    if (!answer.Confirmed || !FruitMixing::Mix(plan)) co_return;
    RedDots::Ins().Renew();
    Displays::Ins().AfterSave([made = plan.Made] {
        if (const auto& show = Displays::Ins().Rewards) show(RewardTools::CommonItemDict2RewardShowList(made), {}, "");
    });
}

}
