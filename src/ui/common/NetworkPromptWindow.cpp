#include "ui/common/NetworkPromptWindow.h"

namespace ZavUroz {

WINDOW(NetworkPromptWin, "NetworkPromptWin", UILayer::LoadingWin, CacheTime::Once)

void NetworkPromptWinPresenter::OnOpened() {
    OnTap(*view->retry, [this] { Close(); });
}

}
