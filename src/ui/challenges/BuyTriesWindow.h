#pragma once

#include "framework/UIManager.h"
#include "meta/modes/DayTries.h"

namespace ZavUroz {

// What another try costs. Without a film there is no button for one.
struct TriesOffer {
    int Item{}, Price{};
    std::function<void()> Buy{};                       // or says why not; either way the offer closes
    std::function<void()> Watch{};                     // earns it with a film
    const char *Title{"PVP_03"}, *Question{"PVP_04"};  // text keys
};

class BuyTriesView : public BaseView {
public:
    Child<eng::ui::Button> buy{this, "ActMain/btn_buy"};
    Child<eng::ui::Button> film{this, "ActMain/btn_ad"};
};

// All tries of today are used: one more? All that is counted by the day sells it here.
class BuyTriesPresenter : public BasePersenter<BuyTriesView> {
public:
    void OnOpened(TriesOffer);

private:
    eng::Sub newDay_;
};

// For the button that begins: yes while there is a try left. Otherwise the player is offered more, or told that there
// are none today; a purchase begins nothing by itself. With `left`, too few diamonds also open the window that says
// where there are more, and whoever goes there has left.
bool CheckTries(DayTries&, std::string_view reason, std::function<void()> bought, std::function<void()> left = {});

}
