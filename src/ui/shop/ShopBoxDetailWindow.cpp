#include "ui/shop/ShopBoxDetailWindow.h"

#include "framework/WindowExample.h"
#include "meta/common/SimTools.h"
#include "meta/shop/ShopManager.h"
#include "ui/common/Cells.h"
#include "ui/common/Text.h"
#include "ui/hero/HeroInfoWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(ShopBoxDetail, "ShopBoxDetailWin", UILayer::PopWin, CacheTime::Max)
EXAMPLE(ShopBoxDetail, TreasureBoxType::Superior, Text("SHOP_HIGH_BOX_TEXT"))

void ShopBoxDetailPresenter::OnOpened(TreasureBoxType type, std::string odds) {
    view->panel->set("text_odds", odds);
    std::vector<BoxPoolShow> pools;
    for (const auto& [key, pool] : ShopManager::GetBoxPools(type)) pools.insert(pools.begin(), pool);
    view->pools->setItems(pools, [this](eng::ui::Component& cell, const BoxPoolShow& pool) {
        cell.set({{"state", !pool.IsS},
                  {"text_name",
                   fmt::format("[color=#{}]{}[/color]", SimTools::GetQualityTextColor(pool.Quality), pool.Name)},
                  {"text_title", pool.Title}});
        cell.get<eng::ui::List>("loader_list")
            .setItems(pool.ShowList, [this](eng::ui::Component& place, const HeroCfg* hero) {
                auto& card = place.get<eng::ui::Component>("comp");
                FillHero(card, HeroShowOf(*hero, 1));
                card.set("plate/title", Text(hero->HeroName));
                OnTap(card, [hero] { UIManager::Ins().ShowWindow<HeroInfoPresenter>(HeroCid{hero->ID}); });
            });
    });
}

}
