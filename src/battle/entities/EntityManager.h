#pragma once

#include "battle/entities/Fighter.h"
#include "engine/draw/draw.h"
#include "engine/events.h"
#include "engine/scene/physics.h"
#include "framework/SceneObject.h"

#include <span>

namespace DAded {
// On the figure of a pest that flutters or staggers to and fro on its way to the wall.
class Sway : public eng::Behaviour {
public:
    float Width{.5f}, RoundTime{4};  // units to each side, seconds
    eng::Curve Way{{{0, 0}, {.1f, .6f}, {.25f, 1}, {.4f, .6f}, {.6f, -.6f}, {.75f, -1}, {.9f, -.6f}, {1, 0}}};
};

// The figure of a fighter. Its object file says where he can be hit and how long his clips are, with or without a
// screen.
class Body : public SceneObject {
public:
    explicit Body(const std::string& file);
    eng::Ref<eng::Collider> collider;
    eng::Ref<eng::Clips> clips;
    eng::Ref<Sway> sway;
    Vec2 anchor, attack, hit;
    const eng::Clip* Find(std::string_view clip) const;  // tables write "Attack" for "attack"
};

// All fighters of a battle. Only this makes and releases them. A list never moves in memory, and nobody leaves it
// before the end of the frame, so walk it freely: newcomers have their turn in the next step, the released are not
// active.
enum class Group { Heroes, OpponentHeroes, Monsters, Bosses, Summons, MapElements, Walls, Count };
class EntityManager {
public:
    EntityManager();
    ~EntityManager();
    Fighter& Create(Group, const std::string& figure, Vec2 at);  // takes the place that has been free longest
    void Release(Fighter&);                                      // his tasks end now; a second time nothing happens
    void ReleaseAll(Group);
    Fighter* Get(FighterId) const;               // null once another one lives there
    Fighter* Owner(const eng::Collider&) const;  // null: an edge of the map, an obstacle
    std::span<Fighter* const> All(Group) const;  // in the order in which they came
    Fighter* Hero() const;                       // the first of the player's
    Fighter* Wall(ECamp = ECamp::Player) const;
    template <class F> void Each(F run) const;  // for all who are active, list by list
    void Start(Fighter&, eng::Task<>);  // ends with this life; may refer to its own fighter, and keeps ids of others
    void PlaceBodies();                 // before anybody asks who is hit
    void Sweep();                       // the released leave the lists

private:
    struct Place {
        Fighter fighter{};
        Group group{};
        eng::Scope tasks{};  // of the life in it
    };
    MultiPlePool<Body> bodies_;
    std::deque<Place> places_;
    std::deque<std::uint32_t> free_;  // the longest free first
    std::uint32_t lives_{};
    std::array<std::vector<Fighter*>, std::size_t(Group::Count)> lists_;
    std::vector<std::vector<Fighter*>> outgrown_;  // lists that somebody may still be walking
};
template <class F> void EntityManager::Each(F run) const {
    for (const auto& list : lists_)
        for (Fighter* each : std::span(list))
            if (each->isActive) run(*each);
}

// A monster has just fallen, and can still be read.
struct MonsterDeathEvent {
    FighterId Monster{};
};

// How they come, go and die, each kind in a file of its own. Null: there is no such row
// attributes: each becomes this share of itself (flags 0, 3) or this value; nothing is added. factors: of hit points
// and attack, before that
struct PowerUp {
    std::vector<KFValue> attributes{};
    Floats factors{};
};
Fighter* CreateMonster(BaseBattle&, int monster, Vec2 at, const PowerUp&, int bornEffect = 0);
Fighter* CreateHero(BaseBattle&, const RoleEntity&, Vec2 at, ECamp = ECamp::Player, bool isAssistant = false);
void JoinBond(BaseBattle&, Fighter& hero);  // takes over the great skill of his kind, if nobody has it
Fighter* CreateSummon(BaseBattle&, int monster, Vec2 at, const Fighter& summoner);
Fighter* CreateMapEntity(BaseBattle&, int monster, Vec2 at);
Fighter* CreateWall(BaseBattle&, Vec2 at, ECamp = ECamp::Player);
int MaxHPWith(const BaseBattle&, std::span<const RoleEntity* const>);  // of the wall, with these pieces on the grid
float SpeedOf(const Fighter&);                                         // units a second, with all that slows him
void UpdateArriveDistance(Fighter&);         // a monster stops where the shortest of its skills reaches the wall
void Move(BaseBattle&, Fighter&, float dt);  // and a summon keeps up with the strength of its hero
void Pull(Fighter&, EMoveType, Vec2 to, std::array<float, 3> how = {});  // by holes, orbs and charges, until LetGo
void LetGo(BaseBattle&, Fighter&);
// By a blow: away from the attacker, or up and down again. percent: of a unit. Bosses, the dead and those who still fly
// don't feel it.
void PushBack(BaseBattle&, const Fighter& attacker, Fighter&, int percent);
void ThrowUp(BaseBattle&, Fighter&, int percent);
eng::Task<> DoCharge(BaseBattle&, Fighter&, Vec2 towards, float distance, float speed);  // a dash; obstacles end it
void SetInvincibleForTime(BaseBattle&, Fighter&, int ms);
void HasBeenHurt(BaseBattle&, Fighter&);                // a blow has gone through his shield: what his kind does then
void Die(BaseBattle&, Fighter&, bool isBeaten = true);  // once a life: reward, last clip, release
void Dismiss(BaseBattle&, Fighter& monster);            // he falls by himself: that pays, and nobody has beaten him

// The wall keeps its wounds from wave to wave, and nothing else
void RememberWounds(Fighter& wall);                         // the wave is over
void TakeUpWounds(BaseBattle&, Fighter& wall);              // the next one begins, and passive skills have heard of it
void Rebuild(BaseBattle&, Fighter& wall);                   // the player has paid for another try
void Strengthen(BaseBattle&, Fighter& wall, double share);  // by that of what the formation's skills would give it
}
namespace ZavUroz::EventConfig {
inline constexpr eng::Event<DAded::MonsterDeathEvent> OnMonsterDeath{1003};
}
