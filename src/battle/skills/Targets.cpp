#include "battle/scene/BaseBattle.h"

#include <cmath>
#include <fmt/format.h>
#include <ranges>

namespace DAded {
namespace {
constexpr float screenHalf = 15;      // nobody beyond it can be aimed at
constexpr float tolerance = .5f;      // who stands so far out of range is still in it
constexpr float wallTolerance = .9f;  // the same for the wall, when there are no heroes
constexpr float gardenEdge = -10;     // pests march towards it: the nearest to it comes first
constexpr float markerSize = 1.2f;    // how far from the middle of a marker somebody may land
constexpr int firstMarker = 100;      // SkillPosition from here on names a place of the scene

enum EAttackTargetType { Enemy = 1, Self, Teammate, Wall, Hero, EnemyTeammate, RandomHero };
enum ETargetType { MinHP = 1, MinDis, Random, Target, MaxDis, RepeatableRandom };

bool Has(std::span<const FighterId> ids, FighterId id) { return std::ranges::find(ids, id) != ids.end(); }

bool CanBeAimedAt(const Fighter& monster) {
    return monster.isActive && monster.canBeAttacked && !monster.IsDead() && monster.Value(AttrType::Conceal) < 1 &&
           std::abs(monster.at.x) < screenHalf;
}

float Distance(const TargetFactory::From& from, Vec2 to) {
    return from.isFromWall ? std::abs(from.at.y - to.y) : (to - from.at).length();
}

void KeepRandom(FighterIds& candidates, int count, bool mayRepeat) {
    const int all = int(candidates.size());
    for (int i = 0; i < count && i < all + count * mayRepeat; i++) {
        const int drawn = eng::ins<eng::Random>().number(mayRepeat ? 0 : i, all);
        if (mayRepeat)
            candidates.push_back(candidates[drawn]);
        else
            std::swap(candidates[i], candidates[drawn]);
    }
    if (mayRepeat) candidates.erase(candidates.begin(), candidates.begin() + all);
    if (count < int(candidates.size())) candidates.resize(std::max(count, 0));
}
}

void TargetFactory::UpdateTargetSource(BaseBattle& battle) {
    byDistance_.clear();
    byHP_.clear();
    for (const Group group : {Group::Monsters, Group::Bosses})
        for (const Fighter* monster : battle.fighters.All(group)) {
            if (!CanBeAimedAt(*monster)) continue;
            byDistance_.push_back({std::abs(gardenEdge - monster->HitPoint().y), monster->id});
            byHP_.push_back({-monster->attributes.GetValueF(AttrType::HP), monster->id});
        }
    std::ranges::stable_sort(byDistance_, {}, &Place::order);
    std::ranges::stable_sort(byHP_, {}, &Place::order);
}

// Nobody wastes a shot on whom it cannot hit, or on whom the player does not see yet.
static bool IsWorthAiming(const SkillRow& skill, const Fighter& monster) {
    return monster.at.y < TargetFactory::sight && !IsOutOfReach(skill, monster);
}

// The tapped monster, if the skill reaches it.
static FighterId Tapped(BaseBattle& battle, FighterId& tapped, const SkillRow& skill, Vec2 at, float range) {
    if (!tapped) return {};
    const Fighter* monster = battle.fighters.Get(tapped);
    if (!monster || !monster->isActive || monster->IsDead()) return tapped = {};
    if (!IsWorthAiming(skill, *monster)) return {};
    const auto* collider = monster->body ? monster->body->collider.get() : nullptr;
    const Vec2 nearest = collider ? collider->closest(at) : monster->HitPoint();
    return (nearest - at).length() <= range ? tapped : FighterId{};
}

// Those of the other garden, wherever they stand
static void SelectRivals(const BaseBattle& battle, const Fighter& owner, int rule, int count,
                         std::span<const FighterId> except, FighterIds& out) {
    if (rule < MinHP || rule == Target || rule > RepeatableRandom) return;
    for (const Fighter* hero : battle.fighters.All(owner.camp == ECamp::Player ? Group::OpponentHeroes : Group::Heroes))
        if (hero->isActive && hero->canBeAttacked && !hero->IsDead() && hero->state != StateType::Prepare &&
            !Has(except, hero->id))
            out.push_back(hero->id);
    const bool mayRepeat = rule == RepeatableRandom;
    if (!out.empty() && (mayRepeat || count < int(out.size()))) KeepRandom(out, count, mayRepeat);
}

void TargetFactory::SelectTargets(BaseBattle& battle, const Blow& blow, const From& from, FighterIds& out) {
    out.clear();
    const Fighter* owner = battle.fighters.Get(blow.by);
    const auto& filter = blow.skill->FilterCondition;
    if (!owner || filter.size() < 2) return;
    const int rule = filter[0];
    int count = filter[1];
    if (IsDuel) return SelectRivals(battle, *owner, rule, count, from.except, out);

    const float range = GetAttRange(*owner, *blow.skill);
    const bool mayBeTapped = from.tappedFirst && !Has(from.except, ManualOperationTarget);
    const FighterId tapped =
        mayBeTapped ? Tapped(battle, ManualOperationTarget, *blow.skill, from.at, range) : FighterId{};
    if (tapped && count <= 1) {
        out.push_back(tapped);
        return;
    }
    count -= bool(tapped);

    const auto isGone = [&](const Place& place) {
        const Fighter* monster = battle.fighters.Get(place.id);
        return !monster || !monster->isActive;
    };
    if (std::ranges::all_of(byDistance_, isGone)) UpdateTargetSource(battle);
    const auto isFit = [&](FighterId id) {
        const Fighter* monster = battle.fighters.Get(id);
        if (!monster || !monster->isActive || monster->IsDead() || Has(from.except, id)) return false;
        if (!IsWorthAiming(*blow.skill, *monster)) return false;
        if (rule == MinHP) return true;  // with most life, wherever he is
        const auto& excluded = blow.skill->ExcludeType;
        return std::ranges::find(excluded, monster->monster->SpecialType) == excluded.end() &&
               Distance(from, monster->HitPoint()) - tolerance <= range;
    };
    const auto take = [&](auto&& places, int most) {
        for (const Place& place : places) {
            if (int(out.size()) >= most) return;
            if (isFit(place.id)) out.push_back(place.id);
        }
    };
    switch (rule) {
    case MinHP: take(byHP_, count); break;
    case MinDis: take(byDistance_, count); break;
    case MaxDis: take(std::views::reverse(byDistance_), count); break;
    case Random:
    case RepeatableRandom:
        take(byDistance_, int(byDistance_.size()));
        KeepRandom(out, count, rule == RepeatableRandom && count < int(out.size()));
        break;
    }
    if (tapped) out.insert(out.begin(), tapped);
}

// Whom monsters aim at: heroes by chance, or the wall, as soon as it is in reach.
void TargetFactory::SelectHeroes(BaseBattle& battle, const Blow& blow, const Fighter& owner, FighterIds& out) {
    out.clear();
    const Fighter* wall = battle.fighters.Wall(IsDuel ? owner.camp : ECamp::Player);
    if (!wall || wall->IsDead() || !wall->canBeAttacked) return;
    const int kind = blow.skill->TargetType;
    const bool areHeroes = kind == Hero || (kind == RandomHero && !IsDuel);
    if (!IsDuel && std::abs(owner.at.y - wall->HitPoint().y) > GetAttRange(owner, *blow.skill)) return;
    if (!areHeroes) return out.push_back(wall->id);

    const auto heroes =
        battle.fighters.All(IsDuel && owner.camp == ECamp::Opponent ? Group::OpponentHeroes : Group::Heroes);
    const auto& filter = blow.skill->FilterCondition;
    if (filter.size() < 2 || filter[0] < MinHP || filter[0] > Random)
        return eng::log(eng::Level::Error, "skillCfg.FilterCondition Is Error!!!!");
    for (const Fighter* hero : heroes)
        if (hero->isActive) out.push_back(hero->id);
    if (filter[1] < int(out.size())) KeepRandom(out, filter[1], false);
}

void TargetFactory::GetAttackTargets(BaseBattle& battle, const Cast& cast, FighterIds& out, bool tappedFirst) {
    out.clear();
    const Fighter* owner = battle.fighters.Get(cast.by);
    if (!owner) return;
    const SkillRow& row = *cast.skill;
    const bool isGiven = !row.FilterCondition.empty() && row.FilterCondition[0] == Target;
    if ((cast.place && cast.target) || isGiven) {
        if (cast.target) out.push_back(cast.target);
        return;
    }
    const Fighter* wall = battle.fighters.Wall();
    switch (row.TargetType) {
    case Enemy:
        if (!owner->IsMonster())
            return SelectTargets(battle, cast, {.at = wall ? wall->at : Vec2{}, .tappedFirst = tappedFirst}, out);
        if (wall && battle.BattleData.BattleType == CombatType::Devils && !battle.fighters.Hero()) {
            if (std::abs(wall->HitPoint().y - owner->at.y) - wallTolerance <= GetAttRange(*owner, row))
                out.push_back(wall->id);
            return;
        }
        break;
    case Self: return out.push_back(owner->id);
    case Teammate:
        if (owner->IsMonster() || owner->type == EntityType::MapEntity)
            return SelectTargets(battle, cast, {.at = owner->at, .isFromWall = false, .tappedFirst = tappedFirst}, out);
        break;
    case Wall:
        if (const Fighter* own = battle.fighters.Wall(IsDuel ? owner->camp : ECamp::Player)) out.push_back(own->id);
        return;
    }
    SelectHeroes(battle, cast, *owner, out);
}

void TargetFactory::SelectRangTargets(BaseBattle& battle, Vec2 centre, float range, FighterIds& out) {
    out.clear();
    for (const Fighter* monster : battle.fighters.All(Group::Monsters))
        if (monster->isActive && monster->state != StateType::Prepare && monster->state != StateType::Death &&
            monster->Value(AttrType::Conceal) < 1 && std::abs(monster->at.x) < screenHalf &&
            (monster->HitPoint() - centre).length() <= range)
            out.push_back(monster->id);
}

void TargetFactory::SelectInSight(BaseBattle& battle, const Blow& blow, Sight order, FighterIds& out) {
    constexpr int everybody = 99;
    out.clear();
    const Fighter* owner = battle.fighters.Get(blow.by);
    if (!owner || blow.skill->FilterCondition.empty()) return;
    const std::uint32_t obstacles = 1u << eng::layerNamed("Obstacle");
    std::vector<Place> places;
    for (const Fighter* each : battle.fighters.All(owner->type == EntityType::HERO ? Group::Monsters : Group::Heroes)) {
        const float distance = (each->at - owner->at).length();
        if (!each->isActive || each->IsDead() || distance > GetAttRange(*owner, *blow.skill) ||
            !eng::ins<eng::Physics>().hits({.from = owner->at, .to = each->at, .mask = obstacles}).empty())
            continue;
        places.push_back({order == Sight::Weakest ? each->Value(AttrType::HP) : distance, each->id});
    }
    if (order != Sight::Random) std::ranges::stable_sort(places, {}, &Place::order);
    for (const Place& place : places) out.push_back(place.id);
    const int count = blow.skill->FilterCondition[0];
    if (count == everybody || count >= int(out.size())) return;
    order == Sight::Random ? KeepRandom(out, count, false) : out.resize(std::size_t(std::max(count, 0)));
}

void TargetFactory::GetTarget(BaseBattle& battle, const Blow& blow, FighterId struck, FighterIds& out) {
    out.clear();
    const Fighter* owner = battle.fighters.Get(blow.by);
    if (!owner) return;
    const auto all = [&](std::initializer_list<Group> groups) {
        for (const Group group : groups)
            for (const Fighter* fighter : battle.fighters.All(group))
                if (fighter->isActive) out.push_back(fighter->id);
    };
    const Group heroes = owner->camp == ECamp::Opponent ? Group::OpponentHeroes : Group::Heroes;
    const bool isOfGarden = owner->type == EntityType::HERO || owner->type == EntityType::WALL;
    switch (blow.skill->TargetType) {
    case Enemy:
    case Hero:
        if (struck) out.push_back(struck);
        break;
    case Self: out.push_back(owner->id); break;
    case Teammate: isOfGarden ? all({heroes}) : all({Group::Monsters, Group::Bosses}); break;
    case Wall:
        if (const Fighter* wall = battle.fighters.Wall(owner->camp)) out.push_back(wall->id);
        break;
    case EnemyTeammate: isOfGarden ? all({Group::Monsters, Group::Bosses}) : all({heroes}); break;
    case RandomHero: SelectHeroes(battle, blow, *owner, out); break;
    }
}

// The first one stands on the marker, the others about it. In a row each marker has one, however many are asked for.
void TargetFactory::GetPositions(BaseBattle& battle, const Blow& blow, int type, int count, std::vector<Vec2>& out) {
    out.clear();
    const Fighter* owner = battle.fighters.Get(blow.by);
    if (!owner || type < firstMarker) return;
    const auto marker = battle.map.Marker(type, owner->camp);
    if (marker.empty())
        return eng::log(eng::Level::Error, fmt::format("未找到技能位置父节点: {} (no such marker)", type));
    if (marker.size() > 1) return out.assign(marker.begin(), marker.end());
    auto& random = eng::ins<eng::Random>();
    for (int i = 0; i < count; i++)
        out.push_back(marker[0] + (i ? random.direction() * random.real(0, markerSize) : Vec2{}));
}

}
