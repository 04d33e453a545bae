#include "ui/hero/MixTipWindow.h"

#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/Define.h"
#include "meta/tables/HeroTables.h"
#include "ui/common/Cells.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(MixTip, "MixTipWin", UILayer::PopWin, CacheTime::Max, {.waitsForOpen = 1})
EXAMPLE(MixTip, HeroSystemData::Ins().SortHero(SortModeType::Level))

// Whoever stands for those who have gone into the pot.
static void ShowCards(eng::ui::Component& cards) {
    std::vector<const HeroCfg*> heroes, shown;
    for (const HeroCfg& hero : TableManager::Ins().Rows<HeroCfg>())
        if (hero.Quality < int(EQuality::Purple)) heroes.push_back(&hero);
    eng::ins<eng::LookRandom>().shuffle(heroes);
    constexpr std::size_t places = 5;
    for (const auto* hero : heroes) {  // each of them once, in whatever form
        if (shown.size() == places || std::ranges::count(shown, hero->HeroName, &HeroCfg::HeroName)) continue;
        FillHero(cards.get<eng::ui::Component>(fmt::format("hero{}", shown.size())), HeroShowOf(*hero, 1));
        shown.push_back(hero);
    }
}

void MixTipPresenter::OnOpened(std::vector<HeroUid> uids) {
    ShowCards(*view->cards);
    view->heroes->setItems(std::move(uids), [](eng::ui::Component& card, HeroUid uid) {
        const auto* hero = HeroSystemData::Ins().GetHero(uid);
        if (!hero) return;
        FillHero(card, HeroShowOf(*hero->Config(), hero->Lv));
        ExplainOnTap(card, hero->Config()->ID);
    });
}

}
