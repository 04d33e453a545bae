#pragma once

#include "framework/UIManager.h"
#include "meta/tables/LevelTables.h"
#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class MainLevelView : public BaseView {
public:
    Child<eng::ui::List> chapters{this, "com/list_chapter"};
    Child<eng::ui::Component> title{this, "com/title"};
    Child<eng::ui::Component> paper{this, "com/paper"};
    BasketBar baskets{this, "baskets"};
    Child<eng::ui::Component> buffs{this, "com_buff"};
    Child<eng::ui::Node> hint{this, "arrow_top"};
    Child<eng::ui::Button> left{this, "btn_left"};
    Child<eng::ui::Button> right{this, "btn_right"};
    Child<eng::ui::Button> challenge{this, "btn_challenge"};
    Child<eng::ui::Button> close{this, "closeBtn"};
    ResourcesBar money{this};
};

// The campaign, a page for each chapter: who stands in the hole of the wall, how far the player has come, and three
// baskets at their waves. A battle costs five tickets.
class MainLevelPresenter : public BasePersenter<MainLevelView> {
public:
    void OnCreated() override;
    void OnOpened() { OnOpened(0); }
    void OnOpened(int chapter);  // 0: the player's own
    void OnUpdate(float) override;
    void OnClosed() override;

private:
    void Turn(int page);
    void UpdateScroll(bool force);
    void UpdateProgress();
    void UpdateSwitchBtn();
    void TakeBasket(int place);
    void ShowBuff(const XLevelCfg&, eng::ui::Node& place);
    void OnChallengeBtnClick();
    eng::Task<> ShowAction();
    void EnterMainLevelChallenge();

    std::vector<const MapTitleCfg*> pages_;
    int page_{-1};
    eng::Vec2 pageSize_;
    bool isActionTrigger_{};  // he was told that a bed is empty
};

}
