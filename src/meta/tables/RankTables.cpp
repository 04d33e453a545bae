#include "meta/tables/RankTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(ArenaChallengeRewardCfg)
TABLE(PvPRankCfg)
TABLE(PvPSeasonCfg)
TABLE(EmailCfg)
