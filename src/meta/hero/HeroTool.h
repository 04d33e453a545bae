#pragma once

#include "meta/city/Define.h"
#include "meta/common/Records.h"
#include "meta/hero/AttrType.h"
#include "meta/hero/HeroData.h"

// What a hero is worth and what it costs to raise, and when the hero button of the city calls for attention.
namespace ZavUroz::HeroTool {

std::vector<KFValue> GetAttributeAfterCalLv(const HeroCfg&, int lv);
struct HpAndAtk {
    int hp{}, atk{};
};
HpAndAtk GetHpAndAtk(const HeroCfg&, int lv);

std::string GetModelPath(const HeroData&);  // the object file of its form; "": it has none

std::optional<ItemCounts> GetHeroCost(const HeroCfg&, int lv);  // of the level after this one, if there is one
bool CheckHeroCanUpgrade(const HeroData&);                      // allowed, and the items are there
ItemCounts GetHeroUpgradeResource(const HeroData&);             // all that its levels have cost

bool CheckHeroReddot(const HeroData&);  // the formation would be better with this hero
bool HasHigherQuality();                // so it would with any of those outside it
bool HasCanUpgradeHero();               // of the formation
BtnState CheckHeroBtnState();

}
