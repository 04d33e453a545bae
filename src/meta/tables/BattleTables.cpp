#include "data/TableReader.h"
#include "meta/tables/BackpackTables.h"
#include "meta/tables/LevelTables.h"
#include "meta/tables/ModeTables.h"
#include "meta/tables/SkillTables.h"

using namespace ZavUroz;

TABLE(SkillCfg)
TABLE(SkillListCfg)
TABLE(SkillConditionCfg)
TABLE(XBuffCfg)
TABLE(EffectCfg)
TABLE(AttributeCfg)

TABLE(XMonsterCfg)
TABLE(XWaveCfg)
TABLE(XLevelCfg)
TABLE(XMapCfg)
TABLE(MapTitleCfg)
TABLE(FightLvCfg)

TABLE(FightDayCfg)
TABLE(FightPastChallengeCfg)
TABLE(FightGroupCfg)
TABLE(FightGroupStageCfg)
TABLE(ArenaLevelCfg)
TABLE(PvPLevelCfg)
TABLE(ActiveDemonCfg)

TABLE(HeroFightCfg)
TABLE(SpecialItemCfg)
TABLE(XEquipCfg)
TABLE(XEquipSynthesisCfg)
TABLE(WeaponCfg)
