#include "ui/common/BackpackWindow.h"

#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/RedDot.h"
#include "meta/tables/ItemTables.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/PropSelectWindow.h"

namespace ZavUroz {

WINDOW(Backpack, "BackpackWin", UILayer::PopWin, CacheTime::Once)

namespace {

const Listed bag{CityEntry{.System = PlayerSystemUnlock::Bag,
                           .Side = ECityListType::Right,
                           .Open = [] { UIManager::Ins().ShowWindow<BackpackPresenter>(); },
                           .IsNeverLocked = true}};
const Listed bagDot{RedDot{PlayerSystemUnlock::Bag, [] {
                               return !SimDataManager::Ins().GetSingleItemByType(ResourceType::SelectDrop).empty();
                           }}};

bool IsChoice(const ItemsCfg& item) { return item.Type == int(ResourceType::SelectDrop); }

// Money, experience and what opens by itself are not kept here.
bool IsShown(const ItemsStruct& item) {
    return item.Config && ((item.Config->Type >= int(ResourceType::Production) &&
                            item.Config->Type <= int(ResourceType::HeroUpgrade)) ||
                           IsChoice(*item.Config));
}

auto OrderOf(const ItemsStruct& item) {
    const auto& row = *item.Config;
    return std::tuple(row.Sort, -row.Quality, row.TypePar.empty() ? 1 : -row.TypePar[0]);
}

}

void BackpackPresenter::OnOpened() {
    std::vector<ItemsStruct> cells;
    for (const auto& item : SimDataManager::Ins().GetAllItems())
        if (IsShown(item)) cells.insert(cells.end(), item.Config->Overlay ? 1u : std::size_t(item.Num), item);
    std::ranges::stable_sort(cells, {}, OrderOf);
    view->content->get("ActMain/empty").visible = cells.empty();
    view->items->setItems(std::move(cells), [this](eng::ui::Component& cell, const ItemsStruct& item) {
        auto show = RewardTools::GetRewardShowById(item.Id, item.Config->Overlay ? item.Num : 0);
        show.RedDot = IsChoice(*item.Config);
        FillReward(cell, show);
        if (!IsChoice(*item.Config)) return ExplainOnTap(cell, item.Id);
        OnTap(cell, [this, chest = item.Id] {
            Close();
            UIManager::Ins().ShowWindow<PropSelectPresenter>(chest);
        });
    });
}

}
