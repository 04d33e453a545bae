#pragma once

#include "data/DataBlock.h"
#include "framework/BaseManager.h"
#include "meta/player/Define.h"

#include <set>

namespace ZavUroz {

class FuncPushData : public DataBlock {
public:
    FuncPushData() : DataBlock("FuncPushData_DB") {}
    Prop<eng::OrderedMap<std::string, bool>> FuncPush{this, "FuncPush"};  // by the names of PlayerSystemUnlock
};

// Which new parts of the game the player has been told about. Those with a notice stay closed to his buttons until he
// has seen it; the others count as told when they open, and so does everything while nobody is greeted.
class FuncPushManager : public BaseManager<FuncPushManager> {
public:
    FuncPushManager();
    void Init() override;

    bool CheckFuncPushed(PlayerSystemUnlock);
    std::vector<PlayerSystemUnlock> GetFuncUnlockData();  // whose notice is due; notes what has opened without one
    void SaveData(PlayerSystemUnlock);                    // he has been told

    // The cards introduce themselves once they have opened, but not those that were open when the game began.
    bool IsCardNew(PlayerSystemUnlock) const;

    // Something may wait for the player: the city looks for it as soon as nothing else is open (ui/city/Arrival.h).
    bool NeedToCheck{};
    bool IsLevelNew{};  // he has just celebrated one: the city doesn't wait for that

private:
    FuncPushData& data_;
    std::set<PlayerSystemUnlock> knownCards_;
};

}
