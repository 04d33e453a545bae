#pragma once

#include "battle/scene/CombatType.h"
#include "framework/Listed.h"
#include "meta/hero/AttributeSet.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/LevelTables.h"
#include "meta/tables/SkillTables.h"

namespace DAded {
// Words that the whole battle shares. Tables, saves and the server know the numbers.
using eng::Vec2;
class BaseBattle;

enum class EntityType { None, Monster, Elite, Boss, Summon, MapEntity, HERO = 7, Player = 10, WALL = 12 };
// Whose half of the field. Monsters are on that of the wall they attack: ask IsFoe.
enum class ECamp { Player, Opponent };
enum class StateType { Prepare, Idle, Move, Force, Death, Waiting, Hit };
// From End on it stays; Pause is the clock's.
enum class EBattleState { None, Init, CombineHero, Battle, Pause, End, Win, Lose };
NAMES(EBattleState, None, Init, CombineHero, Battle, Pause, End, Win, Lose)
enum class EHurtType {
    None,
    Damage,
    Hemophagia,
    Dodge,
    Seckill,
    DeathBlow,
    Crit,
    Unbeatable,
    ShieldNumb,
    ShieldHP,
    FightBack
};
enum class ESkillCrit { Common = 1, Crit, NoCrit };  // by chance, always, never

// One life of a fighter. The dead can still be read; it is nobody once another one lives in that place.
struct FighterId {
    std::uint32_t place{}, life{};
    explicit operator bool() const { return life != 0; }
    bool operator==(const FighterId&) const = default;
};
using FighterIds = std::vector<FighterId>;

}
