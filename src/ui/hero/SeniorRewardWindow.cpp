#include "ui/hero/SeniorRewardWindow.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/WindowExample.h"
#include "meta/common/GameRules.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/HeroTool.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/items/ShowSeniorRewardData.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/SkillTables.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Cells.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(SeniorReward, "SeniorRewardWin", UILayer::SeniorRewardWin, CacheTime::Max, {.waitsForOpen = 1})
EXAMPLE(SeniorReward, TableManager::Ins().Rows<HeroCfg>().at(0).ID)

void RevealReward(int id, bool always, HeroUid grown) {
    const auto shown = always ? SeniorRewardShowType::Always : CommonTools::GetFirstShowTypeById(id);
    if (shown == SeniorRewardShowType::None) return;
    if (shown == SeniorRewardShowType::Once && !LocalDataManager::Ins().GetData<ShowSeniorRewardData>().Meet(id))
        return;
    // Decided now: others of his kind may join while he waits for his turn.
    const auto* hero = TableManager::Ins().Find<HeroCfg>(id);
    const bool isNew = hero && HeroSystemData::Ins().Newcomers.erase(hero->HeroType) > 0;
    eng::App::current().tasks.start(UIManager::Ins().ShowInTurn<SeniorRewardPresenter>(id, grown, isNew));
}

// The earth trembles, then he lands.
static eng::Task<> Sound() {
    SoundManager::Ins().PlayEft(SoundNameDefine::BossBrith);
    co_await eng::delay(600, eng::Clock::Real);
    SoundManager::Ins().PlayEft(SoundNameDefine::CityLevelUp);
}

void SeniorRewardPresenter::OnOpened(int id, HeroUid grown, bool isNew) {
    view->tasks.start(Sound());
    const auto* hero = TableManager::Ins().Find<HeroCfg>(id);
    const auto* item = hero ? nullptr : TableManager::Ins().Find<ItemsCfg>(id);
    const int quality = hero ? hero->Quality : item ? item->Quality : 1;
    view->action->set({{"bg_color", quality == int(EQuality::Purple) ? 0
                                    : quality == int(EQuality::Gold) ? 1
                                                                     : 2},
                       {"info_type", hero != nullptr},
                       {"s", hero && hero->Rarity == 100}});
    if (item)
        view->action->set({{"loader_heroIcon", PathDF::Common + item->Icon},
                           {"text_name", Text(item->NameKey)},
                           {"skill/text_skill_title", Text(item->NameKey)},
                           {"skill/text_skill_des", Text(item->TipsKey)},
                           {"skill/icon_skill", PathDF::Common + item->Icon}});
    if (!hero) return view->others->setCount(0);

    int attack = HeroTool::GetHpAndAtk(*hero, 1).atk;
    if (const auto* same = HeroSystemData::Ins().GetHero(grown))
        attack = PeripheryAttr(*same).GetValue(AttrType::BasicAtk);
    const char* news = grown != HeroUid::None ? "Senior_Hat" : isNew ? "Senior_Hero" : "Senior_OneMore";
    view->action->set({{"loader_heroIcon", HeroShowOf(*hero, 1).Icon},
                       {"text_title", fmt::format("[color=#FFFF66,#FFBF26]{}[/color]", Text(news))},
                       {"text_name", Text(hero->HeroName)}});
    if (const auto* card = hero->SkillID.empty() ? nullptr : TableManager::Ins().Row<SkillListCfg>(hero->SkillID[0]))
        view->action->set({{"skill/text_skill_title", Text(card->SkillName)},
                           {"skill/text_skill_des", DAded::XCommonTools::CardText(*card, attack)},
                           {"skill/icon_skill", PathDF::Common + card->SkillIcon}});
    constexpr std::size_t most = 5;
    std::vector<std::string> others;
    for (const auto* other : HeroRoleManager::Ins().GetAllHeroWithLocation())
        if (other && other->Config()->HeroType != hero->HeroType && others.size() < most)
            others.push_back(HeroShowOf(*other->Config(), 1).Icon);
    view->others->setItems(others, [](eng::ui::Component& cell, const std::string& icon) { cell.set("icon", icon); });
}

}
