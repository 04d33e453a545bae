#pragma once

#include "framework/UIManager.h"
#include "meta/common/Records.h"

namespace ZavUroz {

class ProsperityUpgradeView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::Progress> bar{this, "ActMain/bar"};
    Child<eng::ui::List> rewards{this, "ActMain/list_reward"};
};

// The player has reached a new level. What he got for it is his already.
class ProsperityUpgradePresenter : public BasePersenter<ProsperityUpgradeView> {
public:
    void OnCreated() override;
    void OnOpened(int level, ItemCounts rewards);
};

void ShowLevelUp(int level, ItemCounts rewards);  // once he has looked at what has brought it

}
