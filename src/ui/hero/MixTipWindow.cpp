#include "ui/hero/MixTipWindow.h"

#include "meta/hero/HeroSystemData.h"
#include "ui/common/Cells.h"

namespace ZavUroz {

WINDOW(MixTip, "MixTipWin", Tessel::UILayer::PopWin, Tessel::CacheTime::Max, {.waitsForOpen = true})

void MixTipPresenter::OnOpened(std::vector<HeroUid> uids) {
    view->heroes->setItems(std::move(uids), [](eng::ui::Component& card, HeroUid uid) {
        const auto* hero = HeroSystemData::Ins().GetHero(uid);
        if (hero) FillHero(card, HeroShowOf(*hero->Config(), hero->Lv));
    });
}

}
