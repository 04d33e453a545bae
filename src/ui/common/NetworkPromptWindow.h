#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class NetworkPromptWinView : public BaseView {
public:
    Child<eng::ui::Button> retry{this, "ActMain/btn_submit"};
};

// Says that the network has failed, and closes when the player wants to try again. Whoever shows it waits for that.
class NetworkPromptWinPresenter : public BasePersenter<NetworkPromptWinView> {
public:
    void OnOpened();
};

}
