#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

// How a week or a season has ended for the player. Lines that are empty do not show.
struct RankSettlement {
    std::string Title{};
    std::string Result{};                 // "Your rank last week: 4"; with markup
    std::string Label{}, Icon{}, Name{};  // what he has reached
    std::string Mail{};                   // where the rewards are
};

class RankSettlementPresenter : public BasePersenter<> {
public:
    void OnOpened(RankSettlement);
};

}
