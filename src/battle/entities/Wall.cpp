#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/hero/TechnologyData.h"
#include "meta/tables/DataManager.h"

#include <cmath>

namespace DAded {

Fighter* CreateWall(BaseBattle& battle, Vec2 at, ECamp camp) {
    Fighter& wall = battle.fighters.Create(Group::Walls, "Prefabs/X_Prefab/Wall", at);
    wall.type = EntityType::WALL;
    wall.camp = camp;
    wall.canBeAttacked = true;
    wall.state = StateType::Idle;

    auto& attributes = wall.attributes;
    attributes.SetValue(AttrType::MaxHP, DataManager::GlobalCfgs(GlobalConfig::WallHp).Int());
    attributes.SetValue(AttrType::MaxSheildHP, 10000);
    if (camp == ECamp::Player) {
        auto& technologies = LocalDataManager::Ins().GetData<TechnologyData>();
        technologies.UpdateAttr();
        for (const auto& row : *technologies.WallAttr)
            if (row.size() >= 2) attributes.AddValue({AttrType(row[0]), AttrParamFlag::Value, double(row[1])});
    }
    const auto kind = battle.BattleData.BattleType;
    if (kind == CombatType::PVP)
        attributes.SetValue(AttrType::MaxHP, std::max(attributes.GetValueF(AttrType::MaxHP),
                                                      double(DataManager::GlobalCfgs(GlobalConfig::PVPHP).Int())));
    attributes.SetValue(AttrType::HP, attributes.GetValueF(AttrType::MaxHP));
    attributes.UpdateAllCur2BaseAttr();
    attributes.SetValue(AttrType::FrozenResist, 1);
    Set(battle, wall, AttrType::RecoverValue, attributes.GetValueF(AttrType::RecoverValue));

    if (kind != CombatType::Arena && kind != CombatType::PVP)
        AddSkill(battle, wall, DataManager::GlobalCfgs(GlobalConfig::RampageBuff).Int());
    return &wall;
}

// Some heroes strengthen the wall by a share of their attack as soon as the wave begins.
static int GiftOf(const HeroCfg& hero, double attack) {
    constexpr int wall = 4;
    int gift = 0;
    for (int id : hero.SkilledID) {
        const auto* card = TableManager::Ins().Row<SkillListCfg>(id);
        const auto* skill =
            card && !card->SkillEffect.empty() ? TableManager::Ins().Row<SkillCfg>(card->SkillEffect[0]) : nullptr;
        if (!skill || skill->TargetType != wall) continue;
        for (const auto& row : skill->Buff) {
            const auto* buff = row.size() < 2 ? nullptr : TableManager::Ins().Row<XBuffCfg>(row.back());
            for (const auto& effect : buff ? buff->EffectParam : IntRows{}) {
                if (effect.size() < 3 || effect[0] != int(AttrType::MaxHP)) continue;
                const auto flag = AttrParamFlag(effect[1]);
                const bool isHelped = flag == AttrParamFlag::HelpValue && buff->HelpParam.size() >= 3;
                const bool isShare = flag == AttrParamFlag::Percent || flag == AttrParamFlag::CurPercent;
                if (isHelped || isShare)
                    gift += std::max(int(attack * (isHelped ? buff->HelpParam[2] : effect[2]) / 10000), 1);
            }
        }
    }
    return gift;
}

static int GiftOf(const RoleEntity& role) {
    if (!role.Hero) return 0;
    const std::size_t star = std::size_t(std::max(role.Item.Star, 1)) - 1;
    const auto* rows = role.HeroFightCfg ? &role.HeroFightCfg->HeroStarAtk : nullptr;
    double factor = 0;
    if (rows && star < rows->size() && (*rows)[star].size() >= 2 && (*rows)[star][0] == int(AttrType::BasicAtk))
        factor = (*rows)[star][1] / 10000.;
    return GiftOf(*role.Hero, factor * PeripheryAttr(role.HeroData).GetValue(AttrType::BasicAtk));
}

// ---- What it looks like ----

namespace {
void Restart(const Fighter& wall, const char* effect) {
    eng::Object* found = wall.body && wall.body->object ? wall.body->object->child(effect) : nullptr;
    if (!found) return;
    found->setActive(false);
    found->setActive(true);
}

// Somebody who has taken a certain card sees a finer effect.
bool Has(const BaseBattle& battle, GlobalConfig card) {
    return battle.cards.Taken().has(DataManager::GlobalCfgs(card).Int());
}

void ShowLife(BaseBattle& battle, Fighter& wall, double before, double now) {
    if (wall.type != EntityType::WALL || !wall.body || !wall.body->object) return;
    if (now > before) Restart(wall, Has(battle, GlobalConfig::PeachEffChange) ? "LifeEffUp" : "LifeEff");
    // While the player packs, his heroes are away, and what they give it: it keeps the gaps that the wave has left.
    const bool isPacking = wall.lastWaveMaxHP && !battle.InBattle();
    const double left = isPacking ? wall.lastWaveHP : now,
                 most = isPacking ? wall.lastWaveMaxHP : wall.attributes.GetValueF(AttrType::MaxHP);
    const double lost = 1 - left / std::max(most, 1.);
    for (const auto& [gap, from] : {std::pair{"Gap1", .25}, {"Gap2", .5}, {"Gap3", .75}})
        if (eng::Object* found = wall.body->object->child(gap)) found->setActive(lost >= from);
}

void ShowShield(BaseBattle& battle, Fighter& wall, double before, double now) {
    if (wall.type == EntityType::WALL && now > before)
        Restart(wall, Has(battle, GlobalConfig::GarlicEffChange) ? "ShieldEffUp" : "ShieldEff");
}

const Listed life{OnAttribute{AttrType::HP, ShowLife}};
const Listed growth{OnAttribute{AttrType::MaxHP, [](BaseBattle& battle, Fighter& wall, double before, double now) {
                                    const double life = wall.attributes.GetValueF(AttrType::HP);
                                    ShowLife(battle, wall, life - (now - before), life);
                                }}};
const Listed shield{OnAttribute{AttrType::ShieldHP, ShowShield}};
}

static int GiftsOf(std::span<const RoleEntity* const> roles) {
    int gifts = 0;
    for (const RoleEntity* role : roles) gifts += GiftOf(*role);
    return gifts;
}

int MaxHPWith(const BaseBattle& battle, std::span<const RoleEntity* const> roles) {
    const Fighter* wall = battle.fighters.Wall();
    return wall ? wall->Value(AttrType::MaxHP) + int(std::lround(GiftsOf(roles) * wall->generosity)) : 0;
}

// Cards and gems make heroes stronger, and with them what they give. The backpack reckons with as much of that as the
// last wave had.
static void LearnGifts(const BaseBattle& battle, Fighter& wall) {
    double given = 0;
    for (const Buff& buff : wall.buffs)
        for (const auto& change : buff.changes)
            if (!buff.isOver && change.attribute == AttrType::MaxHP) given += change.amount;
    if (const int foreseen = GiftsOf(battle.bag.GetInBagRoles(battle))) wall.generosity = given / foreseen;
}

void RememberWounds(Fighter& wall) {
    wall.lastWaveHP = wall.Value(AttrType::HP);
    wall.lastWaveMaxHP = wall.Value(AttrType::MaxHP);
}

void TakeUpWounds(BaseBattle& battle, Fighter& wall) {
    LearnGifts(battle, wall);
    Set(battle, wall, AttrType::ShieldHP, 0);
    if (!wall.lastWaveMaxHP) return;
    const int most = wall.Value(AttrType::MaxHP), more = std::max(most - wall.lastWaveMaxHP, 0);
    Set(battle, wall, AttrType::HP, std::min(wall.lastWaveHP + more, most));
}

void Rebuild(BaseBattle& battle, Fighter& wall) {
    RemoveBuffs(battle, wall, [](const Buff&) { return true; });
    wall.lastWaveHP = wall.lastWaveMaxHP = wall.Value(AttrType::MaxHP);
    Set(battle, wall, AttrType::HP, wall.lastWaveHP);
}

void Strengthen(BaseBattle& battle, Fighter& wall, double share) {
    int gifts = 0;
    for (const auto& hero : battle.offers.HeroListLocation())
        gifts += GiftOf(*hero.Config(), PeripheryAttr(hero).GetValue(AttrType::BasicAtk));
    Set(battle, wall, AttrType::MaxHP, wall.attributes.GetValueF(AttrType::MaxHP) + share * gifts);
    Set(battle, wall, AttrType::HP, wall.attributes.GetValueF(AttrType::MaxHP));
}

}
