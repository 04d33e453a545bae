#pragma once

#include "framework/UIManager.h"
#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

// To which rank so many trophies lift a player, and how far they reach into it.
void ShowDuelRank(eng::ui::Component& panel, int trophies);
void ShowDuelTrophies(eng::ui::Component& panel, int trophies, float seconds = 0);

class PvPView : public BaseView {
public:
    ResourcesBar money{this};
    BasketBar baskets{this, "comp_main/baskets"};
    Child<eng::ui::Component> panel{this, "comp_main"};
    Child<eng::ui::Button> challenge{this, "btn_challeng"};
    Child<eng::ui::Button> rewards{this, "comp_main/btn_seasonReward"};
    Child<eng::ui::Button> rules{this, "btn_rule"};
};

// The season of the duels: the player's rank in it, a basket for each rank that he reaches, and the way into the next
// duel.
class PvPPresenter : public BasePersenter<PvPView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void Refresh();
    void Challenge();

    eng::Sub newDay_;
};

}
