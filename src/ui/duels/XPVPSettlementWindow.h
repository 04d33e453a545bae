#pragma once

#include "battle/modes/PVPBattle.h"
#include "framework/UIManager.h"

namespace DAded {

class XPVPSettlementView : public BaseView {
public:
    Child<eng::ui::List> heroes{this, "heroes"};
    Child<eng::ui::Component> result{this, "com_result"};
    Child<eng::ui::Button> statistics{this, "btn_statistics"};
    Child<eng::ui::Button> exit{this, "btn_exit"};
};

// The end of a duel: won rounds, and how far their trophies lift the player.
class XPVPSettlementPresenter : public BasePersenter<XPVPSettlementView> {
public:
    static eng::Task<> Settle(BaseBattle&);
    void OnOpened();

private:
    eng::Task<> Rise(int from, int to);
    bool isRising_{};  // he sees how far he has come before he leaves
};

}
