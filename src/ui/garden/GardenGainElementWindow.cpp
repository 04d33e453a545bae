#include "ui/garden/GardenGainElementWindow.h"

#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/garden/GardenManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(GardenGainElement, "GardenGainElementWin", UILayer::RewardWin, CacheTime::Once, {.waitsForOpen = 2})
EXAMPLE(GardenGainElement, GainElementType::Bee)

void GardenGainElementPresenter::OnOpened(GainElementType type) {
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    const auto newest = GardenManager::Ins().Data.Plants->size() - 1;
    view->content->set({{"type", type},
                        {"gift/pot/colour", int(newest % 2)},
                        {"text_title", Text(type == GainElementType::Pot ? "Garden_GetPlanter" : "Garden_GetBee")}});
}

eng::Task<> WelcomeFlowerpots() {
    co_await UIManager::Ins().ShowInTurn<GardenGainElementPresenter>(GainElementType::Pot);
    GardenManager::Ins().NewPots();
}

}
