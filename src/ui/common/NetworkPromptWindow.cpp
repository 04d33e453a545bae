#include "ui/common/NetworkPromptWindow.h"

namespace ZavUroz {

WINDOW(NetworkPromptWin, "NetworkPromptWin", Tessel::UILayer::LoadingWin, Tessel::CacheTime::Once)

void NetworkPromptWinPresenter::OnOpened() {
    OnTap(*view->retry, [this] { Close(); });
}

}
