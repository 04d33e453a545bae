#include "meta/tables/HeroTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(HeroCfg)
TABLE(EquipLvCfg)
TABLE(EquipSynthesisCfg)
TABLE(PetCfg)
TABLE(ChipCfg)
TABLE(EquipCfg)
