#include "ui/hero/DivineTreeWindow.h"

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
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/PopUpWindow.h"
#include "ui/common/Text.h"
#include "ui/hero/DivineFruitRefineWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(DivineTree, "DivineTreeWin", UILayer::BaseWin, CacheTime::Once)

namespace {

const Listed treeDot{RedDot{PlayerSystemUnlock::DivineTree,
                            [] { return DivineTreeManager::Ins().GetMainRedDotType() == ERedDotType::Reddot; },
                            [] { return DivineTreeManager::Ins().GetMainRedDotType() == ERedDotType::New; }}};

std::string CardText(int card) {
    const auto* row = TableManager::Ins().Row<SkillListCfg>(card);
    return row ? DAded::XCommonTools::CardText(*row) : "";
}

// What was new on this tree has been seen.
void LookAt(int tree) {
    for (auto& [cid, fruit] : DivineTreeManager::Ins().Data.Fruits.Edit())
        if (const auto* row = TableManager::Ins().Find<DivineTreeFruitCfg>(cid); row && row->TreeID == tree)
            fruit.New = false;
    RedDots::Ins().Renew();
}

const DivineTreeFruitCfg* HangingOn(int tree, int position) {
    const int* fruit = DivineTreeManager::Ins().GetTreeByCid(tree)->Fruits.find(position);
    return fruit ? TableManager::Ins().Find<DivineTreeFruitCfg>(*fruit) : nullptr;
}

void ShowPlace(eng::ui::Component& place, const DivineTreeFruitCfg* hanging) {
    place.set("quality", hanging ? hanging->Quality : 0);
    if (hanging) place.set("icon", PathDF::Common + hanging->FruitIcon);
}

int CountOf(const ItemCounts& fruits) {
    int sum = 0;
    for (const auto& [fruit, count] : fruits) sum += count;
    return sum;
}

}

void DivineTreePresenter::OnCreated() {
    OnTap(*view->back, [] { GoTo(EMainBtnTag::Combat); });
    OnTap(*view->mix, [this] { return OnClickMixBtn(); });
    ShowRulesOnTap(view->content->get("btn_rules"), Text("DivineTree_24"));
    OnTap(view->detail->get("box/btn_attach"), [this] { OnAttachClick(); });
    OnTap(view->detail->get("box/btn_refine"), [this] {
        UIManager::Ins().ShowWindow<DivineFruitRefinePresenter>(fruit_);
        CloseFruit();
    });
    OnTap(view->detail->get("box/btn_close"), [this] { CloseFruit(); });
    touched_ = eng::ins<eng::ui::Ui>().root().touchBegin.on([this](const eng::ui::Touch& touch) { OnTouch(touch); });
}

void DivineTreePresenter::OnOpened() {
    const auto& trees = *DivineTreeManager::Ins().Data.Trees;
    if (trees.empty()) return Close();
    SetCurrentTree(trees.begin()->key);
    changed_ = RedDots::Ins().Changed.on([this] { RefreshView(); });  // pears may come while he is here
}

void DivineTreePresenter::OnClosed() {
    changed_ = {};
    LookAt(tree_);
}

void DivineTreePresenter::SetCurrentTree(int tree) {
    if (const int before = std::exchange(tree_, tree)) LookAt(before);
    CloseFruit();
}

// A touch elsewhere closes what is said of a pear, and does what it always does. Spare ones show themselves.
void DivineTreePresenter::OnTouch(const eng::ui::Touch& touch) {
    const auto meets = [&touch](const eng::ui::Node& part) { return touch.node && touch.node->inside(part); };
    if (!view->detail->visible) return;
    if (!meets(*view->detail) && !meets(*view->fruits)) CloseFruit();
}

void DivineTreePresenter::CloseFruit() {
    fruit_ = 0;
    view->detail->visible = false;
    RefreshView();
}

void DivineTreePresenter::RefreshView() {
    const auto& trees = DivineTreeManager::Ins();
    ShowWays();
    ShowTree();
    view->mix->get("reddot").visible = trees.CheckMix(tree_);
    view->mix->grey = !trees.CheckMix(tree_, 0);
    const auto fruits = trees.GetFruitItems(tree_);
    view->content->get("empty").visible = fruits.empty();
    view->fruits->setItems(fruits, [this](eng::ui::Component& cell, const FruitItem& fruit) {
        auto show = RewardTools::GetRewardShowById(fruit.Cid, fruit.ShowNum);
        show.ShowMask = fruit.IsAttach;  // one more hangs on the tree
        show.Selected = fruit.Cid == fruit_ && !isOnTree_;
        FillReward(cell, show);
        cell.set("red_dot", fruit.RedDot);
        OnTap(cell, [this, cid = fruit.Cid] { OnFruitClick(cid); });
    });
}

// An arrow leads to the next tree, and calls for all that stand on its side.
void DivineTreePresenter::ShowWays() {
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

void DivineTreePresenter::ShowTree() {
    const auto* row = TableManager::Ins().Row<DivineTreeCfg>(tree_);
    if (!row) return;
    view->content->set("name/title", Text(row->TreeName));
    std::vector<int> qualities;
    for (int position = 0; position < DivineTree::Positions; position++) {
        const auto* hanging = HangingOn(tree_, position);
        auto& place = view->tree->get<eng::ui::Component>(fmt::format("fruit{}", position));
        ShowPlace(place, hanging);
        place.touchable = hanging;
        if (!hanging) continue;
        qualities.push_back(hanging->Quality);
        OnTap(place, [this, cid = hanging->ID] { ShowFruit(cid, true); });
    }
    view->skills->setCount(int(row->SkillUnlock.size()), [row, qualities](eng::ui::Component& cell, int index) {
        const auto place = std::size_t(index);
        const int least = row->SkillUnlock[place].at(0), needed = row->SkillUnlock[place].at(1);
        const int count = int(std::ranges::count_if(qualities, [least](int quality) { return quality >= least; }));
        cell.set({{"quality", least},
                  {"awake", count >= needed},
                  {"text", place < row->SkillID.size() ? CardText(row->SkillID[place].at(0)) : ""},
                  {"icon", place < row->SkillUnlockIcon.size() ? PathDF::Common + row->SkillUnlockIcon[place] : ""},
                  {"number", fmt::format("{}/{}", count, needed)}});
    });
}

void DivineTreePresenter::OnFruitClick(int cid) {
    if (cid == fruit_ && !isOnTree_) return CloseFruit();
    if (auto& fruits = DivineTreeManager::Ins().Data.Fruits; fruits->find(cid)->New) {  // now it has been seen
        fruits.Edit()[cid].New = false;
        RedDots::Ins().Renew();
    }
    ShowFruit(cid);
}

void DivineTreePresenter::ShowFruit(int cid, bool isOnTree) {
    const auto* fruit = TableManager::Ins().Row<DivineTreeFruitCfg>(cid);
    if (!fruit) return;
    fruit_ = cid;
    isOnTree_ = isOnTree;
    view->detail->visible = true;
    RefreshView();
    auto& box = *view->box;
    FillReward(box.get<eng::ui::Component>("item"), RewardTools::GetRewardShowById(cid, 0));
    box.set({{"ground", SimTools::GetFloorQualityBgIcon(fruit->Quality)},
             {"title", Text(fruit->FruitName)},
             {"text", DescriptionOf(cid)},
             {"tag/quality", SimTools::GetQualityName(fruit->Quality)},
             {"btn_attach/title", Text(isOnTree ? "DivineTree_Detach" : "DivineTree_Attach")}});
    box.get("helps").visible = !fruit->Influence.empty();
    box.get<eng::ui::List>("helps/list").setItems(fruit->Influence, [](eng::ui::Component& mark, int whom) {
        constexpr int groups = 100, hero = 3;
        mark.set("type", whom < groups ? whom - 1 : hero);
        if (whom >= groups) mark.set("icon", DAded::XCommonTools::HeroFigure(whom));
    });
    box.get("btn_refine").visible = !isOnTree && fruit->Refine.id;
    ShowHanging();
    if (isOnTree) view->detail->transition("open").play();
}

// `isChoice`: all places are taken by other kinds, and one of them makes room.
void DivineTreePresenter::ShowHanging(bool isChoice) {
    view->detail->set("choice", isChoice);
    view->hanging->setCount(DivineTree::Positions, [this, isChoice](eng::ui::Component& row, int position) {
        const auto* hanging = HangingOn(tree_, position);
        ShowPlace(row, hanging);
        row.set({{"title", hanging ? DescriptionOf(hanging->ID) : Text("DivineTree_10")}, {"isChoice", isChoice}});
        OnTap(row, [this, position] { Attach(fruit_, position); });
    });
}

void DivineTreePresenter::OnAttachClick() {
    auto& trees = DivineTreeManager::Ins();
    const auto& tree = *trees.GetTreeByCid(tree_);
    if (!isOnTree_) {
        const int position = trees.GetPositionFor(fruit_), alike = trees.GetPositionOfKind(fruit_);
        if (position != -1) return Attach(fruit_, position);
        if (alike == -1) return ShowHanging(true);
        view->hanging->item(alike)->transition("flash").play();
        return SimTools::Refuse(tree.IsFruitAttached(fruit_) ? "DivineTree_17" : "DivineTree_18");
    }
    trees.DetachFruit(tree_, tree.PositionOf(fruit_));
    CloseFruit();
}

void DivineTreePresenter::Attach(int fruit, int position) {
    DivineTreeManager::Ins().AttachFruit(tree_, fruit, position);
    CloseFruit();
}

eng::Task<> DivineTreePresenter::OnClickMixBtn() {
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
