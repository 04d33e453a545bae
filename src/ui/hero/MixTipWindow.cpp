#include "ui/hero/MixTipWindow.h"

#include "framework/WindowExample.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/tables/HeroTables.h"
#include "ui/common/Cells.h"

namespace ZavUroz {

WINDOW(MixTip, "MixTipWin", UILayer::PopWin, CacheTime::Max, {.waitsForOpen = true})
EXAMPLE(MixTip, HeroSystemData::Ins().SortHero(SortModeType::Level))

void MixTipPresenter::OnOpened(std::vector<HeroUid> uids) {
    view->heroes->setItems(std::move(uids), [](eng::ui::Component& card, HeroUid uid) {
        const auto* hero = HeroSystemData::Ins().GetHero(uid);
        if (!hero) return;
        FillHero(card, HeroShowOf(*hero->Config(), hero->Lv));
        ExplainOnTap(card, hero->Config()->ID);
    });
}

}
