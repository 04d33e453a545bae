#include "meta/tables/SkillTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(SkillCfg)
TABLE(SkillListCfg)
TABLE(SkillConditionCfg)
TABLE(XBuffCfg)
TABLE(EffectCfg)
TABLE(AttributeCfg)
