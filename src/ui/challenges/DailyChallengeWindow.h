#pragma once

#include "framework/UIManager.h"
#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class DailyChallengeView : public BaseView {
public:
    Child<eng::ui::Component> day{this, "comp_challenge_main"};
    Child<eng::ui::List> buffs{this, "comp_challenge_main/list_buff"};
    Child<eng::ui::Node> time{this, "clock/text_time"};
    Child<eng::ui::Button> challenge{this, "btn_challeng"};
    BasketBar baskets{this, "baskets"};
    ResourcesBar money{this};
};

// Who comes today, in which weather, how many points the player has, and the way into battle.
class DailyChallengePresenter : public BasePersenter<DailyChallengeView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void Refresh();
    void ShowDay();
    void ShowBoxes();
    void ShowChallenge();
    void Challenge();
    eng::Task<> ShowConfirm();
    void SellTry();
    eng::Task<> WatchForTry();
    void Fight();

    eng::Sub newDay_;
};

}
