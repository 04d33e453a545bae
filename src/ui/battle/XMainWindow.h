#pragma once

#include "framework/UIManager.h"

namespace DAded {

class XMainView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::Button> city{this, "btn_city"};
    Tessel::Child<eng::ui::Text> wave{this, "top/WaveText"}, time{this, "top/TimeText"}, coins{this, "coins/title"};
    Tessel::Child<eng::ui::Text> levelText{this, "ExpBar/text"}, wallText{this, "wallBar/hpText"};
    Tessel::Child<eng::ui::Progress> level{this, "ExpBar"}, wall{this, "wallBar"};
};

// What the player sees over a battle.
class XMainPresenter : public Tessel::BasePersenter<XMainView> {
public:
    void OnOpened();
    void OnUpdate(float) override;
};

}
