#include "ui/hero/HeroReturnWindow.h"

#include "framework/WindowExample.h"
#include "meta/common/Displays.h"
#include "meta/hero/HeroCompose.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/HeroTool.h"
#include "meta/items/RewardTools.h"
#include "meta/player/RedDot.h"
#include "ui/common/Cells.h"

namespace ZavUroz {

WINDOW(HeroReturn, "HeroReturnWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})
EXAMPLE(HeroReturn, HeroSystemData::Ins().SortHero(SortModeType::Level).at(0))

void HeroReturnPresenter::OnOpened(HeroUid uid) {
    const auto* hero = HeroSystemData::Ins().GetHero(uid);
    if (!hero || !hero->Config()) return Close();
    auto [form, refund] = HeroCompose::GetHeroReturnResource(hero->Cid);
    for (const auto& [item, count] : HeroTool::GetHeroUpgradeResource(*hero)) refund[item] += count;
    FillHero(*view->hero, HeroShowOf(*hero->Config(), hero->Lv));
    FillHero(*view->endHero, HeroShowOf(*form, 1));

    const auto rewards = RewardTools::CommonItemDict2RewardShowList(refund);
    view->refund->setItems(rewards, FillGift);
    OnTap(*view->confirm, [this, uid, rewards] {
        Close();
        if (HeroCompose::ReturnHero(uid) == HeroUid::None) return;
        RedDots::Ins().Renew();
        Displays::Ins().AfterSave([rewards] {
            if (const auto& show = Displays::Ins().Rewards) show(rewards, {}, "");
        });
    });
}

}
