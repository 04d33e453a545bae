#include "ui/campaign/ChapterPassWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/WindowExample.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/ChapterPass.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/LevelTables.h"
#include "ui/common/Cells.h"
#include "ui/common/Moves.h"

namespace ZavUroz {
using PathDF::XCommon;

WINDOW(MainLevelPass, "MainLevelPass", UILayer::TopWin, CacheTime::Once)
static const Listed passed{WindowExample{"MainLevelPass", [] {
                                             SimDataManager::Ins().LevelDB.ChapterPassLevel = 2;
                                             UIManager::Ins().ShowWindow<MainLevelPassPresenter>();
                                         }}};
WINDOW(MainLevelReward, "MainLevelReward", UILayer::TopWin, CacheTime::Once, {.waitsForOpen = 1})
EXAMPLE(MainLevelReward, std::vector{RewardTools::GetRewardShowById(ItemId::Gold, 300),
                                     RewardTools::GetRewardShowById(ItemId::Diamond, 20)})

void MainLevelPassPresenter::OnOpened() {
    const auto* chapter = GetPassedChapter();
    if (!chapter) return Close();
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    const auto* level =
        chapter->leveltype.empty() ? nullptr : TableManager::Ins().Row<XLevelCfg>(chapter->leveltype.back());
    const auto* boss =
        level && !level->BossID.empty() ? TableManager::Ins().Row<XMonsterCfg>(level->BossID[0]) : nullptr;
    view->action->set({{"chapter/loader_map", XCommon + chapter->Picture},
                       {"chapter/boss/icon", boss ? XCommon + boss->HeadIcon : ""}});
    rewards_ = ReceivePassedChapter();
    OnTap(*view->mask, [this]() -> eng::Task<> {
        if (rewards_.empty()) co_return Close();
        co_await OpenBox();
    });
}

eng::Task<> MainLevelPassPresenter::OpenBox() {
    auto& open = view->action->transition("open");
    open.play();
    co_await open.finished();
    view->action->set("opened", true);
    view->rewards->setItems(std::exchange(rewards_, {}), FillGift);
    PopIn(*view->rewards, {.FirstMs = 250, .BetweenMs = 200});
}

void MainLevelRewardPresenter::OnOpened(std::vector<RewardShow> rewards) {
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    RewardTools::RewardShowSortBySortId(rewards);
    view->rewards->setItems(std::move(rewards), FillGift);
}

}
