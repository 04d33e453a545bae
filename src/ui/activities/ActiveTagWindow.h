#pragma once

#include "framework/UIManager.h"
#include "meta/activities/Define.h"
#include "ui/common/TabBar.h"

namespace ZavUroz {

class ActiveTagView : public BaseView {
public:
    TabBar tabs{this, "BottomBar/tabs"};
    Child<eng::ui::Component> bar{this, "BottomBar"};
};

// The tabs of events that belong together. They lie at the lower edge, above the windows between which they change, and
// close these with themselves.
class ActiveTagPresenter : public BasePersenter<ActiveTagView> {
public:
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();
    void OnClosed() override;
    void SetClickable(bool is) { view->bar->touchable = is; }

private:
    void ShowRedDots();

    std::vector<EActivityType> events_;
    eng::Sub changed_;
};

}
