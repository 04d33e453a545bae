#pragma once

#include "data/DataBlock.h"
#include "meta/common/Records.h"
#include "meta/tables/Cells.h"
#include "meta/tasks/Define.h"

namespace ZavUroz {

// Presents for so many turns of the wheel, or so many lawns of the hunt. Each is taken once.
struct Presents {
    const IntRows& Rows;  // [count, DropCfg]
    int Reached{};
    Prop<std::vector<int>>& Taken;  // by their place
    const char* Why{};              // Reason
    void (*Report)(int reached, int count){};

    TaskDefine::TaskBoxState StateOf(int place) const;
    bool HasEarned() const;
    std::vector<RewardShow> Take(int place) const;
    std::vector<RewardShow> TakeAll() const;
};

}
