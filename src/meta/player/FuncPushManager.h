#pragma once

#include "data/DataBlock.h"
#include "meta/player/Define.h"

namespace ZavUroz {

class FuncPushData : public Tessel::DataBlock {
public:
    FuncPushData() : DataBlock("FuncPushData_DB") {}
    Tessel::Prop<eng::OrderedMap<std::string, bool>> FuncPush{this, "FuncPush"};  // by the names of PlayerSystemUnlock
};

// Which new parts of the game the player has been told about. Those with a notice stay closed to his buttons until he
// has seen it; the others count as told when they open.
class FuncPushManager {
public:
    FuncPushManager();
    static FuncPushManager& Ins();

    bool CheckFuncPushed(PlayerSystemUnlock);
    void SaveData(PlayerSystemUnlock);  // he has been told

private:
    FuncPushData& data_;
};

}
