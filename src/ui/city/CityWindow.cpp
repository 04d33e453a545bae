#include "ui/city/CityWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/SceneManager.h"
#include "meta/common/GameConfig.h"
#include "meta/common/Numbers.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/CommonTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"
#include "ui/battle/XScene.h"
#include "ui/common/LiveTexts.h"

#include <fmt/format.h>

namespace ZavUroz {
using MainGame::LanguageManager, MainGame::PlayerManager;
using Tessel::Listed, Tessel::UIManager;

WINDOW(City, "CityWin", Tessel::UILayer::BaseWin, Tessel::CacheTime::Max)

namespace {

constexpr const char* campaign = "MainLevel";  // the window where the player chooses what to defend

bool IsShown(const CityEntry& entry) {
    return PlayerManager::Ins().CheckSystemCanShow(entry.System) && (!entry.IsOffered || entry.IsOffered()) &&
           (!entry.SecondsLeft || entry.SecondsLeft() > 0);
}

void FillEntry(eng::ui::Component& button, const CityEntry* entry) {
    const auto& row = *PlayerManager::Ins().SystemUnlock(entry->System);
    button.set({{"round/icon", Tessel::PathDF::Common + row.Icon},
                {"text_name", LanguageManager::Ins().GetString(row.SystemName)},
                {"status", Badge(entry->System)},
                {"isTimed", entry->SecondsLeft != nullptr}});
    button.click.set([system = entry->System] { GoTo(system); });
    if (entry->IsLively) button.transition("anim").play(-1);
}

}

void CityPresenter::OnCreated() {
    view->avatar->get("level").visible = false;
    columns_ = {{ECityListType::Left, &*view->left, {}},
                {ECityListType::Right, &*view->right, {}},
                {ECityListType::RightTop, &*view->rightTop, {}}};
    for (auto* entry = Listed<CityEntry>::first; entry; entry = entry->next)
        NamePart(std::string(eng::nameOf(entry->System)),
                 [this, system = entry->System] { return GetBtnByName(system); });
    auto& events = eng::ins<eng::Events>();
    for (const auto& event : {EventConfig::CityLvUp, EventConfig::EXPChange})
        subs_.push_back(events.on(event, [this] { RefreshLevel(); }));
    subs_.push_back(RedDots::Ins().Changed.on([this] { RefreshAllBtn(); }));
}

void CityPresenter::OnOpened() {
    RefreshAllBtn();
    RefreshLevel();
    const int level = SimDataManager::Ins().LevelDB.CurrentLevel;
    if (const auto* row = Tessel::TableManager::Ins().Find<XLevelCfg>(level))
        view->adventure->set("text_level", LanguageManager::Ins().GetString(row->Title));
    OnTap(*view->adventure, [level] {
        if (UIManager::IsRegistered(campaign))
            UIManager::Ins().ShowWindowWithName(campaign);
        else
            Tessel::SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::Main, level);
    });
}

void CityPresenter::RefreshAllBtn() {
    for (auto& column : columns_) RefreshList(column);
    SetPlayerInfo();
}

void CityPresenter::RefreshList(Column& column) {
    column.shown.clear();
    for (auto* entry = Listed<CityEntry>::first; entry; entry = entry->next)
        if (entry->Side == column.side && IsShown(*entry)) column.shown.push_back(entry);
    std::ranges::sort(column.shown, {}, &CityEntry::System);
    column.list->setItems(column.shown, [this](eng::ui::Component& button, const CityEntry* entry) {
        FillEntry(button, entry);
        if (entry->SecondsLeft)
            CountDown(button.get("timer/title"), {.Left = entry->SecondsLeft, .Over = [this] { RefreshAllBtn(); }});
    });
}

eng::ui::Component* CityPresenter::GetBtnByName(PlayerSystemUnlock system) {
    for (const auto& column : columns_)
        for (int i = 0; i < std::ssize(column.shown); i++)
            if (column.shown[std::size_t(i)]->System == system) return column.list->item(i);
    return nullptr;
}

std::optional<eng::Vec2> CityPresenter::PlaceOf(int item) {
    if (item == ItemId::Exp) return view->avatar->toRoot({view->avatar->width / 2, view->avatar->height / 2});
    if (const auto place = view->money.PlaceOf(item)) return place;
    const auto* bag = GetBtnByName(PlayerSystemUnlock::Bag);
    if (!bag || !UIManager::Ins().IsOnlyCityView()) return std::nullopt;
    return bag->toRoot({bag->width / 2, bag->width / 2});
}

void CityPresenter::SetPlayerInfo() {
    auto& player = PlayerManager::Ins();
    if (const auto* avatar = player.GetPlayerAvatar()) view->avatar->set("icon", Tessel::PathDF::Common + avatar->Icon);
    if (const auto* frame = player.GetPlayerAvatarFrame())
        view->avatar->set("frame", Tessel::PathDF::Common + frame->Icon);
    view->content->set("text_nickname", player.GetPlayerName());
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

}
