#pragma once

#include "framework/Window.h"
#include "meta/common/Records.h"

namespace ZavUroz {

class RewardAnimView : public BaseView {
public:
    Child<eng::ui::List> icons{this, "icons"};
    Child<eng::ui::Node> basket{this, "img_warehouse"};
    Child<eng::ui::Node> spot{this, "clickEffect"};
};

// What was won flies from where it was earned to where it is counted, over all other windows. Things without a place of
// their own fly into a basket that comes for them. Each touch of the screen leaves a ring here, too.
class RewardAnimPresenter : public BasePersenter<RewardAnimView> {
public:
    void OnOpened() {}
    void OnUpdate(float) override;
    void ShowAnim(AnimStruct);  // its callback runs when all of it has landed
    bool IsBusy() const;        // something flies

private:
    eng::Task<> Fly(AnimStruct);
    eng::ui::Component& TakeOff(const AnimStruct&);
    eng::Task<> ShowExplode(const AnimStruct&, const std::vector<eng::ui::Component*>&);
    void CallBasket();

    double basketUntil_{};  // real time; 0: it is not there
    bool isHeld_{};
};

void FlyReward(const AnimStruct&);  // opens the window if it must
bool IsRewardFlying();

// Where the open windows count an item, in root units; none: nowhere.
std::optional<eng::Vec2> PlaceOf(int item);

}
