#pragma once

#include "engine/events.h"
#include "framework/Window.h"

namespace ZavUroz {

class GetTicketView : public BaseView {
public:
    Child<eng::ui::Button> buy{this, "ActMain/btn_buy"};
    Child<eng::ui::Button> film{this, "ActMain/btn_ad"};
};

// More tickets than grow back by themselves.
class GetTicketPresenter : public BasePersenter<GetTicketView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void Refresh();
    eng::Task<> Watch();

    eng::Sub newDay_, more_;
};

}
