#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

class CityView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::List> formation{this, "formation/list_formation"};
    Tessel::Child<eng::ui::Button> adventure{this, "AdventureCom"};
};

// The city's own screen: how far the player has come, what he owns, his heroes, and the way into battle.
class CityPresenter : public Tessel::BasePersenter<CityView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void RefreshLevel();
    void RefreshResources();
    void RefreshFormation();

    std::vector<eng::Sub> subs_;
};

}
