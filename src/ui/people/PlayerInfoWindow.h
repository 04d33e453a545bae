#pragma once

#include "framework/Window.h"
#include "ui/common/TabBar.h"

namespace ZavUroz {
struct PlayerIconCfg;

class PlayerInfoView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Component> panel{this, "action"};
    Tessel::Child<eng::ui::List> icons{this, "action/paper/list"};
    Tessel::Child<eng::ui::Button> use{this, "action/btn_active"};
    TabBar tabs{this, "action/paper/tabs"};
};

// The player's own portrait: his name, and all pictures and frames, with what it takes to win them.
class PlayerInfoPresenter : public Tessel::BasePersenter<PlayerInfoView> {
public:
    void OnOpened();
    void OnClosed() override;

private:
    enum Tab { Avatars, Frames };
    void RefreshView();
    void ShowSelf();
    void ShowChosen(const PlayerIconCfg&);
    void FillIcon(eng::ui::Component& cell, const PlayerIconCfg&, int place);
    eng::Task<> EditName();

    int chosen_[2]{};   // place in the list of each tab
    bool isSeen_[2]{};  // since the window has opened
};

}
