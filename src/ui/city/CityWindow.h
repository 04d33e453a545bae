#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

class CityView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Button> adventure{this, "AdventureCom"};
};

// The city's own screen: who plays, what he owns, his heroes, and the way into battle.
class CityPresenter : public Tessel::BasePersenter<CityView> {
public:
    void OnOpened();
};

}
