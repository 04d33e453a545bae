#pragma once

#include "framework/UIManager.h"
#include "meta/activities/RankedBoss.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class RankedBossView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::Component> panel{this, "comp_main"};
    Child<eng::ui::Button> challenge{this, "btn_challeng"};
    Child<eng::ui::Button> ranks{this, "comp_main/btn_rank"};
    Child<eng::ui::Button> rules{this, "top/btn_rule"};
};

// A ranked event: all points of the player, his best battle, and the way into the next one.
class RankedBossPresenter : public BasePersenter<RankedBossView> {
public:
    explicit RankedBossPresenter(RankedBossManager& event) : event_(event) {}
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();

private:
    void Refresh();
    void Challenge();
    eng::Task<> ShowRanks();

    RankedBossManager& event_;
    std::vector<eng::Sub> subs_;
};

class ActiveDevilPresenter : public RankedBossPresenter {
public:
    ActiveDevilPresenter() : RankedBossPresenter(ActiveDevilManager::Ins()) {}
};
class ActiveMixPresenter : public RankedBossPresenter {
public:
    ActiveMixPresenter() : RankedBossPresenter(ActiveMixManager::Ins()) {}
};

}
