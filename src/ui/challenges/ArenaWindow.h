#pragma once

#include "framework/UIManager.h"
#include "meta/modes/ArenaManager.h"
#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class RankArenaView : public BaseView {
public:
    ResourcesBar money{this};
    BasketBar baskets{this, "comp_main/baskets"};
    Child<eng::ui::Component> panel{this, "comp_main"};
    Child<eng::ui::Button> challenge{this, "btn_challeng"};
    Child<eng::ui::Text> hint{this, "btn_challeng/lab/title"};
    Child<eng::ui::Button> ranks{this, "comp_main/btn_rank"};
    Child<eng::ui::Button> rewards{this, "comp_main/btn_seasonReward"};
    Child<eng::ui::Button> rules{this, "btn_rule"};
};

// The guest of the week, how well the player has done against him, and the baskets for those who come often.
class RankArenaPresenter : public BasePersenter<RankArenaView> {
public:
    void OnCreated() override;
    void OnOpened();
    void OnUpdate(float) override;

private:
    void Refresh();
    void ShowGuest();
    void ShowBoxes();
    void ShowChallenge();
    void Over();
    void Challenge();
    void Fight();
    void ShowRewards();
    eng::Task<> ShowRanks();

    EArenaState state_{}, phase_{};
    std::int64_t damage_{};
    eng::Sub focus_, newDay_;
};

}
