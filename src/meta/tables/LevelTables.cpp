#include "meta/tables/LevelTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(XMonsterCfg)
TABLE(XWaveCfg)
TABLE(XLevelCfg)
TABLE(XMapCfg)
TABLE(MapTitleCfg)
TABLE(FightLvCfg)
