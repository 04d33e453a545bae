#include "ui/common/ConnectWindows.h"

#include "meta/model/Displays.h"
#include "ui/common/RewardPopWindow.h"

void ConnectWindows() {
    auto& displays = ZavUroz::Displays::Ins();
    displays.Rewards = ZavUroz::ShowRewardPop;
}
