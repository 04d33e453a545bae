#pragma once

#include "framework/UIManager.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {
struct DivineTreeFruitCfg;

// A place of a tree, in a Place or a Hanging of the package DivineTreeWin. Null: nothing hangs there.
void ShowPlace(eng::ui::Component& place, const DivineTreeFruitCfg* fruit);
void ShowHanging(eng::ui::Component& row, const DivineTreeFruitCfg* fruit);  // and what it does

class DivineTreeView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::List> trees{this, "list_tree"};
    Child<eng::ui::Button> back{this, "btn_back"};
    Child<eng::ui::Button> rules{this, "btn_rule"};
};

// The orchard: each of the player's pear trees, with a star in the colour of each pear that hangs on it.
class DivineTreePresenter : public BasePersenter<DivineTreeView> {
public:
    void OnCreated() override;
    void OnOpened();
    void OnClosed() override { changed_ = {}; }

private:
    void RefreshView();

    eng::Sub changed_;
};

}
