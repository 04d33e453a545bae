#include "meta/hero/DivineTreeManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/hero/Define.h"
#include "meta/items/SimDataManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"

#include <algorithm>
#include <fmt/format.h>

namespace ZavUroz {

int DivineTree::PositionOf(int fruit) const {
    for (int position = 0; position < Positions; position++)
        if (const int* hanging = Fruits.find(position); (hanging ? *hanging : 0) == fruit) return position;
    return -1;
}

namespace {

const DivineTreeFruitCfg* FruitRow(int fruit) { return TableManager::Ins().Find<DivineTreeFruitCfg>(fruit); }

}

// New rows of the tables join a save that is older than they are.
DivineTreeManager::DivineTreeManager() : Data(LocalDataManager::Ins().GetData<DivineTreeSystemData>()) {
    for (const auto& row : TableManager::Ins().Rows<DivineTreeCfg>()) {
        if (Data.Trees->has(row.ID)) continue;
        auto& tree = Data.Trees.Edit()[row.ID];
        tree.Cid = row.ID;
        for (int position = 0; position < DivineTree::Positions; position++) tree.Fruits[position] = 0;
    }
    for (const auto& row : TableManager::Ins().Rows<DivineTreeFruitCfg>())
        if (!Data.Fruits->has(row.ID)) Data.Fruits.Edit()[row.ID].Cid = row.ID;

    SimDataManager::Ins().OnKind(RewardType::DivineTreeFruit, [this](int id, int count) { AddFruit(id, count); });
}

void DivineTreeManager::AddFruit(int cid, int num) {
    if (!FruitRow(cid))
        return eng::log(eng::Level::Error, fmt::format("配置表中不存在{}水果 (no such fruit in the table)", cid));
    auto& fruit = Data.Fruits.Edit()[cid];
    fruit.Cid = cid;
    fruit.Number = eng::clampInt(std::max(0.0, double(fruit.Number) + num));
    fruit.New = true;
}

void DivineTreeManager::AttachFruit(int treeCid, int fruit, int position) {
    auto* tree = Data.Trees.Edit().find(treeCid);
    if (!tree || position < 0 || position >= DivineTree::Positions) return;
    const int before = std::exchange(tree->Fruits[position], fruit);
    ta::TreeFruitInsert report{
        .tree_fruit_up_id = fruit, .tree_fruit_down_id = before, .tree_id = treeCid, .tree_fruit = {}};
    for (const auto& [cid, each] : *Data.Trees)
        for (const auto* row : AttachedFruits(each)) report.tree_fruit.push_back({row->ID, cid, row->Quality});
    TASDK::Ins().Track(report);

    for (const int skill : ReachedSkills(*tree)) {
        if (std::ranges::find(tree->UnLockSkillIdxs, skill) != tree->UnLockSkillIdxs.end()) continue;
        tree->UnLockSkillIdxs.push_back(skill);
        TASDK::Ins().Track(ta::TAEvents::TreeSkillActive);
    }
    eng::ins<eng::Events>().send(EventConfig::OnFruitChange);
}

void DivineTreeManager::DetachFruit(int treeCid, int position) {
    auto* tree = Data.Trees.Edit().find(treeCid);
    if (!tree || position < 0 || position >= DivineTree::Positions) return;
    tree->Fruits[position] = 0;
    eng::ins<eng::Events>().send(EventConfig::OnFruitChange);
}

int DivineTreeManager::GetPositionOfKind(int cid) const {
    const auto* row = FruitRow(cid);
    const auto* tree = row ? GetTreeByCid(row->TreeID) : nullptr;
    if (!tree) return -1;
    if (tree->IsFruitAttached(cid)) return tree->PositionOf(cid);
    for (const auto* hanging : AttachedFruits(*tree))
        if (hanging->SkillType == row->SkillType) return tree->PositionOf(hanging->ID);
    return -1;
}

int DivineTreeManager::GetPositionFor(int cid) const {
    const auto* row = FruitRow(cid);
    const auto* tree = row ? GetTreeByCid(row->TreeID) : nullptr;
    if (!tree) return -1;
    const int alike = GetPositionOfKind(cid);
    if (alike == -1) return tree->GetEmptyPos();
    const auto* hanging = FruitRow(*tree->Fruits.find(alike));
    return hanging->Quality < row->Quality ? alike : -1;
}

const DivineTreeFruitCfg* DivineTreeManager::GetFruitAt(int treeCid, int position) const {
    const auto* tree = GetTreeByCid(treeCid);
    const int* fruit = tree ? tree->Fruits.find(position) : nullptr;
    return fruit ? FruitRow(*fruit) : nullptr;
}

std::vector<const DivineTreeFruitCfg*> DivineTreeManager::AttachedFruits(const DivineTree& tree) const {
    std::vector<const DivineTreeFruitCfg*> fruits;
    for (int position = 0; position < DivineTree::Positions; position++)
        if (const auto* row = GetFruitAt(tree.Cid, position)) fruits.push_back(row);
    return fruits;
}

std::vector<FruitItem> DivineTreeManager::GetFruitItems(int treeCid, int quality) const {
    const auto* tree = GetTreeByCid(treeCid);
    if (!tree) return {};
    std::vector<std::pair<std::array<int, 3>, FruitItem>> ranked;
    for (const auto& [cid, fruit] : *Data.Fruits) {
        const auto* row = FruitRow(cid);
        if (!row || row->TreeID != treeCid || (quality != -1 && row->Quality != quality)) continue;
        const bool isAttached = tree->IsFruitAttached(cid);
        const int free = fruit.Number - isAttached;
        if (free <= 0) continue;
        const auto dot = GetPositionFor(cid) != -1 ? ERedDotType::Reddot
                         : fruit.New               ? ERedDotType::New
                                                   : ERedDotType::Hide;
        ranked.push_back({{-row->Quality, -row->SkillType, cid}, {cid, isAttached, free, dot}});
    }
    std::ranges::sort(ranked, {}, [](const auto& entry) { return entry.first; });
    std::vector<FruitItem> items;
    for (const auto& [rank, item] : ranked) items.push_back(item);
    return items;
}

std::vector<std::size_t> DivineTreeManager::ReachedSkills(const DivineTree& tree) const {
    std::vector<std::size_t> reached;
    const auto* row = TableManager::Ins().Find<DivineTreeCfg>(tree.Cid);
    const auto fruits = AttachedFruits(tree);
    for (std::size_t i = 0; row && i < row->SkillUnlock.size(); i++) {
        const auto& unlock = row->SkillUnlock[i];
        if (unlock.size() >= 2 &&
            std::ranges::count_if(fruits, [&](auto* fruit) { return fruit->Quality >= unlock[0]; }) >= unlock[1])
            reached.push_back(i);
    }
    return reached;
}

std::vector<int> DivineTreeManager::GetTreeSkills(int treeCid) const {
    std::vector<int> skills;
    const auto* tree = GetTreeByCid(treeCid);
    const auto* row = TableManager::Ins().Find<DivineTreeCfg>(treeCid);
    if (!tree || !row) return skills;
    for (const auto i : ReachedSkills(*tree))
        if (i < row->SkillID.size()) skills.insert(skills.end(), row->SkillID[i].begin(), row->SkillID[i].end());
    return skills;
}

int DivineTreeManager::GetTreeSkillsNum(int treeCid) const {
    const auto* tree = GetTreeByCid(treeCid);
    return tree ? ReachedSkills(*tree).size() : 0;
}

std::vector<int> DivineTreeManager::GetFruitSkillListIds(int treeCid) const {
    std::vector<int> skills;
    if (const auto* tree = GetTreeByCid(treeCid))
        for (const auto* fruit : AttachedFruits(*tree))
            skills.insert(skills.end(), fruit->SkillID.begin(), fruit->SkillID.end());
    return skills;
}

std::vector<int> DivineTreeManager::GetSkillListIds() const {
    std::vector<int> skills;
    for (const auto& [cid, tree] : *Data.Trees)
        for (const auto& ids : {GetTreeSkills(cid), GetFruitSkillListIds(cid)})
            skills.insert(skills.end(), ids.begin(), ids.end());
    return skills;
}

std::vector<const EquipSynthesisCfg*> DivineTreeManager::GetMixRecipes() {
    std::vector<const EquipSynthesisCfg*> recipes;
    for (const auto& row : TableManager::Ins().Rows<EquipSynthesisCfg>())
        if (row.Type == "Fruit" && !row.CostID.empty() && !row.CostID[0].empty() && row.CostID[0][0] > 0)
            recipes.push_back(&row);
    std::ranges::stable_sort(recipes, {}, &EquipSynthesisCfg::MainCostID);
    return recipes;
}

bool DivineTreeManager::CheckMix(int tree, int spare) const {
    return std::ranges::any_of(GetMixRecipes(), [&](const auto* recipe) {
        int free = 0;
        for (const auto& item : GetFruitItems(tree, recipe->MainCostID)) free += item.ShowNum;
        return free >= recipe->CostID[0][0] + spare;
    });
}

ERedDotType DivineTreeManager::RedDotOf(int treeCid, bool attachedToo) const {
    const auto* tree = GetTreeByCid(treeCid);
    if (!tree) return ERedDotType::Hide;
    if (CheckMix(treeCid)) return ERedDotType::Reddot;
    auto dot = ERedDotType::Hide;
    for (const auto& [cid, fruit] : *Data.Fruits) {
        const auto* row = FruitRow(cid);
        if (!row || row->TreeID != treeCid || fruit.Number == 0) continue;
        if (GetPositionFor(cid) != -1) return ERedDotType::Reddot;
        if (fruit.New && (attachedToo || !tree->IsFruitAttached(cid))) dot = ERedDotType::New;
    }
    return dot;
}

ERedDotType DivineTreeManager::GetTreeRedDotType(int tree) const { return RedDotOf(tree, true); }

ERedDotType DivineTreeManager::GetMainRedDotType() const {
    auto dot = ERedDotType::Hide;
    for (const auto& [cid, tree] : *Data.Trees) {
        const auto own = RedDotOf(cid, false);
        if (own == ERedDotType::Reddot) return own;
        if (own == ERedDotType::New) dot = own;
    }
    return dot;
}

int DivineTreeManager::GetAttachedFruitNumByQuality(int quality) const {
    int count = 0;
    for (const auto& [cid, tree] : *Data.Trees)
        count += std::ranges::count_if(AttachedFruits(tree), [&](auto* fruit) { return fruit->Quality >= quality; });
    return count;
}

int DivineTreeManager::GetActivateTreeNum(int count) const {
    return std::ranges::count_if(*Data.Trees, [&](const auto& tree) { return GetTreeSkillsNum(tree.key) >= count; });
}

}
