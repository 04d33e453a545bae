#include "meta/hero/FruitMixing.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/hero/Define.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"

#include <algorithm>

namespace ZavUroz::FruitMixing {
namespace {

std::vector<int> FruitsOf(int tree, int quality, int except = 0) {
    std::vector<int> fruits;
    for (const auto& row : TableManager::Ins().Rows<DivineTreeFruitCfg>())
        if (row.TreeID == tree && row.Quality == quality && row.ID != except) fruits.push_back(row.ID);
    return fruits;
}

int Draw(const std::vector<int>& fruits) {
    return fruits[std::size_t(eng::ins<eng::Random>().number(0, int(fruits.size())))];
}

int FreeOf(int fruit) {
    const auto& trees = DivineTreeManager::Ins();
    const auto* row = TableManager::Ins().Find<DivineTreeFruitCfg>(fruit);
    const auto* tree = row ? trees.GetTreeByCid(row->TreeID) : nullptr;
    const auto* held = trees.GetFruitByCid(fruit);
    return held ? held->Number - (tree && tree->IsFruitAttached(fruit)) : 0;
}

}

Plan PlanMix(int tree) {
    Plan plan;
    for (const auto* recipe : DivineTreeManager::GetMixRecipes()) {
        const auto fruits = DivineTreeManager::Ins().GetFruitItems(tree, recipe->MainCostID);
        const auto better = FruitsOf(tree, recipe->TargetID);
        int free = 0;
        for (const auto& fruit : fruits) free += fruit.ShowNum;
        const int made = better.empty() ? 0 : free / recipe->CostID[0][0];
        int used = made * recipe->CostID[0][0];
        for (const auto& fruit : fruits) {
            const int taken = std::min(used, fruit.ShowNum);
            if (taken) plan.Used[fruit.Cid] += taken;
            used -= taken;
        }
        for (int i = 0; i < made; i++) plan.Made[Draw(better)]++;
    }
    return plan;
}

bool Mix(const Plan& plan) {
    if (plan.Made.empty() ||
        std::ranges::any_of(plan.Used, [](const auto& used) { return FreeOf(used.key) < used.value; }))
        return false;
    auto& trees = DivineTreeManager::Ins();
    for (const auto& [fruit, count] : plan.Used) trees.AddFruit(fruit, -count);
    for (const auto& [fruit, count] : plan.Made) trees.AddFruit(fruit, count);
    eng::ins<eng::Events>().send(EventConfig::OnFruitCompose, OnFruitCompose{plan.Made});
    PlayerManager::Ins().UpdateFruitComposeTimes(plan.Made);
    ta::TreeFruitSynthesis report;
    for (const auto& [fruit, count] : plan.Used) report.tree_fruit_use.push_back(fruit);
    for (const auto& [fruit, count] : plan.Made) report.tree_fruit_get.push_back(fruit);
    TASDK::Ins().Track(report);
    return true;
}

ItemCounts RefineCost(int fruit) {
    ItemCounts cost;
    const auto* row = TableManager::Ins().Find<DivineTreeFruitCfg>(fruit);
    if (row && row->Refine.count) cost[row->Refine.id] = row->Refine.count;
    return cost;
}

std::vector<int> RefineResults(int fruit) {
    const auto* row = TableManager::Ins().Find<DivineTreeFruitCfg>(fruit);
    return row ? FruitsOf(row->TreeID, row->Quality, fruit) : std::vector<int>{};
}

int Refine(int fruit) {
    const auto others = RefineResults(fruit);
    if (others.empty() || FreeOf(fruit) < 1) return 0;
    const auto cost = RefineCost(fruit);
    if (!cost.empty() && !SimDataManager::Ins().Spend(cost, Reason::FruitWashConsume)) return 0;
    const int other = Draw(others);
    DivineTreeManager::Ins().AddFruit(fruit, -1);
    DivineTreeManager::Ins().AddFruit(other, 1);
    LocalDataManager::Ins().CheckSave();  // before he sees it: nobody draws twice for one price
    TASDK::Ins().Track(ta::TreeFruitRefine{.tree_fruit_refine_bef = fruit, .tree_fruit_refine_aft = other});
    return other;
}

}
