#pragma once

#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {
struct WheelTurn;

class WheelDrawView : public Tessel::BaseView {
public:
    ResourcesBar money{this};
    Tessel::Child<eng::ui::Component> act{this, "act"};
    Tessel::Child<eng::ui::Component> wheel{this, "act/com_turntable"};
    Tessel::Child<eng::ui::Component> disc{this, "act/com_turntable/disc"};
    Tessel::Child<eng::ui::List> places{this, "act/com_turntable/disc/places"};
    Tessel::Child<eng::ui::Component> paper{this, "act/paper"};
    BasketBar presents{this, "act/paper/presents"};
    Tessel::Child<eng::ui::Button> once{this, "act/paper/btn_start_1times"};
    Tessel::Child<eng::ui::Button> five{this, "act/paper/btn_start_5times"};
    Tessel::Child<eng::ui::Button> skip{this, "act/paper/btn_skip"};
    Tessel::Child<eng::ui::Node> mask{this, "mask"};
};

// The lucky wheel. What it stops at was drawn and saved before it began to turn.
class WheelDrawPresenter : public Tessel::BasePersenter<WheelDrawView> {
public:
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();

private:
    void ShowPlaces();
    void Refresh();
    void ShowPrices();
    eng::Task<> Turn(int times);
    eng::Task<> Spin(int place, float seconds, int rounds);
    void SetTurn(float degrees);

    int passed_{};  // places that went by the pointer
};

}
