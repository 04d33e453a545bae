#pragma once

#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {
struct WheelTurn;

class WheelDrawView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::Component> act{this, "act"};
    Child<eng::ui::Component> wheel{this, "act/com_turntable"};
    Child<eng::ui::Component> disc{this, "act/com_turntable/disc"};
    Child<eng::ui::List> places{this, "act/com_turntable/disc/places"};
    Child<eng::ui::Component> paper{this, "act/paper"};
    BasketBar presents{this, "act/paper/presents"};
    Child<eng::ui::Button> once{this, "act/paper/btn_start_1times"};
    Child<eng::ui::Button> five{this, "act/paper/btn_start_5times"};
    Child<eng::ui::Button> skip{this, "act/paper/btn_skip"};
    Child<eng::ui::Node> mask{this, "mask"};
};

// The lucky wheel. What its light stops at was drawn and saved before it began to run; of five turns it shows the last.
class WheelDrawPresenter : public BasePersenter<WheelDrawView> {
public:
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();

private:
    void ShowPlaces();
    void Refresh();
    void ShowPrices();
    eng::Task<> Turn(int times);
    eng::Task<> Run(const std::vector<int>& won);
};

}
