#include "ui/common/PopUpWindow.h"

#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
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

// ItemsCfg.Obtain is 1, which leads home, or 2 and one of these: the campaign, and what the player may not have yet.
static constexpr int campaign = 1;
static constexpr std::pair<int, PlayerSystemUnlock> ways[]{
    {3, PlayerSystemUnlock::FightDay}, {5, PlayerSystemUnlock::TaskDay}, {7, PlayerSystemUnlock::FightPastChallenge}};

static std::function<bool()> WayTo(int id) {
    const auto* item = TableManager::Ins().Find<ItemsCfg>(id);
    if (!item || item->Obtain.empty()) return {};
    if (item->Obtain.size() < 2 || item->Obtain[0] == 1) return [] { return GoTo(EMainBtnTag::Combat); };
    if (item->Obtain[1] == campaign)
        return [] { return GoTo(EMainBtnTag::Combat) && UIManager::Ins().ShowWindow<MainLevelPresenter>(); };
    for (const auto& [way, system] : ways)
        if (way == item->Obtain[1] && CanGoTo(system)) return [system] { return GoTo(system); };
    return {};
}

static std::string DescriptionOf(int id) {
    if (const auto* item = TableManager::Ins().Find<ItemsCfg>(id)) return Text(item->TipsKey);
    if (const auto* hero = TableManager::Ins().Find<HeroCfg>(id)) return Text(hero->HeroDes);
    const auto* fruit = TableManager::Ins().Find<DivineTreeFruitCfg>(id);
    const auto* card =
        fruit && !fruit->SkillID.empty() ? TableManager::Ins().Row<SkillListCfg>(fruit->SkillID[0]) : nullptr;
    return card ? DAded::XCommonTools::CardText(*card) : "";
}

void PopUpPresenter::OnOpened(int id, eng::Vec2 place, std::function<void()> left) {
    SoundManager::Ins().PlayEft(SoundNameDefine::ClickTheButton);
    auto show = RewardTools::GetRewardShowById(id, 0);
    const int held = show.Type == RewardType::Item ? SimDataManager::Ins().GetResItemNum(id) : 0;
    FillReward(view->panel->get<eng::ui::Component>("top/item"), show);
    view->panel->set({{"top/title", show.Name},
                      {"top/title_have", eng::fill(Text("Popup_Have"), held)},
                      {"title_desc", DescriptionOf(id)}});
    view->panel->get("top/title_have").visible = show.Type == RewardType::Item;
    const auto go = left ? WayTo(id) : nullptr;
    view->way->visible = bool(go);
    if (go) {
        view->way->set("title_from", Text(TableManager::Ins().Row<ItemsCfg>(id)->ObtainKey));
        OnTap(view->way->get("btn_go"), [this, go, left] {
            Close();
            if (go()) left();
        });
    }
    PlaceBubble(*view->panel, place);
}

}
