#pragma once

#include "framework/UIManager.h"
#include "meta/hero/HeroCompose.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class HeroComposeView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::Component> top{this, "top_panel"};
    Child<eng::ui::List> materials{this, "top_panel/pot/list_material"};
    Child<eng::ui::Component> gains{this, "gains"};
    Child<eng::ui::List> entries{this, "list"};
    Child<eng::ui::Button> back{this, "btn_back"};
    Child<eng::ui::Button> sort{this, "btn_sort"};
    Child<eng::ui::Button> all{this, "btn_onekey_mix"};
    Child<eng::ui::Button> compose{this, "btn_mix"};
    Child<eng::ui::Node> mask{this, "click_mask"};
};

// The potting shed: the player chooses who grows, then who and what goes into the pot for that, and sees what comes of
// it before he says yes.
class HeroComposePresenter : public BasePersenter<HeroComposeView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void InitMixState();  // nobody is chosen
    void Refresh();
    void ShowList();
    void ShowPot();
    void ShowGains();
    void OnViewItemClick(const HeroMixInfo&);
    eng::Task<> OnComposeButtonClick();
    void TraverseMix();

    SortModeType sort_{};
    HeroMixList list_;
    std::optional<HeroMixInfo> main_;
    HeroRecipe recipe_;        // of the one who grows
    std::vector<int> chosen_;  // materials, by their Id, in the order of the player
    HeroMixChoice choice_;
};

}
