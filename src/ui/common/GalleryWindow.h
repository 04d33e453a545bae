#pragma once

#include "ui/common/TabBar.h"

namespace ZavUroz {

class GalleryView : public BaseView {
public:
    TabBar tabs{this, "tabs"};
};

// Shows the shared parts of windows in all their states to those who build new ones: do gallery cells
class GalleryPresenter : public BasePersenter<GalleryView> {
public:
    void OnOpened(std::string page);

private:
    void ShowPage(const std::string& page);
    void ShowMoves(eng::ui::Component& page);
    void ShowClaims();

    std::vector<int> claims_;  // the claimed ones are below 0
};

}
