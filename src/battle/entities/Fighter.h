#pragma once

#include "battle/skills/Skill.h"

#include <deque>

namespace DAded {
class Body;
struct RoleEntity;
struct Weapon;

// Whose damage and healing it is in the statistics. Summons have that of their hero, buffs that of their caster.
struct Credit {
    int hero{};  // HeroCfg; 0: nobody counts it
    bool isAssistant{};
};

// A buff or a burden on somebody. It remembers what it has changed, and takes exactly that back.
struct Buff {
    const XBuffCfg* row{};
    Blow from{};
    Credit credit{};
    double hurtAddition{};                    // of 10,000; fixed when it begins
    float age{}, sinceApplied{}, lifeTime{};  // seconds
    int applied{}, attacks{};
    bool isOver{};
    double given{};  // what it got last from whoever is asked for its amount
    struct Change {
        AttrType attribute{};
        double amount{};
    };
    std::vector<Change> changes{};  // never hit points or shields: those are not taken back
};

enum class EMoveType {
    None,
    TracePlayer,
    RandomMove,
    Stand,
    PlayerCircle,
    Escape,
    MoveToBlackHoleState,
    Adsorb,
    Charge
};
struct March {  // how somebody walks
    EMoveType mode{EMoveType::TracePlayer}, before{EMoveType::TracePlayer};
    bool isOn{}, isAllowed{true};  // by his state; by the flow of the battle
    Vec2 goal{};
    std::array<float, 3> how{};  // of the mode: distances, or how fast he is pulled and turned
    float arriveDistance{.5f}, timer{};
    float nearest{100}, sinceTold{};  // to the wall, and the way since his skills heard of it
    float swayed{};                   // seconds, where his figure says that he does
};
struct Playing {  // what his figure does all the time, and the last gesture in between
    std::string_view loop{"idle"}, gesture{};
    float loopTempo{1}, tempo{1};
    int number{};  // of gestures, so that the screen sees a repetition
};

// Everybody who fights: heroes, monsters, bosses, summons, the walls, and scenery that strikes. Plain values; a new
// life begins with new ones. What only some have is empty for the others. He never moves in memory, and neither do his
// buffs and skills: those that are over leave at the beginning of his next fixed step.
struct Fighter {
    // Who he is
    FighterId id{};
    EntityType type{};
    ECamp camp{};
    bool isAssistant{};            // a friend's hero
    const XMonsterCfg* monster{};  // monsters, summons, scenery
    const RoleEntity* role{};      // heroes: the piece, its star, its rows
    FighterId summoner{};          // what his own row leaves at 0 he has from him, anew in each fixed step
    Credit credit{};
    int coins{}, score{};  // what his death pays, in waves that say so
    // Where he stands, and measured from there, at size 1, his middle, where his shots begin and where he is hit
    Vec2 at{}, anchor{}, attack{}, hit{};
    float size{1};
    Vec2 AnchorPosition() const { return at + anchor * size; }
    Vec2 AtkPoint() const { return at + attack * size; }
    Vec2 HitPoint() const { return at + hit * size; }
    // How he is
    StateType state{};
    bool isActive{};       // takes part; a released one does not
    bool canBeAttacked{};  // a newborn monster is spared for a moment
    bool mayCast{true};    // not while he is carried, or while his boss still comes in
    bool isAttacking{};    // a release is under way
    bool isDeathTold{}, wasHit{};
    bool isFlung{};             // up into the air
    std::int64_t stuckSince{};  // ms: since when he cannot come down
    int lifeLost{};             // of 10,000, at his last wound: bosses gain skills on the way
    March march{};
    AttributeSet attributes{};
    int Value(AttrType type) const { return attributes.GetValue(type); }
    bool IsDead() const { return type != EntityType::MapEntity && Value(AttrType::HP) < 1; }
    bool IsMonster() const { return type >= EntityType::Monster && type <= EntityType::Boss; }
    // What he has
    std::deque<Buff> buffs{};
    std::deque<Skill> skills{};
    std::uint64_t hears{};  // all that his passive skills hear
    Blow lastCast{};
    std::shared_ptr<const Weapon> weapon{};  // in his hand
    struct Count {
        int skill{}, key{}, value{};
    };
    std::vector<Count> counts{};                  // what skills remember about him
    float regeneration{}, sinceHealed{}, idle{};  // seconds
    int lastWaveHP{}, lastWaveMaxHP{};            // the wall keeps its wounds
    double generosity{1};                         // by so much heroes gave it more than their roster says
    // What he looks like; the screen takes the rest from the values above
    Body* body{};
    Playing playing{};
    std::optional<Vec2> looksAt{};  // his last target
    bool isFlagged{};               // a story points at him
};

bool IsFoe(const Fighter&, const Fighter& other);
void SetState(BaseBattle&, Fighter&, StateType);  // the frozen, stunned and petrified stand, whatever is asked
bool CanAttack(const Fighter&);
bool CanWalk(const Fighter&);
bool IsHeld(const Fighter&);                                       // frozen, stunned or petrified
float PlayClip(Fighter&, std::string_view clip, float tempo = 1);  // once; its seconds at tempo 1, screen or not
void LoopClip(Fighter&, std::string_view clip, float tempo = 1);
}
