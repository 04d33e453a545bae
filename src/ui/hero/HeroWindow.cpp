#include "ui/hero/HeroWindow.h"

#include "engine/device/device.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroCompose.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/HeroTool.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ItemTables.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/Text.h"
#include "ui/hero/HeroComposeWindow.h"
#include "ui/hero/HeroInfoWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(Hero, "HeroWin", UILayer::BaseWin, CacheTime::Max)

static const Listed heroDot{
    RedDot{PlayerSystemUnlock::Hero1, [] { return HeroTool::CheckHeroBtnState() == BtnState::ShowRedPonit; }}};

namespace {

constexpr const char* knowsOfLevels = "HERO_SHOW_DIALOG";

PlayerSystemUnlock BedOf(int location) { return PlayerSystemUnlock(int(PlayerSystemUnlock::Hero1) + location); }

// One cell of the shelves. A row of them holds five; the last row of heroes is filled up with empty places.
struct Cell {
    enum class Type { Hero, Title, Item, Blank } type{};
    HeroUid hero{};
    ItemsStruct item{};
};
constexpr int perRow = 5;

eng::Vec2 SizeOf(Cell::Type type) {
    constexpr eng::Vec2 hero{200, 276}, title{1000, 84}, item{200, 180};
    return type == Cell::Type::Title ? title : type == Cell::Type::Item ? item : hero;
}

}

void HeroPresenter::OnCreated() {
    OnTap(*view->back, [] { GoTo(EMainBtnTag::Combat); });
    OnTap(*view->sort, [this] {
        sort_ = sort_ == SortModeType::Level ? SortModeType::Quality : SortModeType(int(sort_) + 1);
        RefreshView();
    });
    OnTap(*view->compose, [] { UIManager::Ins().ShowWindow<HeroComposePresenter>(); });
    for (const bool isCarried : {false, true}) {
        NamePart(isCarried ? "GetWearHero" : "GetGuideHeroItem", [=, this] { return FindGuideHero(isCarried); });
        Expose(isCarried ? "OnWearHeroClick" : "DoGuideHeroClick", [=, this] {
            if (auto* hero = FindGuideHero(isCarried)) hero->fireClick();
        });
    }
    NamePart("GetHeroToTrain", [this]() -> eng::ui::Node* {
        const auto formation = HeroRoleManager::Ins().GetAllHeroWithLocation();
        const auto hero = std::ranges::find_if(
            formation, [](const auto* each) { return each && HeroTool::CheckHeroCanUpgrade(*each); });
        return hero == formation.end() ? nullptr : view->beds->item(int(hero - formation.begin()));
    });
    OnTap(view->select->get("btn_close"), [this] {
        waiting_ = {};
        view->select->visible = false;
    });
}

// The hero whom the tutorial speaks of, in his bed or on the shelves; null: he is not there.
eng::ui::Node* HeroPresenter::FindGuideHero(bool isCarried) {
    const HeroCid guide{DataManager::GlobalCfgs(GlobalConfig::GuideInitHeroId).Int()};
    if (isCarried) {
        const auto* hero = HeroRoleManager::Ins().GetHeroDataWithCid(guide);
        return hero ? view->beds->item(hero->DressedIndex) : nullptr;
    }
    const auto shown = HeroSystemData::Ins().SortHero(sort_, true);
    const auto found =
        std::ranges::find_if(shown, [guide](HeroUid uid) { return HeroSystemData::Ins().GetHero(uid)->Cid == guide; });
    auto* cell = found == shown.end() ? nullptr : view->heroes->item(int(found - shown.begin()));
    return cell ? &cell->get("hero") : nullptr;
}

void HeroPresenter::OnOpened() {
    const auto stale = [this] { isStale_ = true; };  // hundreds may grow at once
    subs_[0] = HeroRoleManager::Ins().Changed.on(stale);
    subs_[1] = HeroSystemData::Ins().Added.on(stale);
    subs_[2] = RedDots::Ins().Changed.on(stale);  // he has gone for sap, and come back with some
    waiting_ = {};
    view->select->visible = false;
    RefreshView();
}

void HeroPresenter::OnClosed() { subs_ = {}; }

void HeroPresenter::OnUpdate(float) {
    if (isStale_) RefreshView();
}

void HeroPresenter::RefreshView() {
    isStale_ = false;
    static constexpr const char* titles[]{"Hero_04", "Hero_06", "Hero_05"};
    view->sort->set("title", Text(titles[int(sort_)]));
    view->compose->get("reddot").visible = HeroCompose::HasComposeableHero();
    ShowBeds();
    ShowShelves();
}

void HeroPresenter::ShowBeds() {
    const auto formation = HeroRoleManager::Ins().GetAllHeroWithLocation();
    view->beds->setCount(HeroRoleManager::MaxHeroCount, [this, formation](eng::ui::Component& bed, int location) {
        enum class State { Hero, Closed, Empty };
        const auto* hero = formation[std::size_t(location)];
        SystemUnlockStruct why;
        const bool isOpen = PlayerManager::Ins().CheckSystemUnlock(BedOf(location), &why, true);
        bed.set("state", !isOpen ? State::Closed : hero ? State::Hero : State::Empty);
        OnTap(bed, [this, location] { OnSelectIndexChange(location); });
        if (!isOpen) bed.set("lock/title", PlayerManager::Ins().SystemUnlockHud(why, false, false));
        if (!isOpen || !hero) return;
        const auto show = HeroShowOf(*hero->Config(), hero->Lv);
        const bool canGrow = HeroTool::CheckHeroCanUpgrade(*hero);
        bed.set({{"icon", show.Icon},
                 {"quality", show.Quality},
                 {"plate/title", fmt::format("Lv.{}", hero->Lv)},
                 {"arrow", canGrow},
                 {"red_dot", !canGrow && !hero->NewSkillIndexs.empty()}});
        bed.get<eng::ui::List>("list_star").setCount(show.QualityLv);
    });
}

void HeroPresenter::ShowShelves() {
    std::vector<Cell> cells;
    for (auto uid : HeroSystemData::Ins().SortHero(sort_, true)) cells.push_back({Cell::Type::Hero, uid});
    view->content->set("text_count", eng::fill(Text("Hero_Count"), int(cells.size())));
    view->content->get("nobody").visible = cells.empty();
    while (cells.size() % perRow) cells.push_back({Cell::Type::Blank});
    cells.push_back({Cell::Type::Title});
    for (auto type : {ResourceType::HeroCompose, ResourceType::HeroUpgrade})
        for (const auto& item : SimDataManager::Ins().GetSingleItemByType(type))
            cells.push_back({Cell::Type::Item, {}, item});

    std::vector<Cell::Type> types;
    for (const auto& cell : cells) types.push_back(cell.type);
    view->heroes->itemSize = [types](int index) { return SizeOf(types[std::size_t(index)]); };
    view->heroes->setItems(std::move(cells), [this](eng::ui::Component& item, const Cell& cell) {
        item.set("type", cell.type);
        if (cell.type == Cell::Type::Item) {
            auto& reward = item.get<eng::ui::Component>("item");
            FillReward(reward,
                       RewardTools::GetRewardShowById(cell.item.Id, cell.item.Config->Overlay ? cell.item.Num : 0));
            ExplainOnTap(reward, cell.item.Id, [] {});
        }
        const auto* hero = cell.type == Cell::Type::Hero ? HeroSystemData::Ins().GetHero(cell.hero) : nullptr;
        if (!hero) return;
        auto& card = item.get<eng::ui::Component>("hero");
        auto show = HeroShowOf(*hero->Config(), hero->Lv);
        show.RedDot = HeroTool::CheckHeroReddot(*hero);
        FillHero(card, show);
        OnTap(card, [uid = cell.hero] { UIManager::Ins().ShowWindow<HeroInfoPresenter>(uid); });
    });
}

// ---- Into the beds ----

void HeroPresenter::InfoHeroClick(HeroUid uid) {
    using Carried = HeroRoleManager::Carried;
    switch (HeroRoleManager::Ins().CarryHero(uid)) {
    case Carried::WithLevel: view->tasks.start(TellOfLevels()); [[fallthrough]];
    case Carried::Yes: return SoundManager::Ins().PlayEft(SoundNameDefine::TurnSelect);
    case Carried::IsThere: return SimTools::Refuse("Hero_18");
    case Carried::NoRoom: break;
    }
    const auto* hero = HeroSystemData::Ins().GetHero(uid);
    if (!hero) return;
    waiting_ = uid;
    FillHero(view->select->get<eng::ui::Component>("hero"), HeroShowOf(*hero->Config(), hero->Lv));
    view->select->visible = true;
}

void HeroPresenter::OnSelectIndexChange(int location) {
    SystemUnlockStruct why;
    if (!PlayerManager::Ins().CheckSystemUnlock(BedOf(location), &why, true)) {
        PlayerManager::Ins().SystemUnlockHud(why, true, true);
        return;
    }
    view->select->visible = false;
    auto& formation = HeroRoleManager::Ins();
    if (const auto uid = std::exchange(waiting_, HeroUid{}); uid != HeroUid{}) {
        if (formation.EquipHero(uid, location)) SoundManager::Ins().PlayEft(SoundNameDefine::TurnSelect);
    } else if (const auto* hero = formation.GetAllHeroWithLocation()[std::size_t(location)]) {
        UIManager::Ins().ShowWindow<HeroInfoPresenter>(hero->Uid);
    }
}

eng::Task<> HeroPresenter::TellOfLevels() {
    auto& prefs = eng::ins<eng::Prefs>();
    if (!prefs.text(knowsOfLevels).empty()) co_return;
    const auto answer = co_await ShowConfirmDialog(Text("Hero_22"), Text("Hero_23"), true, Text("Hero_24"), false);
    if (answer.Ticked) prefs.set(knowsOfLevels, "1");
}

}
