#include "ui/garden/GardenGainRewardWindow.h"

#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/garden/GardenManager.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "ui/common/Cells.h"
#include "ui/common/Moves.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(GardenGainReward, "GardenGainRewardWin", UILayer::RewardWin, CacheTime::Max, {.waitsForOpen = 2})
EXAMPLE(GardenGainReward, Harvest{.Hero = TableManager::Ins().Rows<GardenHeroCfg>().at(0).HeroID,
                                  .Quality = 3,
                                  .Basic = {RewardTools::GetRewardShowById(100001, 150)},
                                  .Extra = {RewardTools::GetRewardShowById(100002, 15)}})

static void Show(eng::ui::List& list, std::vector<RewardShow> rewards, int openMs) {
    RewardTools::RewardShowSortBySortId(rewards);
    list.setItems(std::move(rewards), FillGift);
    PopIn(list, {.FirstMs = openMs});
}

void GardenGainRewardPresenter::OnOpened(Harvest harvest) {
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    const auto* hero = TableManager::Ins().Row<HeroCfg>(harvest.Hero);
    const auto look = LookOfRipe(harvest.Hero, harvest.Quality);
    view->content->set({{"stage/colour", harvest.Pot % 2},
                        {"pot/icon_graph", fmt::format("{}@{}", look.Model, look.Star)},
                        {"title/text_title", eng::fill(Text("Garden_HarvestPlant"), hero ? Text(hero->HeroName) : "")},
                        {"state", !harvest.Extra.empty()}});
    constexpr int cheers = 3;
    view->content->transition(fmt::format("cheer_{}", std::clamp(harvest.Quality, 1, cheers))).play();
    const int openMs = int(view->content->transition("Open").seconds() * 1000);
    Show(*view->basic, std::move(harvest.Basic), openMs);
    Show(*view->extra, std::move(harvest.Extra), openMs);
}

}
