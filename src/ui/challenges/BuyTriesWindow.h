#pragma once

#include "framework/UIManager.h"
#include "meta/modes/DayTries.h"

namespace ZavUroz {

// What another try costs. Without a film there is no button for one.
struct TriesOffer {
    int Item{}, Price{};
    std::function<bool()> Buy{};               // no: the player has been told why not, and the offer stays
    std::function<eng::Task<bool>()> Watch{};  // earns it with a film
    std::function<void()> Bought{};            // while the window that offers it is there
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
    void Done(const TriesOffer&);
    eng::Sub newDay_;
};

// For the button that begins: yes while there is a try left. Otherwise the player is offered more, or told that there
// are none today; a purchase begins nothing by itself.
bool CheckTries(DayTries&, std::string_view reason, std::function<void()> bought);

}
