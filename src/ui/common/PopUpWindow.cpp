#include "ui/common/PopUpWindow.h"

#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/garden/GardenManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/SkillTables.h"
#include "ui/battle/XCommonTools.h"
#include "ui/campaign/MainLevelWindow.h"
#include "ui/common/Bubble.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/PropSelectWindow.h"
#include "ui/common/Text.h"
#include "ui/hero/HeroInfoWindow.h"

namespace ZavUroz {

WINDOW(PopUp, "PopupWin", UILayer::RewardWin, CacheTime::Max)
EXAMPLE(PopUp, 100001, eng::Vec2{540, 960}, [] {})

void ShowPopUp(int id, eng::Vec2 place, std::function<void()> left) {
    auto& windows = UIManager::Ins();
    const auto* item = TableManager::Ins().Find<ItemsCfg>(id);
    if (!item || item->Type != int(ResourceType::SelectDrop))
        windows.ShowWindow<PopUpPresenter>(id, place, std::move(left));
    else if (auto* outer = windows.GetWindow<PropSelectInfoPresenter>())  // a chest in a chest
        outer->OnOpened(id);
    else
        windows.ShowWindow<PropSelectInfoPresenter>(id);
}

void ShowPrize(int id, const eng::ui::Node& cell) {
    if (RewardTools::GetRewardTypeById(id) == RewardType::Hero)
        UIManager::Ins().ShowWindow<HeroInfoPresenter>(HeroCid{id});
    else
        ShowPopUp(id, cell.toRoot({cell.width / 2, 0}), {});
}

// ItemsCfg.Obtain is 1, which leads home, or 2 and one of these. False: the player was told when it opens.
static bool Follow(const Ints& obtain) {
    if (obtain.size() < 2 || obtain[0] == 1) return GoTo(EMainBtnTag::Combat);
    switch (obtain[1]) {
    case 1: return GoTo(EMainBtnTag::Combat) && UIManager::Ins().ShowWindow<MainLevelPresenter>();
    case 3: return GoTo(EMainBtnTag::Test);
    case 4: return GoTo(PlayerSystemUnlock::Equip);
    case 5:  // they lie over the garden
        if (PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::TaskDay, nullptr, true))
            GoTo(EMainBtnTag::Combat);
        return GoTo(PlayerSystemUnlock::TaskDay);
    case 6: return GoTo(PlayerSystemUnlock::VirusHome) && GoTo(EMainBtnTag::Test);
    case 7: return GoTo(PlayerSystemUnlock::FightPastChallenge);
    default: return true;
    }
}

std::string DescriptionOf(int id) {
    if (const auto* item = TableManager::Ins().Find<ItemsCfg>(id)) return Text(item->TipsKey);
    if (const auto* hero = TableManager::Ins().Find<HeroCfg>(id)) return Text(hero->HeroDes);
    const auto* fruit = TableManager::Ins().Find<DivineTreeFruitCfg>(id);
    const auto* card =
        fruit && !fruit->SkillID.empty() ? TableManager::Ins().Row<SkillListCfg>(fruit->SkillID[0]) : nullptr;
    return card ? DAded::XCommonTools::CardText(*card) : "";
}

// Bees and flowerpots are in the garden, other items in his bag. None: seed bags open and cards begin when they come.
static std::optional<int> HeldOf(int id) {
    const auto* item = TableManager::Ins().Find<ItemsCfg>(id);
    const bool isCard = id >= ItemId::VipWeekCard && id <= ItemId::VipForeverCard;
    if (!item || isCard || item->Type == int(ResourceType::RandomDrop)) return std::nullopt;
    const auto& garden = GardenManager::Ins().Data;
    if (item->Type == int(ResourceType::Bee)) return garden.AllBeeCount;
    if (item->Type == int(ResourceType::Pot)) return int(garden.Plants->size());
    return SimDataManager::Ins().GetResItemNum(id);
}

void PopUpPresenter::OnCreated() {
    view->mask->touchBegin.add([this] {
        Close();
        eng::ins<eng::ui::Ui>().dropEcho();
    });
}

void PopUpPresenter::OnOpened(int id, eng::Vec2 place, std::function<void()> left) {
    SoundManager::Ins().PlayEft(SoundNameDefine::ClickTheButton);
    auto show = RewardTools::GetRewardShowById(id, 0);
    const auto held = HeldOf(id);
    FillReward(view->panel->get<eng::ui::Component>("top/item"), show);
    view->panel->set({{"top/title", show.Name},
                      {"top/title_have", eng::fill(Text("Popup_Have"), held.value_or(0))},
                      {"title_desc", DescriptionOf(id)}});
    view->panel->get("top/title_have").visible = held.has_value();
    const auto* item = left ? TableManager::Ins().Find<ItemsCfg>(id) : nullptr;
    view->way->visible = item && !item->Obtain.empty();
    if (view->way->visible) {
        view->way->set("title_from", item->ObtainKey.empty() ? "" : Text(item->ObtainKey));
        OnTap(view->way->get("btn_go"), [this, obtain = item->Obtain, left] {
            Close();
            if (Follow(obtain)) left();
        });
    }
    PlaceAbove(*view->panel, place);
}

}
