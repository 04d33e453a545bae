#pragma once

#include "engine/events.h"
#include "framework/UIManager.h"
#include "meta/hero/Define.h"
#include "meta/hero/HeroData.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class HeroView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::List> beds{this, "list_ready_hero"};
    Child<eng::ui::List> heroes{this, "list"};
    Child<eng::ui::Button> back{this, "btn_back"};
    Child<eng::ui::Button> sort{this, "btn_sort"};
    Child<eng::ui::Button> compose{this, "btn_mix"};
    Child<eng::ui::Component> select{this, "select"};
};

// All heroes: those of the formation in their beds, the others on shelves, and below them what they grow by.
class HeroPresenter : public BasePersenter<HeroView> {
public:
    void OnCreated() override;
    void OnOpened();
    void OnClosed() override;
    void OnUpdate(float) override;

    void RefreshView();
    void InfoHeroClick(HeroUid);  // he joins the formation; if nobody must make room, at once

private:
    eng::ui::Node* FindGuideHero(bool isCarried);
    void ShowBeds();
    void ShowShelves();
    void OnSelectIndexChange(int location);
    eng::Task<> TellOfLevels();

    SortModeType sort_{};
    bool isStale_{};
    HeroUid waiting_{};             // for the player to choose a bed
    std::array<eng::Sub, 3> subs_;  // while it is open
};

}
