#include "ui/battle/XRoleDetailWindow.h"

#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/common/GameRules.h"
#include "meta/guide/GuideManager.h"
#include "meta/hero/PeripheryAttr.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XRoleDetail, "X_RoleDetail", UILayer::PopWin, CacheTime::Once)
EXAMPLE(XRoleDetail, &Fought(), Fought().grid.In(BagGrid::Place::Row).at(0), [] {})

// The first battle teaches buying before it lets anybody sell.
bool XRoleDetailPresenter::MaySell(const BaseBattle& battle, const RoleEntity& role) const {
    const auto& guide = GuideManager::Ins();
    constexpr int lesson = 2;  // waves
    return role.Item.IsBuy && battle.bag.SellPrice(role) > 0 &&
           (!guide.CheckSystemGuide() || guide.CheckGuideCombatComplete() || battle.waves.CurrentWaveIndex >= lesson);
}

void XRoleDetailPresenter::OnOpened(const BaseBattle* battle, const RoleEntity* role, std::function<void()> sell) {
    const auto& hero = *role->Hero;
    const auto& fight = *role->HeroFightCfg;
    const std::size_t star = std::size_t(std::max(role->Item.Star, 1)) - 1;
    auto& tables = TableManager::Ins();
    const auto* card = hero.SkillID.empty() ? nullptr : tables.Row<SkillListCfg>(hero.SkillID[0]);
    const auto* skill = card && !card->SkillEffect.empty() ? tables.Row<SkillCfg>(card->SkillEffect[0]) : nullptr;

    double ratio = 0;
    if (star < fight.HeroStarAtk.size() && fight.HeroStarAtk[star].size() > 1 &&
        fight.HeroStarAtk[star][0] == int(AttrType::BasicAtk))
        ratio = fight.HeroStarAtk[star][1] / 10000.;
    const double attack = ratio * PeripheryAttr(role->HeroData).GetValue(AttrType::BasicAtk);

    auto& action = *view->action;
    const std::string level = role->CanMix() ? fmt::format("Lv.{}", role->Item.Star) : "Lv.Max";
    action.pages("isSSR").set(hero.Rarity == 100);
    action.pages("star").set(int(star));
    const std::string& model = star < fight.HeroStarModel.size() ? fight.HeroStarModel[star] : hero.HeroIcon;
    action.set({{"text_roleName", Text(hero.HeroName) + " " + level},
                {"role_icon", fmt::format("{}@{}", model, hero.ID % 10)},
                {"camp_icon", CommonTools::GetFamilyIcon(hero.CampType)},
                {"rarity", CommonTools::GetRarityIcon(hero.Rarity)},
                {"text_atk_value", int(attack)}});
    if (skill) {
        action.set({{"text_cool_value", fmt::format("{:.1f}{}", skill->SkillCD / 1000., Text("Common_Second"))},
                    {"text_skillName", Text(card->SkillName)},
                    {"text_skillDes", XCommonTools::CardText(*card, attack)},
                    {"skillBtn/loader_icon", card->SkillIcon}});
    }
    view->sell->visible = MaySell(*battle, *role);
    view->sell->set("text_num", battle->bag.SellPrice(*role));
    OnTap(*view->back, [this] { Close(); });
    OnTap(*view->sell, [this, sell] {
        Close();
        sell();
    });
}

}
