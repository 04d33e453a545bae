#include "ui/common/CommonRulesWindow.h"

#include "framework/WindowExample.h"

namespace ZavUroz {

WINDOW(CommonRules, "CommonRulesWin", UILayer::TopWin, CacheTime::Once)
EXAMPLE(CommonRules, "Pests come at night.\nHeroes sleep by day.\nWhoever waters them is their friend.")

}
