#pragma once

#include "framework/Window.h"
#include "ui/common/TabBar.h"

namespace ZavUroz {
struct PlayerIconCfg;

class PlayerInfoView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "action"};
    Child<eng::ui::List> icons{this, "action/paper/list"};
    Child<eng::ui::Button> use{this, "action/btn_active"};
    TabBar tabs{this, "action/paper/tabs"};
};

// The player's own portrait: his name, and all pictures and frames, with what it takes to win them.
class PlayerInfoPresenter : public BasePersenter<PlayerInfoView> {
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
