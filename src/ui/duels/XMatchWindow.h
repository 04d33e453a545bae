#pragma once

#include "battle/modes/PVPBattle.h"
#include "framework/UIManager.h"

namespace DAded {

class XMatchView : public BaseView {
public:
    Child<eng::ui::Text> seconds{this, "clock/text_countdown"};
};

// Somebody who fights, as his garden shows him.
struct Duelist {
    int Hero{}, Star{};
};

// Before a round: the player's garden stands ready, somebody is looked for, and then both gardens meet. It goes on by
// itself.
class XMatchPresenter : public BasePersenter<XMatchView> {
public:
    static eng::Task<> Meet(PVPBattle&);
    void OnOpened(std::vector<Duelist> own, OpponentData myself);

private:
    eng::Task<> Search(PVPBattle&);
    void ShowRival(const PVPBattle&);
};

}
