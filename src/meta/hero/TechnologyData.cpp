#include "meta/hero/TechnologyData.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/hero/Define.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/GrowthTables.h"

namespace ZavUroz {
namespace {

enum ValueType { HeroSize = 1, Wall = 2, SkillCard = 100 };

}

bool TechnologyData::CheckCanUnlock(int id) const {
    const auto* tech = TableManager::Ins().Find<TechnologyCfg>(id);
    return tech && SimDataManager::Ins().GetResItemNum(tech->Resource.id) >= tech->Resource.count &&
           PlayerManager::Ins().GetLv() >= tech->UnlockLevel;
}

bool TechnologyData::UnlockTech(int id) {
    if (!IsNext(id) || !CheckCanUnlock(id)) return false;
    const auto* tech = TableManager::Ins().Row<TechnologyCfg>(id);
    if (!SimDataManager::Ins().Spend(tech->Resource.id, tech->Resource.count, Reason::TechnologyUnlock)) return false;
    (tech->Type == 1 ? UnLockNormalTechs : UnLockSpecialTechs).Edit()[id] = true;
    UpdateAttr();
    TASDK::Ins().Track(ta::TalentUpgrade{.talent_id = id});
    TASDK::Ins().Track(ta::TechnologyUpgrade{.technology_id = id});
    eng::ins<eng::Events>().send(EventConfig::OnPowerUpgrade);
    return true;
}

int TechnologyData::Next(const eng::OrderedMap<int, bool>& unlocked, int type) {
    auto& tables = TableManager::Ins();
    int last = 0;
    for (const auto& [id, isUnlocked] : unlocked) last = std::max(last, id);
    if (last) return tables.Find<TechnologyCfg>(last + 1) ? last + 1 : -1;
    for (const auto& tech : tables.Rows<TechnologyCfg>())
        if (tech.Sequence == 1 && tech.Type == type) return tech.ID;
    return -1;
}

void TechnologyData::UpdateAttr() {
    eng::OrderedMap<int, HeroSizeTechStruct> sizes;
    IntRows wall;
    Ints cards;
    for (const auto* unlocked : {&*UnLockNormalTechs, &*UnLockSpecialTechs}) {
        for (const auto& [id, isUnlocked] : *unlocked) {
            const auto* tech = TableManager::Ins().Row<TechnologyCfg>(id);
            if (!tech) continue;
            for (const auto& row : tech->ValueParam) {
                if (tech->ValueType == HeroSize) {
                    auto& size = sizes[row.at(0)];
                    size.GridNumb = row[0];
                    size.AttrValues.emplace_back(row.begin() + 1, row.end());
                }
                if (tech->ValueType == Wall) wall.push_back(row);
            }
            if (tech->ValueType == SkillCard) cards.push_back(tech->ValueParam.at(0).at(0));
        }
    }
    HeroSizeValues = std::move(sizes);
    WallAttr = std::move(wall);
    SkillListIds = std::move(cards);
}

}
