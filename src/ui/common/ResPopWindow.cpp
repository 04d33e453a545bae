#include "ui/common/ResPopWindow.h"

#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/Define.h"
#include "meta/tables/ItemTables.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(ResPop, "ResPopWin", UILayer::TopWin, CacheTime::Once)
EXAMPLE(ResPop, 100001, 250, [] {})

namespace {

// ItemsGoCfg.GoInterface. Both begin in the garden; the campaign has no lock.
constexpr int baskets = 4, campaign = 5;
constexpr std::pair<int, EShopModule> sections[]{
    {1, EShopModule::Diamond},
    {2, EShopModule::Gold},
    {6, EShopModule::DailyShop},
};
constexpr std::pair<int, PlayerSystemUnlock> ways[]{
    {1, PlayerSystemUnlock::Shop},
    {2, PlayerSystemUnlock::Shop},
    {baskets, PlayerSystemUnlock::AFK},
    {6, PlayerSystemUnlock::Shop},
    {7, PlayerSystemUnlock::FightPastChallenge},
    {8, PlayerSystemUnlock::FightDay},
    {9, PlayerSystemUnlock::TaskDay},
    {10, PlayerSystemUnlock::DailyGiftPack},
};

const PlayerSystemUnlock* SystemOf(int way) {
    const auto* found = std::ranges::find(ways, way, &std::pair<int, PlayerSystemUnlock>::first);
    return found == std::end(ways) ? nullptr : &found->second;
}

bool Exists(int way) {
    const auto* system = SystemOf(way);
    return way == campaign || (system && CanGoTo(*system));
}

bool IsOpen(int way) {
    return way == campaign || PlayerManager::Ins().CheckSystemUnlock(*SystemOf(way), nullptr, true);
}

const char* TitleOf(int item) {
    if (item == ItemId::Diamond) return "Tips_diamond_error_1";
    return item == ItemId::Gold ? "Tips_coin_error_1" : "Tips_item_error_1";
}

void Follow(int way) {
    for (const auto& [number, section] : sections)
        if (number == way) return void(GoTo(section));
    if (way == campaign) return void(GoTo(EMainBtnTag::Combat));
    if (way == baskets && IsOpen(way)) GoTo(EMainBtnTag::Combat);
    GoTo(*SystemOf(way));
}

}

void ResPopPresenter::OnOpened(int item, int missing, std::function<void()> left) {
    const auto* row = TableManager::Ins().Row<ItemsGoCfg>(item);
    if (!row) return Close();
    const auto show = RewardTools::GetRewardShowById(item, 0);
    FillReward(view->panel->get<eng::ui::Component>("item"), show);
    const auto amount = fmt::format("[color=#db0000]{}[/color]", missing);
    view->panel->set({{"title", Text(TitleOf(item))},
                      {"title_content", eng::fill(Text(row->LackDes), show.Name, amount, show.Name)}});
    std::vector<int> shown;
    std::ranges::copy_if(row->GoInterface, std::back_inserter(shown), Exists);
    view->panel->get("text_tag").visible = !shown.empty();
    view->ways->setItems(shown, [this, left](eng::ui::Component& cell, int way) {
        cell.set("title", Text(fmt::format("lack_text_{}", way)));
        cell.get("btn").grey = !IsOpen(way);  // a tap says when it opens
        OnTap(cell.get("btn"), [this, way, left] {
            if (IsOpen(way)) {
                Close();
                if (left) left();
            }
            Follow(way);  // last: whoever is left may lead somewhere, too
        });
    });
}

}
