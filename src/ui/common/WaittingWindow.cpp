#include "ui/common/WaittingWindow.h"

namespace ZavUroz {

WINDOW(Waitting, "WaittingWin", UILayer::LoadingWin, CacheTime::Once)

}
