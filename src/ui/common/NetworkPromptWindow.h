#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class NetworkPromptWinView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Button> retry{this, "ActMain/btn_submit"};
};

// Says that the network has failed, and closes when the player wants to try again. Whoever shows it waits for that.
class NetworkPromptWinPresenter : public Tessel::BasePersenter<NetworkPromptWinView> {
public:
    void OnOpened();
};

}
