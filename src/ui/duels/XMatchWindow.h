#pragma once

#include "battle/modes/PVPBattle.h"
#include "framework/UIManager.h"

namespace DAded {

class XMatchView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Text> seconds{this, "text_countdown"};
};

// Before a round: somebody is looked for, and then both gardens meet. It goes on by itself.
class XMatchPresenter : public Tessel::BasePersenter<XMatchView> {
public:
    static eng::Task<> Meet(PVPBattle&);
    void OnOpened();

private:
    eng::Task<> Search(PVPBattle&);
    void ShowGardens(const PVPBattle&);
};

}
