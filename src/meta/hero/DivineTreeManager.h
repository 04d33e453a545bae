#pragma once

#include "framework/BaseManager.h"
#include "meta/hero/DivineTree.h"

namespace ZavUroz {
struct DivineTreeFruitCfg;
struct EquipSynthesisCfg;

// The divine trees. Fruits on them bring cards into every battle, and enough good ones awake the cards of the tree.
class DivineTreeManager : public BaseManager<DivineTreeManager> {
public:
    DivineTreeManager();

    DivineTreeSystemData& Data;
    const DivineTree* GetTreeByCid(int tree) const { return Data.Trees->find(tree); }
    const Fruit* GetFruitByCid(int fruit) const { return Data.Fruits->find(fruit); }
    const DivineTreeFruitCfg* GetFruitAt(int tree, int position) const;  // null: nothing hangs there

    void AddFruit(int fruit, int num);                    // below 0: takes some away, no more than there are
    void AttachFruit(int tree, int fruit, int position);  // in place of what hangs there
    void DetachFruit(int tree, int position);

    // Where a fruit would go: in place of a weaker one of its kind, else to the first empty position. -1: nowhere.
    int GetPositionFor(int fruit) const;
    int GetPositionOfKind(int fruit) const;  // where it hangs itself, or one of its kind; -1: nowhere

    std::vector<FruitItem> GetFruitItems(int tree, int quality = -1) const;  // the best first; -1: of all qualities

    // Cards, as rows of the table SkillList
    std::vector<int> GetTreeSkills(int tree) const;
    int GetTreeSkillsNum(int tree) const;
    std::vector<int> GetFruitSkillListIds(int tree) const;
    std::vector<int> GetSkillListIds() const;  // of all trees and their fruits

    static std::vector<const EquipSynthesisCfg*> GetMixRecipes();  // for the plainest fruits first
    bool CheckMix(int tree, int spare = 1) const;  // fruits of one quality are enough for a mix, and so many more
    ERedDotType GetTreeRedDotType(int tree) const;
    ERedDotType GetMainRedDotType() const;

    // For tasks
    int GetAttachedFruitNumByQuality(int quality) const;  // at least this one
    int GetActivateTreeNum(int count) const;              // trees with so many cards of their own

private:
    std::vector<const DivineTreeFruitCfg*> AttachedFruits(const DivineTree&) const;
    std::vector<std::size_t> ReachedSkills(const DivineTree&) const;
    ERedDotType RedDotOf(int tree, bool attachedToo) const;
};

}
