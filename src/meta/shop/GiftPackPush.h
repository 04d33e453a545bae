#pragma once

#include "data/DataBlock.h"
#include "engine/task.h"

namespace ZavUroz {

enum class GiftPackType { MainCityLevel = 1, CombatClear, CombatFailCount, GetEquip, GetPet };  // TimeGiftPackCfg.Type

class GiftPackPushData : public DataBlock {
public:
    GiftPackPushData() : DataBlock("GifPackPush_DB", 1) {}
    Prop<eng::OrderedMap<int, std::int64_t>> PushPackDict{this, "PushPackDict"};       // since then; 0: until seen
    Prop<std::vector<int>> InvalidPackList{this, "InvalidPackList"};                   // bought or run out: never again
    Prop<eng::OrderedMap<int, int>> CombatFailCountDict{this, "CombatFailCountDict"};  // by campaign level
    Prop<eng::OrderedMap<int, std::vector<int>>> EquipPartQualityDict{this, "EquipPartQualityDict"};
    Prop<eng::OrderedMap<int, std::vector<int>>> PetTypeQualityDict{this, "PetTypeQualityDict"};

private:
    bool OnCompatible(const eng::Json& stored, int oldVer) override;
};

// Packs that are offered for some hours after something has happened: TimeGiftPackCfg.
namespace GiftPackPush {

void OnCombatClear(int level);  // won for the first time
void OnCombatFail(int level);
void OnMainCityUpgrade(int level);
void OnGetEquip(int part, int quality);
void OnGetPet(int type, int quality);

std::int64_t EndOf(int pack);     // Unix seconds; 0: it is not on offer
std::vector<int> GetPushPacks();  // on offer, and not shown since the game was started
void AddShowedPack(int pack);     // he sees it
eng::Task<bool> Buy(int pack, int box);

void Register();  // deliveries

}
}
