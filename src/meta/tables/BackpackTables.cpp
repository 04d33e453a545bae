#include "meta/tables/BackpackTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(HeroFightCfg)
TABLE(SpecialItemCfg)
TABLE(XEquipCfg)
TABLE(XEquipSynthesisCfg)
TABLE(WeaponCfg)
