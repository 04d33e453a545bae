#include "ui/common/CommonRulesWindow.h"

namespace ZavUroz {

WINDOW(CommonRules, "CommonRulesWin", Tessel::UILayer::TopWin, Tessel::CacheTime::Once)

}
