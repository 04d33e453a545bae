#pragma once

#include "battle/modes/PVPBattle.h"
#include "framework/UIManager.h"

namespace DAded {

class XWaveSettlementView : public BaseView {
public:
    Child<eng::ui::List> trophies{this, "action/list_trophy"};
    Child<eng::ui::List> lives{this, "action/list_hp"};
    Child<eng::ui::Component> hero{this, "action/hero"};
    Child<eng::ui::Component> trophy{this, "win_anim"};  // the one that comes
    Child<eng::ui::Button> next{this, "action/btn_next"};
    Child<eng::ui::Button> retreat{this, "action/btn_retreat"};
};

struct DuelRound {
    RoundEnd End{};
    int Won{}, Lives{};  // with this round
    int Best{};          // the player's hero who has done most: HeroCfg; 0: nobody
};

// After a round that has not decided the duel: a trophy comes, or a life goes.
class XWaveSettlementPresenter : public BasePersenter<XWaveSettlementView> {
public:
    static eng::Task<> Tell(PVPBattle&);
    void OnOpened(DuelRound);

private:
    eng::Task<> Retreat();
    eng::Task<> Change(bool isWon, int place);
};

}
