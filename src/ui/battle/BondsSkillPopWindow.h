#pragma once

#include "framework/UIManager.h"

namespace DAded {

class BondsSkillPopView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "action"};
};

// Says what a bond does for as long as its button is held.
class BondsSkillPopPresenter : public BasePersenter<BondsSkillPopView> {
public:
    enum class Side { Left, Right };
    static void ShowBondsSkillPop(int card, eng::Vec2 place, Side = Side::Right);

    void OnOpened(int card, eng::Vec2 place, Side side) { SetView(card, place, side); }
    void OnUpdate(float) override;

private:
    void SetView(int card, eng::Vec2 place, Side);
};

}
