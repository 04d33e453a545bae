#include "data/TableReader.h"
#include "meta/tables/CommonTables.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/TextTables.h"

using namespace ZavUroz;

TABLE(HeroCfg)
TABLE(EquipLvCfg)
TABLE(EquipSynthesisCfg)
TABLE(PetCfg)
TABLE(ChipCfg)
TABLE(EquipCfg)

TABLE(DivineTreeCfg)
TABLE(DivineTreeFruitCfg)
TABLE(TechnologyCfg)
TABLE(GardenHeroCfg)

TABLE(ItemsCfg)
TABLE(ItemsGoCfg)
TABLE(QualityIconCfg)
TABLE(PlayerExpCfg)
TABLE(PlayerIconCfg)
TABLE(DropCfg)

TABLE(LanguageCfg)
TABLE(GuideLanguageCfg)
TABLE(TaskLanguageCfg)
TABLE(StoryLanguageCfg)
TABLE(GuideConfigCfg)
TABLE(StoryCfg)
TABLE(StoryPointCfg)

TABLE(SoundTableCfg)
TABLE(RewardPopTableCfg)
TABLE(GlobalCfg)
TABLE(SystemUnlockCfg)
