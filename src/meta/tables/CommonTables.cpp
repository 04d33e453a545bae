#include "meta/tables/CommonTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(SoundTableCfg)
TABLE(RewardPopTableCfg)
TABLE(GlobalCfg)
TABLE(SystemUnlockCfg)
