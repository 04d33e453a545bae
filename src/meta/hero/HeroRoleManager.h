#pragma once

#include "framework/BaseManager.h"
#include "meta/hero/HeroData.h"

#include <array>

namespace ZavUroz {

// The formation: the heroes that the player takes into battle, at eight locations that open one after the other. Each
// hero knows its own location, so there is nothing else to keep.
class HeroRoleManager : public BaseManager<HeroRoleManager> {
public:
    static constexpr int MaxHeroCount = 8;

    HeroRoleManager();
    void Init() override;

    bool EquipHero(HeroUid, int location);  // whoever stands there makes room; false: the location is closed
    void UnloadHero(HeroUid);

    // Finds the hero a location. He replaces a weaker one of his kind, and takes over its level if that is higher.
    enum class Carried { Yes, WithLevel, IsThere, NoRoom };  // IsThere: somebody of his kind, and no weaker
    Carried CarryHero(HeroUid);

    bool CouldSomebodyMoveIn() const;  // a location is free, and nobody of his kind is there

    // Who stands where; null: nobody. Good until the roster changes.
    std::array<const HeroData*, MaxHeroCount> GetAllHeroWithLocation() const;
    const HeroData* GetHeroDataWithCid(HeroCid) const;
    std::vector<int> GetHeroCidAndLvList() const;  // for reports: form, level, form, level…
    bool CheckHasEmptyLocation() const;            // one that is open

    eng::Signal<> Changed;  // who stands there, or in which form; OnHeroChange follows

private:
    eng::Sub announced_;
    bool IsOpen(int location) const;
    bool HasKindOf(HeroUid) const;  // somebody like him is there
};

}
