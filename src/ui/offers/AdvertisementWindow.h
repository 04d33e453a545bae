#pragma once

#include "framework/Window.h"
#include "meta/shop/AdOffer.h"

namespace ZavUroz {

class AdvertisementView : public BaseView {
public:
    Child<eng::ui::Button> watch{this, "ActMain/btn_submit"};
    Child<eng::ui::Button> cancel{this, "ActMain/btn_cancel"};
    Child<eng::ui::Button> card{this, "Banner/btn_ad"};
};

// Asks whether the player wants to watch a film for a reward, or never again. It only asks.
class AdvertisementPresenter : public BasePersenter<AdvertisementView> {
public:
    void OnOpened(std::string info, std::shared_ptr<FGUI::EAdConfirmType> answer);
};

void AskBeforeFilms();  // from now on

}
