#include "ui/hero/HeroComposeResultWindow.h"

#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/HeroTables.h"
#include "ui/common/Cells.h"
#include "ui/hero/HeroGains.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(HeroComposeResult, "HeroComposeResultWin", UILayer::PopWin, CacheTime::Max)
EXAMPLE(HeroComposeResult, &TableManager::Ins().Rows<HeroCfg>().at(0), &TableManager::Ins().Rows<HeroCfg>().at(1), 12)

void HeroComposeResultPresenter::OnOpened(const HeroCfg* before, const HeroCfg* after, int level) {
    const auto show = HeroShowOf(*after, level);
    view->content->set({{"hero", show.Icon},
                        {"title/title", LanguageManager::Ins().GetString(after->HeroName)},
                        {"plate/title", fmt::format("Lv.{}/{}", level, after->HeroLv)}});
    view->content->get<eng::ui::List>("list_star").setCount(show.QualityLv);
    ShowHeroGains(*view->gains, *before, *after, level);
}

}
