#pragma once

#include "framework/UIManager.h"
#include "meta/tables/ModeTables.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class PastWarsView : public BaseView {
public:
    Child<eng::ui::List> wars{this, "list"};
    Child<eng::ui::Component> plan{this, "com_submit"};  // what awaits him in the chosen level
    Child<eng::ui::Component> sheet{this, "com_submit/com_sure"};
    ResourcesBar money{this};
};

// All wars that the campaign has opened, with their levels. A won one pays when it is tapped; the next one tells what
// was special about that day, and leads into battle.
class PastWarsPresenter : public BasePersenter<PastWarsView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void Refresh();
    void FillLevel(eng::ui::Component& button, const FightPastChallengeCfg&, int level);
    void TapLevel(const FightPastChallengeCfg&, int level);
    void ShowPlan(const FightPastChallengeCfg&, int level);
    void Fight();
};

}
