#include "meta/tables/GrowthTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(DivineTreeCfg)
TABLE(DivineTreeFruitCfg)
TABLE(TechnologyCfg)
TABLE(GardenHeroCfg)
