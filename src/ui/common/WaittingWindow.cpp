#include "ui/common/WaittingWindow.h"

namespace ZavUroz {

WINDOW(Waitting, "WaittingWin", Tessel::UILayer::LoadingWin, Tessel::CacheTime::Once)

}
