#include "meta/tables/ModeTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(FightDayCfg)
TABLE(FightPastChallengeCfg)
TABLE(FightGroupCfg)
TABLE(FightGroupStageCfg)
TABLE(ArenaLevelCfg)
TABLE(PvPLevelCfg)
TABLE(ActiveDemonCfg)
