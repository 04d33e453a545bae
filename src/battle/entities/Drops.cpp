#include "battle/entities/Drops.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"

#include <cmath>

namespace DAded {
namespace {
constexpr float landing = .5f, rise = .3f, fall = .5f, recoil = .1f, shown = 2.2f;  // seconds
constexpr float back = 4, flight = 10;                                              // units a second
constexpr float near = .3f, around = .4f, aroundBoss = 4, arc = 4;                  // units

// Up, and more slowly down again: drawn towards a point high above the first third of the way.
Vec2 Arching(const DropItem& item) {
    const Vec2 above{item.from.x + (item.goal.x - item.from.x) / 3, std::max(item.from.y, item.goal.y) + arc};
    const float highest = (above.y - item.from.y) / (2 * above.y - item.from.y - item.goal.y);
    const float part =
        item.age < rise ? highest * item.age / rise : highest + (1 - highest) * std::min((item.age - rise) / fall, 1.f);
    const float left = 1 - part;
    return item.from * (left * left) + above * (2 * left * part) + item.goal * (part * part);
}
Vec2 Landing(const DropItem& item) {
    if (item.isOfBoss) return Arching(item);
    return item.from + (item.goal - item.from) * (1 - std::pow(1 - std::min(item.age / landing, 1.f), 5.f));
}
bool HasLanded(const DropItem& item) { return item.age >= (item.isOfBoss ? rise + fall : landing); }
}

void Drops::Spawn(BaseBattle& battle, int drop, int count, Vec2 at, bool isOfBoss) {
    const auto* row = TableManager::Ins().Find<DropCfg>(drop);
    auto& chance = eng::ins<eng::Random>();
    groups_++;
    for (int i = 0; i < count; i++) {
        const float way = std::sqrt(chance.real(0, 1)) * (isOfBoss ? aroundBoss : around);
        const Vec2 goal = battle.map.CheckIsInMap(at + eng::heading(chance.real(0, 360)) * way);
        items_.push_back(
            {.id = drop, .cfg = row, .at = at, .from = at, .goal = goal, .group = groups_, .isOfBoss = isOfBoss});
    }
}

void Drops::Call(std::optional<EDropType> kind) {
    for (DropItem& item : items_)
        if (!kind || (item.cfg && item.cfg->Type == int(*kind))) item.isCalled = true;
}

// The first of a group that is in reach calls all of it.
void Drops::Frame(BaseBattle& battle, float dt) {
    std::erase_if(pickedUp_, [dt](DropItem& item) { return (item.age += dt) >= shown; });
    Fighter* hero = battle.fighters.Hero();
    if (hero) goal_ = hero->HitPoint();
    const float reach = hero ? float(hero->Value(AttrType::GRadius)) / 10000 : 0;
    const bool isAnywhere = hero && hero->Value(AttrType::MapPick) > 0;
    for (DropItem& item : items_) {
        item.age += dt;
        if (!HasLanded(item)) {
            item.at = Landing(item);
            continue;
        }
        if (!item.isCalled && (!item.cfg || isAnywhere || (goal_ - item.at).length() <= reach))
            for (DropItem& other : items_) other.isCalled |= other.group == item.group;
        if (!item.isCalled) continue;
        item.called += dt;
        const Vec2 way = goal_ - item.at;
        const float far = way.length();
        if (item.called < recoil)
            item.at = item.at - way.unit() * (back * dt);
        else
            item.at = item.at + way.unit() * std::min(flight * dt, far);
        item.isOver = !item.isOfBoss && (goal_ - item.at).length() < near;
    }
    for (std::size_t i = 0; i < items_.size(); i++)  // whoever hears of it may strike, and more lies there
        if (items_[i].isOver) PickUp(battle, hero, items_[i]);
    std::erase_if(items_, [](const DropItem& item) { return item.isOver; });
}

void Drops::PickUp(BaseBattle& battle, Fighter* hero, DropItem item) {
    const auto type = EDropType(item.cfg ? item.cfg->Type : 0);
    if (type == EDropType::XRandomBox) Boxes++;
    if (type == EDropType::DAdedCoin)
        ChangeSilverCoin(battle, hero && Chance(hero->Value(AttrType::DoubleProtein)) ? 2 : 1);
    if (item.cfg) battle.effects.Show({.kind = Cue::Sound, .at = item.at, .text = "GetCoins"});
    if (hero) Tell(battle, *hero, {.type = ConditionType::PickUpDrop, .attacker = hero, .now = double(item.id)});
    if (std::ranges::find(pickedUp_, item.id, &DropItem::id) != pickedUp_.end()) return;
    item.at = goal_;
    item.age = 0;
    pickedUp_.push_back(item);
}

}
