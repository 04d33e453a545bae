#pragma once

#include "framework/UIManager.h"
#include "meta/shop/ShopManager.h"

namespace ZavUroz {

class ShopPopView : public BaseView {
public:
    Child<eng::ui::Button> mask{this, "mask"};
    Child<eng::ui::Button> again{this, "btn_again"};
    Child<eng::ui::Component> box{this, "box"};
};

// A treasure box drops in, rattles, and gives what it has. A touch skips how that comes, the next one leaves. Another
// box that is opened from here doesn't drop in again.
class ShopPopPresenter : public BasePersenter<ShopPopView> {
public:
    void OnCreated() override;
    void OnOpened(OpenedBoxes, bool isAgain);
    void OnClosed() override;
    bool GiveWay();  // closes for the next box, if it was opened from here

private:
    eng::Task<> Play(bool isAgain);
    void Reveal();
    void Leave();
    void Finish();
    eng::ui::Component& CardOf(int drawn);
    eng::ui::Transition& Opening();

    OpenedBoxes boxes_;
    bool isFinished_{}, hasNext_{};
};

void ShowOpenedBoxes(const OpenedBoxes&);

}
