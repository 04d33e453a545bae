#pragma once

#include "data/DataBlock.h"
#include "meta/activities/Define.h"

namespace ZavUroz {

class CheckInData : public DataBlock {
public:
    CheckInData() : DataBlock("CheckIn_DB") {}
    Prop<eng::OrderedMap<int, CheckInGroupInfo>> CheckInDict{this, "CheckInDict"};  // by CheckInType
};

enum class CheckInState { NotCheckIn, CheckIn, CanCheckIn };  // not yet, taken, today
struct CheckInItem {
    CheckInState State{};
    std::vector<RewardShow> Rewards;
};

// Cards of seven days. Each game day the player can take one of them, and after the last one a new card begins: the
// next one of its table, or the last one again. The type says which card. A day brings the first of its presents, the
// last day all of them; a generous card all of them each day.
namespace CheckIns {

constexpr int daily = 1;

bool CanCheckIn(int type);
std::vector<CheckInItem> GetDays(int type, bool isGenerous = false);  // of the card that is valid now
// Takes today's present, just as he has seen it, and shows it. No: there is none, or he has it already.
bool CheckIn(int type, const std::vector<CheckInItem>& seen = {});

}
}
