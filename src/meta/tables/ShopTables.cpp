#include "meta/tables/ShopTables.h"

#include "data/TableReader.h"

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
