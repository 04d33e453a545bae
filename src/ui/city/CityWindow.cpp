#include "ui/city/CityWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/ChapterPass.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/CommonTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/campaign/MainLevelWindow.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/people/PlayerInfoWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(City, "CityWin", UILayer::BaseWin, CacheTime::Max)

namespace {

bool IsShown(const CityEntry& entry) {
    auto& player = PlayerManager::Ins();
    return (entry.IsNeverLocked ? player.SystemUnlock(entry.System) != nullptr
                                : player.CheckSystemCanShow(entry.System)) &&
           (!entry.IsOffered || entry.IsOffered()) && (!entry.SecondsLeft || entry.SecondsLeft() != 0);
}

std::vector<CityButton> ButtonsOfSystems(ECityListType side) {
    std::vector<const CityEntry*> entries;
    for (auto* entry = Listed<CityEntry>::first; entry; entry = entry->next)
        if (entry->Side == side && IsShown(*entry)) entries.push_back(entry);
    std::ranges::sort(entries, {}, &CityEntry::System);
    std::vector<CityButton> buttons;
    for (const auto* entry : entries) {
        const auto& row = *PlayerManager::Ins().SystemUnlock(entry->System);
        const bool isTimed = entry->SecondsLeft && entry->SecondsLeft() > 0;
        const BtnState state = Badge(entry->System);
        buttons.push_back({.Name = std::string(eng::nameOf(entry->System)),
                           .Icon = row.Icon,
                           .Title = row.SystemName,
                           .State = state == BtnState::Lock && entry->IsNeverLocked ? BtnState::HideRedPoint : state,
                           .SecondsLeft = isTimed ? entry->SecondsLeft : nullptr,
                           .IsTimed = isTimed,
                           .IsLively = entry->IsLively,
                           .Open = [system = entry->System] { GoTo(system); }});
    }
    return buttons;
}

// Only one stands at the top.
std::vector<CityButton> ButtonsOfEvents(ActivePosition side) {
    const auto& events = OperationActivityManager::Ins();
    std::vector<CityButton> buttons;
    for (const auto& show : events.Shows()) {
        const auto left = Until(events.GetEndTime(show));
        if (show.Position != side || left() < 1 || !HasWindow(show)) continue;
        if (side == ActivePosition::Up && !buttons.empty()) {
            eng::log(
                eng::Level::Error,
                "右上角位置配了多个活动,赶紧检查activecenter Position字段 (two buttons want the place at the top)");
            break;
        }
        buttons.push_back({.Name = fmt::format("ActiveBtn_{}", show.GroupId),
                           .Icon = show.GroupShow,
                           .Title = show.GroupOpenTitle,
                           .State = events.GetBtnState(show),
                           .SecondsLeft = left,
                           .IsTimed = show.IsShowCount,
                           .Open = [id = show.GroupId] { EnterActivityGroup(id); }});
    }
    return buttons;
}

// They fill one column after the other, from the edge inwards. Those in the middle begin below the event at the top.
int Arrange(std::vector<CityButton>& buttons, ActivePosition side) {
    const bool isLeft = side == ActivePosition::Left;
    if (!isLeft && side != ActivePosition::Right) return 1;
    constexpr int rows = 3;             // down to the hedge; the heroes behind it stay free
    const int beside = isLeft ? 2 : 1;  // columns that end before the event
    if (!ButtonsOfEvents(ActivePosition::Up).empty())
        for (int top = beside * rows; top < std::ssize(buttons); top += rows)
            buttons.insert(buttons.begin() + top, CityButton{});
    const int columns = std::max((int(buttons.size()) + rows - 1) / rows, 1);
    std::vector<CityButton> places(std::size_t(columns) * std::min<std::size_t>(rows, buttons.size()));
    for (int i = 0; i < std::ssize(buttons); i++) {
        const int column = isLeft ? i / rows : columns - 1 - i / rows;
        places[std::size_t(i % rows * columns + column)] = std::move(buttons[std::size_t(i)]);
    }
    buttons = std::move(places);
    return columns;
}

void FillButton(eng::ui::Component& cell, const CityButton& button) {
    cell.set({{"round/icon", PathDF::Common + button.Icon},
              {"text_name", LanguageManager::Ins().GetString(button.Title)},
              {"status", button.State},
              {"isTimed", button.IsTimed}});
    cell.name = button.Name;
    cell.click.set(button.Open);
    if (button.IsLively) cell.transition("anim").play(-1);
}

}

void CityPresenter::OnCreated() {
    OnTap(*view->avatar, [] { UIManager::Ins().ShowWindow<PlayerInfoPresenter>(); });
    auto& task = view->content->get(view->task.Path);
    NamePart("GetMainTaskGuide", [&task] { return &task; });
    Expose("OnMainTaskClickGuide", [] {});  // he only looks at it
    Expose("OnMainTaskCompleteClickGuide", [&task] { task.fireClick(); });
    NamePart("GetChallengeGuide", [this] { return &view->adventure->get("icon"); });
    Expose("OnChallengeClickGuide", [this] { view->adventure->fireClick(); });
    columns_ = {{ActivePosition::Left, &*view->left, {}},
                {ActivePosition::Right, &*view->right, {}},
                {ActivePosition::RightTop, &*view->rightTop, {}},
                {ActivePosition::Up, &*view->up, {}}};
    auto& events = eng::ins<eng::Events>();
    for (const auto& event : {EventConfig::CityLvUp, EventConfig::EXPChange})
        subs_.push_back(events.on(event, [this] { RefreshLevel(); }));
    subs_.push_back(events.on(EventConfig::EXPChange, [] { SoundManager::Ins().PlayEft(SoundNameDefine::ExpAdd); }));
    subs_.push_back(RedDots::Ins().Changed.on([this] { RefreshAllBtn(); }));
}

void CityPresenter::OnOpened() {
    RefreshAllBtn();
    RefreshLevel();
    const int level = SimDataManager::Ins().LevelDB.CurrentLevel;
    if (const auto* row = TableManager::Ins().Find<XLevelCfg>(level))
        view->adventure->set("text_level", LanguageManager::Ins().GetString(row->Title));
    OnTap(*view->adventure, [] { UIManager::Ins().ShowWindow<MainLevelPresenter>(); });
}

void CityPresenter::RefreshAllBtn() {
    for (auto& column : columns_) RefreshList(column);
    view->adventure->get("red_dot").visible = HasBasketWaiting();
    SetPlayerInfo();
}

void CityPresenter::RefreshList(Column& column) {
    auto buttons = ButtonsOfSystems(ECityListType(column.side));
    std::ranges::move(ButtonsOfEvents(column.side), std::back_inserter(buttons));
    column.shown.clear();
    for (const auto& button : buttons) NamePart(button.Name, [this, name = button.Name] { return GetBtnByName(name); });
    column.list->columns = Arrange(buttons, column.side);
    for (const auto& button : buttons) column.shown.push_back(button.Name);
    column.list->setItems(std::move(buttons), [this](eng::ui::Component& cell, const CityButton& button) {
        if (!button.Open) {
            cell.alpha = 0;
            cell.touchable = false;
            return;
        }
        FillButton(cell, button);
        if (button.SecondsLeft)
            CountDown(cell.get("timer/title"), {.Left = button.SecondsLeft, .Over = [this] { RefreshAllBtn(); }});
    });
}

eng::ui::Component* CityPresenter::GetBtnByName(std::string_view name) {
    for (const auto& column : columns_)
        for (int i = 0; i < std::ssize(column.shown); i++)
            if (column.shown[std::size_t(i)] == name) return column.list->item(i);
    return nullptr;
}

eng::Task<> CityPresenter::FlyLight(eng::Vec2 from, PlayerSystemUnlock system) {
    constexpr float seconds = 1;
    RefreshAllBtn();
    const auto* button = GetBtnByName(eng::nameOf(system));
    if (!button) co_return;
    const eng::Ref<eng::ui::Node> sky = *view->sky;
    auto& light = view->sky->get("light");
    light.x = from.x;
    light.y = from.y;
    sky->visible = true;
    co_await eng::moveTo(light, button->toRoot({button->width / 2, button->width / 2}), seconds).finished();
    if (sky) sky->visible = false;
}

std::optional<eng::Vec2> CityPresenter::PlaceOf(int item) {
    if (item == ItemId::Exp) {
        const auto& level = view->content->get("Btn_Level/text_prosperity_level");
        return level.toRoot({level.width / 2, level.height / 2});
    }
    if (item == ItemId::Gold || item == ItemId::Diamond) return view->money.PlaceOf(item);
    const auto* bag = GetBtnByName(eng::nameOf(PlayerSystemUnlock::Bag));
    if (!bag || !UIManager::Ins().IsOnlyCityView()) return std::nullopt;
    return bag->toRoot({bag->width / 2, bag->width / 2});
}

void CityPresenter::SetPlayerInfo() {
    auto& player = PlayerManager::Ins();
    FillPortrait(*view->avatar, player.PlayerData.AvatarID, player.PlayerData.AvatarFrameID);
    view->content->set("text_nickname", player.GetPlayerName());
    view->avatar->get("red_dot").visible = std::ranges::any_of(
        TableManager::Ins().Rows<PlayerIconCfg>(), [&](auto& icon) { return player.IsNewUnlockAvatar(icon.ID); });
}

void CityPresenter::RefreshLevel() {
    const auto& player = PlayerManager::Ins();
    const auto* row = TableManager::Ins().Find<PlayerExpCfg>(player.GetLv());
    view->content->set("Btn_Level/text_prosperity_level", fmt::format("Lv.{}", player.GetLv()));
    if (!row || row->Exp < 1)  // nobody grows beyond this level
        return view->content->set({{"Btn_Level/bar", 100}, {"Btn_Level/bar/title", player.GetEXP()}});
    view->content->set({{"Btn_Level/bar", player.GetEXP() * 100 / row->Exp},
                        {"Btn_Level/bar/title", fmt::format("{}/{}", player.GetEXP(), row->Exp)}});
}

}
