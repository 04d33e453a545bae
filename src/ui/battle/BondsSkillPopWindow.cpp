#include "ui/battle/BondsSkillPopWindow.h"

#include "data/TableManager.h"
#include "engine/device/input.h"
#include "framework/WindowExample.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/SkillTables.h"

namespace DAded {

WINDOW(BondsSkillPop, "X_BondsSkillPopWin", UILayer::PopWin, CacheTime::Max)
EXAMPLE(BondsSkillPop, 1001, eng::Vec2{540, 1200}, BondsSkillPopPresenter::Side::Left)

namespace {
constexpr float fromLeft = 250, fromRight = 200, abovePlace = 24;
}

void BondsSkillPopPresenter::ShowBondsSkillPop(int card, eng::Vec2 place, Side side) {
    auto& windows = UIManager::Ins();
    if (auto* open = windows.GetWindow<BondsSkillPopPresenter>())
        open->SetView(card, place, side);
    else
        windows.ShowWindow<BondsSkillPopPresenter>(card, place, side);
}

void BondsSkillPopPresenter::SetView(int card, eng::Vec2 place, Side side) {
    const auto* row = TableManager::Ins().Row<SkillListCfg>(card);
    if (!row) return;
    auto& texts = LanguageManager::Ins();
    auto& panel = *view->panel;
    panel.set({{"text_title", texts.GetString(row->SkillName)}, {"text_des", texts.GetString(row->SkillBattleText)}});
    panel.settle();
    const bool isBeside = side == Side::Left;  // a rival's buttons stand at the right edge, below his health
    panel.x = isBeside ? fromLeft : view->content->width - fromRight - panel.width;
    panel.y = isBeside ? place.y : place.y - panel.height - abovePlace;
    panel.visible = true;
}

void BondsSkillPopPresenter::OnUpdate(float) {
    if (!eng::ins<eng::Input>().held) view->panel->visible = false;
}

}
