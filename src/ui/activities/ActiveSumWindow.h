#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

class ActiveSumView : public BaseView {
public:
    Child<eng::ui::List> events{this, "list"};
    Child<eng::ui::Button> rules{this, "top/btn_notice"};
    Child<eng::ui::Text> clock{this, "top/clock/text_time"};
};

// A board of events that belong together: those that run, and those that are over or still to come.
class ActiveSumPresenter : public BasePersenter<ActiveSumView> {
public:
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();

private:
    void Refresh();
    eng::Task<> FlyRockets();
    std::int64_t openedAt_{};  // what ran then can be entered as long as he stands here
    eng::Sub changed_;
};

}
