#include "ui/common/ConnectWindows.h"

#include "meta/model/Displays.h"
#include "meta/services/GuideManager.h"
#include "ui/common/GuideWindow.h"
#include "ui/common/RewardPopWindow.h"

void ConnectWindows() {
    auto& displays = ZavUroz::Displays::Ins();
    displays.Rewards = ZavUroz::ShowRewardPop;
    MainGame::GuideManager::Ins().Screen = std::make_unique<ZavUroz::GuideWindows>();
}
