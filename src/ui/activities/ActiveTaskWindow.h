#pragma once

#include "ui/common/ResourcesBar.h"
#include "ui/tasks/TaskRows.h"

namespace ZavUroz {

class ActiveTaskView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::Component> act{this, "act"};
    TaskRows tasks{this, "act/paper/rows/list"};
};

// The tasks of the season, and how far their experience has brought the pass.
class ActiveTaskPresenter : public BasePersenter<ActiveTaskView> {
public:
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();

private:
    void ShowLevel();

    eng::Sub newDay_;
};

}
