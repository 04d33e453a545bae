#pragma once

#include "battle/Define.h"
#include "meta/tables/BackpackTables.h"

namespace DAded {
// The shop for weapons and props of a battle: what it offers, what the player has from it, and which two weapons become
// a better one. No kind of battle opens it yet; whoever does holds one, and pays with the coins of the battle.
class XShopManager {
public:
    using Goods = const XEquipCfg*;
    std::vector<Goods> Locked;              // the player keeps these offers when the others change
    std::vector<int> Weapons;               // XEquipCfg, slot by slot
    eng::OrderedMap<int, int> Props;        // XEquipCfg, how many
    std::vector<int> PropBuyListThisTimes;  // bought, and not worn yet
    int StorageShow{}, StorageReal{};       // coins that are put aside, and those of them that are still to be fetched

    std::vector<Goods> GetRandomGoods(const BaseBattle&, int count, int wave);  // the locked ones, and new ones
    std::vector<Goods> GetGuideEquip(const BaseBattle&, int wave);              // those of a lesson
    Goods GetRandomBoxGoods(const BaseBattle&, int wave) const;                 // null: there is nothing for a box
    bool CheckPropMax(const XEquipCfg&) const;                                  // nobody may have more of it

    void AddAlreadWeapon(BaseBattle&, int id, int slot = -1);  // −1: a new one
    void AddAlreadProp(BaseBattle&, int id, bool now);         // now: he wears it at once
    int RemoveWeapon(int id);                                  // the slot that it had; −1: he has none
    bool WeaponMix(BaseBattle&, int id);                       // false: something for it is missing
    struct Slots {
        int main{-1}, cost{-1};
    };
    Slots CheckCanMixWeapon(int id) const;  // the two that would become one; cost is −1 where there is no second
    static bool IsCanMixByConfig(int id);   // it can become a better one at all
    eng::OrderedMap<int, int> GetAlreadProp() const;  // those that are seen
    std::vector<int> GetAllEquip() const;             // weapons, then props, each as often as he has it
    eng::OrderedMap<int, int> GetAll() const;         // the same, how many of each
    void PickUpStorageCoin() { StorageReal--; }       // one has been fetched
    void UpdateStorageReal() { StorageReal = StorageShow; }

    int IsHasReliveItem() const;  // one that can still bring the player back; 0: none
    void UseReliveItem(int id) { used_[id]++; }
    bool HasFreeTimes(const BaseBattle&) const;
    bool FreeRefresh(const BaseBattle&);  // uses up one of them: first those of the wave
    void BeginWave() { freeOfWave_ = 0; }

private:
    std::vector<Goods> Pool(int wave) const;
    Goods GetRandom(const BaseBattle&, const std::vector<Goods>& pool, const IntRows& types,
                    const IntRows& equipQualities, const IntRows& propQualities) const;
    std::vector<Goods> GetLuckyPreset(const BaseBattle&, int wave, int count);
    eng::OrderedMap<int, int> used_;
    int free_{}, freeOfWave_{}, presetOfWave_{-1};
};
}
