#pragma once

#include "data/DataBlock.h"

namespace ZavUroz {

// How many of each item the player has.
class ItemsData : public DataBlock {
public:
    ItemsData();

    Prop<eng::OrderedMap<int, std::int64_t>> ItemsDic{this, "ItemsDic"};

    int GetNumById(int item);
    int Add(int item, int more);  // less, when below 0; a count stays within 0 and the greatest int
};

}
