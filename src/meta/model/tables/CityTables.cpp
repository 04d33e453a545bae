#include "data/TableReader.h"
#include "meta/model/tables/CommonTables.h"
#include "meta/model/tables/GrowthTables.h"
#include "meta/model/tables/HeroTables.h"
#include "meta/model/tables/ItemTables.h"
#include "meta/model/tables/TextTables.h"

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
