#pragma once

#include "framework/UIManager.h"
#include "meta/modes/ArenaManager.h"
#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class RankArenaView : public Tessel::BaseView {
public:
    ResourcesBar money{this};
    BasketBar baskets{this, "comp_main/baskets"};
    Tessel::Child<eng::ui::Component> panel{this, "comp_main"};
    Tessel::Child<eng::ui::Button> challenge{this, "btn_challeng"};
    Tessel::Child<eng::ui::Text> hint{this, "btn_challeng/lab/title"};
    Tessel::Child<eng::ui::Button> ranks{this, "comp_main/btn_rank"};
    Tessel::Child<eng::ui::Button> rewards{this, "comp_main/btn_seasonReward"};
    Tessel::Child<eng::ui::Button> rules{this, "btn_rule"};
};

// The guest of the week, how well the player has done against him, and the baskets for those who come often.
class RankArenaPresenter : public Tessel::BasePersenter<RankArenaView> {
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

    EArenaState state_{};
    std::int64_t damage_{};
    eng::Sub focus_;
};

}
