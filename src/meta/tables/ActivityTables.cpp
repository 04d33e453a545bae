#include "meta/tables/ActivityTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(CheckInComplexCfg)
TABLE(CheckInDayCfg)
TABLE(ActiveCenterCfg)
TABLE(ActiveRankCfg)
TABLE(ActiveSecretTreasureCfg)
TABLE(ActiveSecretTreasureExchangeCfg)
TABLE(ActiveTaskCfg)
TABLE(ActiveTemplate02Cfg)
TABLE(ActiveTemplate02_WaveCfg)
TABLE(ActiveTemplate02_WaveRewardCfg)
TABLE(ActivityExchangeCfg)
TABLE(TaskCfg)
TABLE(TaskComplexCfg)
TABLE(TaskMainCfg)
