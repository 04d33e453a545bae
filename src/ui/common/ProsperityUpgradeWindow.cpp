#include "ui/common/ProsperityUpgradeWindow.h"

#include "framework/WindowExample.h"
#include "meta/items/RewardTools.h"
#include "meta/player/FuncPushManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/common/Cells.h"
#include "ui/common/Moves.h"
#include "ui/common/RewardAnimWindow.h"
#include "ui/common/RewardPopWindow.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(ProsperityUpgrade, "ProsperityUpgradeWin", UILayer::TopWin, CacheTime::Once, {.waitsForOpen = 1})
EXAMPLE(ProsperityUpgrade, 12,
        RewardTools::RewardShowList2CommonItemDict({RewardTools::GetRewardShowById(100001, 500),
                                                    RewardTools::GetRewardShowById(100002, 20)}))

static eng::Task<> ShowInTurn(int level, ItemCounts rewards) {
    auto& windows = UIManager::Ins();
    co_await eng::until([&windows] { return !windows.GetWindow<RewardPopPresenter>() && !IsRewardFlying(); });
    co_await windows.ShowInTurn<ProsperityUpgradePresenter>(level, rewards);
    auto& push = FuncPushManager::Ins();  // a new level opens new parts of the game
    push.NeedToCheck = push.IsLevelNew = true;
}

void ShowLevelUp(int level, ItemCounts rewards) {
    eng::App::current().tasks.start(ShowInTurn(level, std::move(rewards)));
}

void ProsperityUpgradePresenter::OnCreated() {
    NamePart("GetExitBtn", [this] { return &view->panel->get("text_exit"); });
    Expose("OnExitBtnClick", [this] { Close(); });
}

void ProsperityUpgradePresenter::OnOpened(int level, ItemCounts rewards) {
    constexpr float fillSeconds = 0.55f, beforeFilling = 0.15f;
    view->bar->to(view->bar->max, fillSeconds).after(beforeFilling).ease(eng::Ease::QuadIn);
    for (auto sound : {SoundNameDefine::RewardItem, SoundNameDefine::CityLevelUp}) SoundManager::Ins().PlayEft(sound);
    view->panel->set(
        {{"badge/text_level", level}, {"text_title", eng::fill(Text("PROSPERITY_LEVEL_UP_SUCCESS"), level)}});
    view->panel->get("text_reward").visible = !rewards.empty();
    view->rewards->setItems(RewardTools::CommonItemDict2RewardShowList(rewards), FillGift);
    PopIn(*view->rewards, {.FirstMs = 1150});
}

}
