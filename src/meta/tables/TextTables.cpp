#include "meta/tables/TextTables.h"

#include "data/TableReader.h"

using namespace ZavUroz;

TABLE(LanguageCfg)
TABLE(GuideLanguageCfg)
TABLE(TaskLanguageCfg)
TABLE(StoryLanguageCfg)
TABLE(GuideConfigCfg)
TABLE(StoryCfg)
TABLE(StoryPointCfg)
