#include "meta/tables/ItemTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(ItemsCfg)
TABLE(ItemsGoCfg)
TABLE(QualityIconCfg)
TABLE(PlayerExpCfg)
TABLE(PlayerIconCfg)
TABLE(DropCfg)
