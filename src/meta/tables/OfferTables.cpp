#include "data/TableReader.h"
#include "meta/tables/ActivityTables.h"
#include "meta/tables/RankTables.h"
#include "meta/tables/ShopTables.h"

using namespace ZavUroz;

TABLE(MoneyTemplateCfg)
TABLE(ShopBoxCfg)
TABLE(ShopDayCfg)
TABLE(ShopDiscountCfg)
TABLE(ShopGiftPackCfg)
TABLE(ShopResourceCfg)
TABLE(TimeGiftPackCfg)
TABLE(FirstRechargeCfg)
TABLE(RechargeAccumulatedCfg)
TABLE(PiggyBankCfg)
TABLE(MonthlyCardCfg)
TABLE(ActivityFundCfg)
TABLE(SeasonPassCfg)
TABLE(GiftCodeCfg)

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

TABLE(ArenaChallengeRewardCfg)
TABLE(PvPRankCfg)
TABLE(PvPSeasonCfg)
TABLE(EmailCfg)
