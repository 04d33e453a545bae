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
#include "ui/common/Bubble.h"
#include "ui/common/Cells.h"
#include "ui/common/PropSelectWindow.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(PopUp, "PopupWin", UILayer::RewardWin, CacheTime::Max)
EXAMPLE(PopUp, 100001, eng::Vec2{540, 960})

void ShowPopUp(int id, eng::Vec2 place) {
    auto& windows = UIManager::Ins();
    const auto* item = TableManager::Ins().Find<ItemsCfg>(id);
    if (item && item->Type == int(ResourceType::SelectDrop))
        windows.ShowWindow<PropSelectPresenter>(id, PropSelectPresenter::Mode::Look);
    else
        windows.ShowWindow<PopUpPresenter>(id, place);
}

static std::string DescriptionOf(int id) {
    if (const auto* item = TableManager::Ins().Find<ItemsCfg>(id)) return Text(item->TipsKey);
    if (const auto* hero = TableManager::Ins().Find<HeroCfg>(id)) return Text(hero->HeroDes);
    const auto* fruit = TableManager::Ins().Find<DivineTreeFruitCfg>(id);
    const auto* card =
        fruit && !fruit->SkillID.empty() ? TableManager::Ins().Row<SkillListCfg>(fruit->SkillID[0]) : nullptr;
    return card ? DAded::XCommonTools::CardText(*card) : "";
}

void PopUpPresenter::OnOpened(int id, eng::Vec2 place) {
    SoundManager::Ins().PlayEft(SoundNameDefine::ClickTheButton);
    auto show = RewardTools::GetRewardShowById(id, 0);
    const int held = show.Type == RewardType::Item ? SimDataManager::Ins().GetResItemNum(id) : 0;
    FillReward(view->panel->get<eng::ui::Component>("top/item"), show);
    view->panel->set({{"top/title", show.Name},
                      {"top/title_have", eng::fill(Text("Popup_Have"), held)},
                      {"title_desc", DescriptionOf(id)}});
    view->panel->get("top/title_have").visible = show.Type == RewardType::Item;
    PlaceBubble(*view->panel, place);
}

}
