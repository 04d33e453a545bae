#pragma once

#include "data/DataBlock.h"
#include "engine/base.h"
#include "engine/task.h"

namespace ZavUroz {

class PiggyBankData : public DataBlock {
public:
    PiggyBankData() : DataBlock("PiggyBank_DB", 1) {}
    Prop<std::vector<int>> StartTime{this, "StartTime"};  // a date; empty: there is none
    Prop<int> CId{this, "CId"};                           // PiggyBankCfg, also of the last one
    Prop<std::vector<int>> BuyTime{this, "BuyTime"};      // a date; empty: not bought
    Prop<int> Schedul{this, "Schedul"};                   // percent; kept for older versions
    Prop<int> DiamondNum{this, "DiamondNum"};
    Prop<int> DiamondMultIndex{this, "DiamondMultIndex", -1};  // the wheel's last result; -1: never turned
    Prop<bool> IsSimShowPop{this, "IsSimShowPop"};             // it was turned for this one
    Prop<bool> CanStart{this, "CanStart"};                     // kept for older versions
    // What is in a bank whose payment has begun, by the second of its start: late orders bring just that.
    Prop<eng::OrderedMap<int, int>> Promised{this, "Promised"};

private:
    bool OnCompatible(const eng::Json& stored, int oldVer) override;
};

enum class PiggyBankState { Never, Expired, Ing };

// A piggy bank fills while the player fights, and gives its diamonds to who breaks it in time. When it is full, a wheel
// makes it larger, once.
namespace PiggyBank {

PiggyBankData& Data();
PiggyBankState GetState();
int GetSecondsLeft();
int GetFullDiamond();     // with what the wheel has brought
bool CheckSchedulFull();  // it can be bought
bool IsWheelDue();        // and has not been turned yet

// What a battle has put into it.
struct Share {
    int Base{}, Full{};  // it begins and ends there; 0: there is no bank
    int From{}, To{};
};
Share AddBattle(int waves);

int GetNextFactor();       // what the wheel brings next
void Grow();               // it has stopped: the bank is so many times as large now
int GetStage(int factor);  // how much that is celebrated, from 0 on; -1: not at all
void GiveUp();
eng::Task<bool> Buy(eng::Vec3 pig);  // its diamonds fly from there

void Register();  // deliveries

}
}
