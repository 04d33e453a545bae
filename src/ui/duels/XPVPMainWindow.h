#pragma once

#include "battle/modes/PVPBattle.h"
#include "framework/UIManager.h"
#include "ui/battle/BondBar.h"
#include "ui/battle/WallBar.h"

namespace DAded {

class XPVPMainView : public BaseView {
public:
    Child<eng::ui::Component> self{this, "com_info_self"};
    Child<eng::ui::Component> opponent{this, "com_info_opponent"};
    Child<eng::ui::List> bonds{this, "opponent_bonds_list"};
    Child<eng::ui::Component> score{this, "score"};
};

// What a duel adds to the numbers over a battle: won rounds, lives, both players with their walls, and the bonds of the
// other one.
class XPVPMainPresenter : public BasePersenter<XPVPMainView> {
public:
    void OnOpened();
    void OnUpdate(float) override;

private:
    void ShowScore(const PVPBattle&);
    void ShowPlayers(const PVPBattle&);
    std::pair<int, int> score_{-1, -1};
    bool isFight_{};
    WallBar own_, other_;
    BondBar bonds_{ECamp::Opponent};
};

}
