#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/hero/PeripheryAttr.h"

#include <fmt/format.h>

namespace DAded {
namespace {
// One of those who have a great skill together has it in each wave, and its cooldown goes on where the last one left
// it.
const SkillListCfg* FormBond(BaseBattle& battle, const Fighter& hero, const HeroCfg& row) {
    const auto& link = row.LinkSkilledID;
    if (!link.IsInUse || !battle.IsCanAddBonds(row.ID) ||
        battle.CheckHeroNumWithStart(link.Star, row.ID, hero.isAssistant) < link.Heroes)
        return nullptr;
    const auto* card = TableManager::Ins().Row<SkillListCfg>(link.Card);
    const SkillRow* skill =
        card && !card->SkillEffect.empty() ? battle.skills.Row(card->SkillEffect.back(), hero) : nullptr;
    if (!skill) return nullptr;

    auto& bonds = battle.bonds[int(hero.camp)];
    auto bond = std::ranges::find(bonds, row.HeroType, &BondsSkill::HeroType);
    if (bond == bonds.end()) {
        bonds.push_back({.HeroType = row.HeroType, .released = battle.now});
        bond = bonds.end() - 1;
    }
    if (bond->IsFormed(battle)) return nullptr;
    bond->by = hero.id;
    bond->since = battle.now - bond->elapsed;
    bond->HeroId = row.ID;
    bond->HeroQuality = row.Quality;
    bond->SkillListId = card->ID;
    bond->skill = skill;
    return card;
}

void AddSkills(BaseBattle& battle, Fighter& hero, const HeroCfg& row) {
    if (row.SkilledID.empty())
        eng::log(eng::Level::Error, fmt::format("角色ID:{} 技能列表为空 (a hero without skills)", row.ID));
    for (int id : row.SkilledID)
        if (const auto* card = TableManager::Ins().Row<SkillListCfg>(id))
            for (int skill : card->SkillEffect) AddSkill(battle, hero, skill);
}

// The gems in the cells that he stands on
void AddGems(BaseBattle& battle, Fighter& hero, const RoleEntity& role) {
    for (const BagGrid::Piece* piece : battle.grid.In(BagGrid::Place::Grid)) {
        if (piece != &role) continue;
        std::vector<int> known;  // one gem may lie below several of his cells
        for (const eng::Int2 cell : piece->Shape()) {
            const auto ground = battle.grid.CellAt({piece->at.x + cell.x, piece->at.y + cell.y});
            const auto* gem = ground.gem;
            if (std::ranges::find(known, ground.gemItem) != known.end()) continue;
            known.push_back(ground.gemItem);
            if (gem && gem->Type.size() >= 4 && gem->Type[0] == int(EBagItemType::GemCell))
                AddValue(battle, hero, {AttrType(gem->Type[1]), AttrParamFlag(gem->Type[2]), double(gem->Type[3])});
        }
    }
}
}

bool BondsSkill::IsFormed(const BaseBattle& battle) const {
    const Fighter* hero = battle.fighters.Get(by);
    return hero && hero->isActive;
}

void JoinBond(BaseBattle& battle, Fighter& hero) {
    const auto* bond = hero.role->Hero ? FormBond(battle, hero, *hero.role->Hero) : nullptr;
    if (!bond) return;
    if (std::ranges::any_of(bond->SkillEffectType, [](const auto& effect) {
            return !effect.empty() && CardKind(effect[0]) == CardKind::AddsSkill;
        }))
        battle.cards.DoSkillList(battle, bond->ID, true);
    const auto& record = *std::ranges::find(battle.bonds[int(hero.camp)], hero.id, &BondsSkill::by);
    for (int id : bond->SkillEffect)
        if (Skill* skill = AddSkill(battle, hero, id)) {
            skill->isBonding = skill->row == record.skill;
            if (skill->isBonding) skill->since = record.since;
        }
}

Fighter* CreateHero(BaseBattle& battle, const RoleEntity& role, Vec2 at, ECamp camp, bool isAssistant) {
    const auto* row = role.Hero;
    const auto* looks = role.HeroFightCfg;
    if (!row || !looks || looks->HeroStarModel.empty()) {
        eng::log(eng::Level::Error, fmt::format("There is no hero {} to place", role.Item.Id));
        return nullptr;
    }
    const std::size_t star = std::size_t(std::max(role.Item.Star, 1)) - 1;
    const auto& model = looks->HeroStarModel[std::min(star, looks->HeroStarModel.size() - 1)];
    Fighter& hero = battle.fighters.Create(camp == ECamp::Player ? Group::Heroes : Group::OpponentHeroes,
                                           PathConfig::GetHeroModelPath(model), at);
    hero.type = EntityType::HERO;
    hero.camp = camp;
    hero.isAssistant = isAssistant;
    hero.role = &role;
    if (camp == ECamp::Player) hero.credit = {row->ID, isAssistant};
    hero.canBeAttacked = true;
    hero.state = StateType::Idle;
    if (star < looks->CombatModelScale.size())
        eng::setText(&hero.size, eng::typeOf<float>(), looks->CombatModelScale[star]);
    if (camp != ECamp::Player) return &hero;  // what he can do was packed in another garden

    auto& attributes = hero.attributes;
    attributes = PeripheryAttr(role.HeroData, isAssistant);
    attributes.SetValue(AttrType::HP, attributes.GetValueF(AttrType::MaxHP));
    if (star < looks->HeroStarAtk.size() && looks->HeroStarAtk[star].size() >= 2) {
        const auto type = AttrType(looks->HeroStarAtk[star][0]);
        attributes.SetValue(type, attributes.GetValueF(type) * looks->HeroStarAtk[star][1] / 10000);
    }
    attributes.SetValue(AttrType::BasicAtk, attributes.GetValueF(AttrType::BasicAtk) * battle.AttackFactor(role));
    attributes.UpdateAllCur2BaseAttr();

    AddSkills(battle, hero, *row);
    JoinBond(battle, hero);
    AddGems(battle, hero, role);
    if (auto& heroes = battle.result.heroes;
        !isAssistant && std::ranges::find(heroes, row->ID, &BattleResult::Hero::id) == heroes.end())
        heroes.push_back({.id = row->ID});
    return &hero;
}

}
