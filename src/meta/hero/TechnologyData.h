#pragma once

#include "data/DataBlock.h"
#include "meta/tables/Cells.h"

namespace ZavUroz {

// What technologies add to the heroes of one size.
struct HeroSizeTechStruct {
    int GridNumb{};
    IntRows AttrValues;  // [attribute, value]
};
FIELDS(HeroSizeTechStruct, GridNumb, AttrValues)

// The technologies that the player has unlocked, those of a kind one after the other, and what they add up to.
class TechnologyData : public DataBlock {
public:
    TechnologyData() : DataBlock("Technology_DB") {}

    Prop<eng::OrderedMap<int, HeroSizeTechStruct>> HeroSizeValues{this, "HeroSizeValues"};  // by HeroCfg.GridNumb
    Prop<IntRows> WallAttr{this, "WallAttr"};                                               // [attribute, value]
    Prop<Ints> SkillListIds{this, "SkillListIds"};                                          // cards for battles
    Prop<eng::OrderedMap<int, bool>> UnLockNormalTechs{this, "UnLockNormalTechs"};
    Prop<eng::OrderedMap<int, bool>> UnLockSpecialTechs{this, "UnLockSpecialTechs"};

    bool IsUnlocked(int id) const { return UnLockNormalTechs->has(id) || UnLockSpecialTechs->has(id); }
    bool IsNext(int id) const { return id == GetNormalReddotId() || id == GetSpecialReddotId(); }
    bool CheckCanUnlock(int id) const;  // it can be paid, and the player's level is high enough
    bool UnlockTech(int id);            // pays for it; false: nothing has happened
    int GetNormalReddotId() const { return Next(UnLockNormalTechs, 1); }  // the next one; −1: there is none
    int GetSpecialReddotId() const { return Next(UnLockSpecialTechs, 2); }
    bool HasCanUnLockNormalTech() const { return CheckCanUnlock(GetNormalReddotId()); }
    bool HasCanUnLockSpecialTech() const { return CheckCanUnlock(GetSpecialReddotId()); }

    void UpdateAttr();  // adds up anew what the unlocked ones give

private:
    static int Next(const eng::OrderedMap<int, bool>& unlocked, int type);
};

}
