#pragma once

#include "data/DataBlock.h"

namespace ZavUroz {

// What the player has done for the game's community. Each is rewarded once.
class CommunityData : public DataBlock {
public:
    CommunityData() : DataBlock("Community") {}

    Prop<int> HasSkipFacebook{this, "HasSkipFacebook"};      // kept for older versions
    Prop<int> HasSubmitFeedback{this, "HasSubmitFeedback"};  // 1: he has told us his opinion
};

}
