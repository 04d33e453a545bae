#pragma once

#include "battle/entities/Fighter.h"
#include "engine/fields.h"
#include "engine/scene/physics.h"

namespace DAded {
struct ShotKind;

// A shot as its file under "Prefabs/X_Prefab/Bullet" describes it. What only its kind knows stands in the same file.
struct ShotCfg {
    std::string Kind{"ShotLinearNonPhysics"}, Picture{};
    std::string Layer{};  // of collisions; empty: that of its caster's shots
    Vec2 Size{.4f, .4f};
    float Radius{.2f}, Range{100}, FlyTime{100};  // units, seconds
    float HurtInterval{};                         // seconds after which all inside are struck again; 0: never
    bool IsCheckOffScreen{true}, IsIgnoreObstacle{}, EndsWithVolley{};
    bool IsCatapult{}, IsCatapultPlayer{}, IsCatapultOnTheLaser{};
    int CatapultCount{3}, CatapultOnTheWallCount{}, CatapultOnTheScreenCount{}, ProbabilityCatapult{};
    float Spin{}, Pulse{}, FadeAfter{}, FadeTime{};  // its look
    int Explosion{};                                 // EffectCfg, where it strikes
    const ShotKind* kind{};
    std::shared_ptr<const void> own{};
};

// One thing that flies, lies or beams. It touches whoever is between its tail and its tip: a flying one leaves its tail
// where it was a frame ago, one that lies has both in one place, a beam has its tail at the caster.
struct Shot {
    Vec2 at{}, tail{}, way{};  // at: its tip. way: of length 1
    float speed{}, age{}, turn{};
    const ShotCfg* cfg{};
    Blow blow{};
    FighterId target{};  // at launch, or the next one of its chain
    Vec2 from{}, goal{};
    std::uint32_t meets{};  // collision layers
    int hits{}, bounces{}, rebounds{}, mostHits{1}, volley{};
    ESkillCrit crit{ESkillCrit::Common};
    bool isOver{}, isAsleep{};  // asleep: touches nobody, not armed yet or between two pulses
    float sinceHurt{};
    std::array<float, 4> memory{};  // as its kind likes
    struct Touch {
        FighterId who{};
        Vec2 point{};
        long frame{};
    };
    std::vector<Touch> inside{};  // who is touched just now
    FighterIds struck{};          // by its chain
};

// What an ordinary shot does; other kinds call it for the part in which they don't differ.
void Fly(BaseBattle&, Shot&, float dt);    // straight on, or to the next one of its chain
void OnHit(BaseBattle&, Shot&, Fighter&);  // foes only; as the skill's HurtType says: end, pierce, turn to the next one

// A kind of shot. Its own numbers are a struct with FIELDS: .read = ReadOwn<Boomerang>, and then Own<Boomerang>(shot).
struct ShotKind {  // Listed
    std::string_view name{};
    std::shared_ptr<const void> (*read)(const std::string& json){};
    void (*launch)(BaseBattle&, Shot&){};
    void (*move)(BaseBattle&, Shot&, float dt){Fly};
    void (*touch)(BaseBattle&, Shot&, Fighter&){OnHit};  // somebody comes into reach, or the interval is over
    void (*leave)(BaseBattle&, Shot&, Fighter&){};       // he is out of reach, or the shot is over
    void (*end)(BaseBattle&, Shot&){};
};
template <class T> std::shared_ptr<const void> ReadOwn(const std::string& json) {
    auto own = std::make_shared<T>();
    eng::fromJson(json, *own);
    return own;
}
template <class T> const T& Own(const Shot& shot) { return *static_cast<const T*>(shot.cfg->own.get()); }

// All shots of a battle, and the volleys that still send some. Emitters, layout and rates of a volley stand in its file
// under "Prefabs/X_Prefab/BulletGroup".
class ShootManager {
public:
    eng::Task<> Shoot(BaseBattle&, Cast, std::optional<Vec2> at = {});                // ends when the volley has begun
    int Fire(BaseBattle&, const std::string& group, const Blow&, Vec2 at, Vec2 way);  // a volley without a cast
    Shot* Launch(BaseBattle&, const std::string& file, const Blow&, Vec2 at, Vec2 way, float speed = 0,
                 FighterId target = {});  // flies from the next frame on; the pointer is good until the next launch
    void End(BaseBattle&, Shot&);         // its skill may go on where it ends; a second time nothing happens
    void EndOf(BaseBattle&, int skillInstance);  // the traps of a skill that is gone
    void Clear();
    void FixedStep(BaseBattle&, float dt);  // volleys
    void Frame(BaseBattle&, float dt);      // flight and hits
    std::span<const Shot> All() const;      // for whoever draws them
};
}
