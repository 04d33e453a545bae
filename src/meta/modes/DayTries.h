#pragma once

#include "data/DataBlock.h"

namespace ZavUroz {

// How often something can be done each day: some tries for nothing and, where the table sells them, more for diamonds,
// each purchase dearer than the one before. The counts stand in the save block of that mode, under its own names.
//
//   class PvPData : public DataBlock {
//       DayTries Tries{this, {"PvPDayChallengeCount", "PvPDayChallengeDate", "PvPDayDiamondBuyCount"},
//                      [] { return DataManager::GlobalCfgs(GlobalConfig::PvPChallengeTimes).Ints(); }};
class DayTries {
public:
    struct Names {
        std::string Used{}, Date{}, Bought{};  // Bought: none where nothing is sold
    };
    // A row of a table: free, more by a purchase, purchases a day, price of the first one, what each adds to the price
    using Rules = std::vector<int> (*)();
    DayTries(DataBlock*, Names, Rules);

    int Left() const;
    void Begin() { begunOn_ = *date_; }  // what counts at its end does so for the day on which it has begun
    void Use();
    int Used() const { return used_; }
    int Bought() const { return bought_ ? int(*bought_) : 0; }
    bool Renew();  // yes: another day has begun, and nothing is used of it yet

    bool IsOnSale() const;              // more can be bought today
    int Price() const;                  // diamonds
    bool Buy(std::string_view reason);  // no: too few diamonds, and the player has been told

    int Extra{};  // given by a tester, until the game ends

private:
    int Rule(std::size_t place) const;

    Rules rules_;
    std::string begunOn_;
    Prop<int> used_;
    Prop<std::string> date_;
    std::optional<Prop<int>> bought_;
};

}
