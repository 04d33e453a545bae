#include "ui/city/CityWindow.h"

#include "data/TableManager.h"
#include "framework/SceneManager.h"
#include "meta/common/Numbers.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"
#include "ui/battle/XScene.h"

#include <fmt/format.h>

namespace ZavUroz {
using MainGame::LanguageManager, MainGame::PlayerManager;

WINDOW(City, "CityWin", Tessel::UILayer::BaseWin, Tessel::CacheTime::Max)

namespace {

enum class Place { Hero, Empty, Closed };

void FillPlace(eng::ui::Component& place, int location, const HeroData* hero) {
    const bool isOpen =
        PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock(int(PlayerSystemUnlock::Hero1) + location));
    place.set("state", hero ? Place::Hero : isOpen ? Place::Empty : Place::Closed);
    if (!hero) return;
    const HeroCfg& form = *hero->Config();
    place.set({{"n22", SimTools::GetFloorQualityBgIcon(form.Quality)},
               {"icon", form.HeroIcon},
               {"text_level", fmt::format("Lv.{}", hero->Lv)}});
    place.get<eng::ui::List>("list_star").setCount(form.QualityLv);
}

}

void CityPresenter::OnCreated() {
    auto& events = eng::ins<eng::Events>();
    for (const auto& event : {EventConfig::CityLvUp, EventConfig::EXPChange})
        subs_.push_back(events.on(event, [this] { RefreshLevel(); }));
    subs_.push_back(events.on(EventConfig::OnResourceChange, [this] { RefreshResources(); }));
    // Money that flies counts when it has arrived.
    for (const auto& event : {EventConfig::OnGoldChange, EventConfig::OnDiamondChange, EventConfig::OnTicketChange})
        subs_.push_back(events.on(event, [this] { RefreshResources(); }));
    subs_.push_back(HeroRoleManager::Ins().Changed.on([this] { RefreshFormation(); }));
}

void CityPresenter::OnOpened() {
    view->content->get("com_avator/level").visible = false;
    RefreshLevel();
    RefreshResources();
    RefreshFormation();
    const int level = SimDataManager::Ins().LevelDB.CurrentLevel;
    if (const auto* row = Tessel::TableManager::Ins().Find<XLevelCfg>(level))
        view->adventure->set("text_level", LanguageManager::Ins().GetString(row->Title));
    OnTap(*view->adventure,
          [level] { Tessel::SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::Main, level); });
}

void CityPresenter::RefreshLevel() {
    const auto& player = PlayerManager::Ins();
    const auto* row = Tessel::TableManager::Ins().Find<PlayerExpCfg>(player.GetLv());
    view->content->set("Btn_Level/text_prosperity_level", fmt::format("Lv.{}", player.GetLv()));
    if (!row || row->Exp < 1)  // nobody grows beyond this level
        return view->content->set({{"Btn_Level/bar", 100}, {"Btn_Level/bar/title", player.GetEXP()}});
    view->content->set({{"Btn_Level/bar", player.GetEXP() * 100 / row->Exp},
                        {"Btn_Level/bar/title", fmt::format("{}/{}", player.GetEXP(), row->Exp)}});
}

void CityPresenter::RefreshResources() {
    const auto show = [this](const char* box, int item) {
        const int count = SimDataManager::Ins().GetResItemNum(item);
        view->content->set(fmt::format("ResBar/{}", box), MainGame::CommonTools::FormatNum(count));
    };
    show("gold", ItemId::Gold);
    show("diamond", ItemId::Diamond);
    show("ticket", ItemId::Ticket);
}

void CityPresenter::RefreshFormation() {
    const auto heroes = HeroRoleManager::Ins().GetAllHeroWithLocation();
    view->formation->setCount(int(heroes.size()), [heroes](eng::ui::Component& place, int location) {
        FillPlace(place, location, heroes[std::size_t(location)]);
    });
}

}
