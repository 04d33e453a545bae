#pragma once

#include "data/DataBlock.h"
#include "meta/items/Define.h"

namespace ZavUroz {

// What rare things the player has been introduced to.
class ShowSeniorRewardData : public DataBlock {
public:
    ShowSeniorRewardData() : DataBlock("ShowSenior_DB") {}
    Prop<std::vector<ShowSeniorRewardItem>> ShowSeniorRewardItems{this, "ShowSeniorRewardItems"};

    bool Meet(int id);  // no: he knows it already
};

}
