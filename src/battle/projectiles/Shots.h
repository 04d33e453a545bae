#pragma once

#include "battle/entities/Fighter.h"
#include "battle/projectiles/Automator.h"
#include "engine/fields.h"
#include "engine/scene/physics.h"

#include <cmath>
#include <map>

namespace DAded {
struct ShotKind;

enum class ShotLook { Flying, Ground, Beam };
enum class ParentType { never, always, whileShotHeld };  // it goes along with its caster: until its volley is over
enum class RotationDir { counter, clockwise, random, directional };  // the last one rolls where it flies

// A shot as its file under "Prefabs/X_Prefab/Bullet" describes it. What only its kind knows stands in the same file.
struct ShotCfg {
    std::string Kind{"ShotLinearNonPhysics"};
    std::string Layer{};  // of collisions; empty: that of its caster's shots
    Vec2 Size{.4f, .4f};
    float Radius{.2f}, Range{100}, FlyTime{100};  // units, seconds
    eng::Curve Growth{{{0, 1}}};                  // at so many seconds it is so large, and strikes so far around it
    float HurtInterval{};                         // seconds after which all inside are struck again; 0: never
    float DamagePerHit{};                         // to things that break
    float DelayedFiringTime{};                    // seconds for which it waits where it was placed
    bool IsCheckOffScreen{true}, IsIgnoreObstacle{}, EndsWithVolley{};
    bool IsTowardsTargetsAlways{}, IsSetAdvance{};  // either: leaves towards its own target, ahead of one who walks
    bool IsCatapult{}, IsCatapultPlayer{}, IsCatapultOnTheLaser{};
    int CatapultCount{3}, CatapultOnTheWallCount{}, CatapultOnTheScreenCount{}, ProbabilityCatapult{};
    // Its look. Spin: turns a second; Turn: how its picture must be turned to point to the right
    eng::PicturePtr Picture{};
    ShotLook Look{};
    eng::Colour Trail{1, 1, 1, .5f};
    float Spin{}, Turn{}, FadeAfter{}, FadeTime{};
    float rotationSpeedRange{};  // each one spins so much faster or slower
    RotationDir RotationDirection{};
    bool RandomStartRotation{};  // and begins anyhow
    bool EnableScaling{};        // it swells and shrinks: width and height go from one size to the other and back
    int ScaleSpeed{12};          // 1 to 15
    float XFrom{.9f}, XTo{1.1f}, YFrom{.9f}, YTo{1.1f};
    bool InheritStartRotation{}, IsStartAnim{};  // else it stays upright; it pops up
    bool UnShowInPVPModel{};                     // in duels nobody sees it
    std::vector<eng::PicturePtr> Frames{};       // in place of one picture
    int FrameSkip{};                             // ticks of 1/60 s between one and the next
    std::vector<eng::Colour> ColorShift{};       // to and fro between them
    int colorShiftSpeed{};                       // 8: one second each
    bool steppedShift{};                         // from one to the next at once
    bool RandomStartFrame{}, randomStartColor{};
    float Opacity{1};
    // Of a beam: where it begins, where it ends, and what is there instead while it touches somebody
    std::vector<eng::PicturePtr> OriginImg{}, TipImg{}, BlastImg{};
    bool StaggerAnimations{};              // each of its pieces is a picture ahead of the last one
    std::vector<eng::PicturePtr> Blast{};  // behind it, each for so many ticks
    int blastSkip{2};
    float blastNeutral{}, blastOffset{};  // where it is seen, and where after each push
    int Explosion{};                      // EffectCfg, where it strikes
    bool ExplosionRotation{};             // turned to where it flies
    bool IgnoreGlobalSpeedScale{};        // it keeps its pace when testers slow down what flies
    const ShotKind* kind{};
    std::shared_ptr<const void> own{};
};
FIELDS(ShotCfg, Kind, Layer, Size, Radius, Range, FlyTime, Growth, HurtInterval, DamagePerHit, DelayedFiringTime,
       IsCheckOffScreen, IsIgnoreObstacle, EndsWithVolley, IsTowardsTargetsAlways, IsSetAdvance, IsCatapult,
       IsCatapultPlayer, IsCatapultOnTheLaser, CatapultCount, CatapultOnTheWallCount, CatapultOnTheScreenCount,
       ProbabilityCatapult, Picture, Look, Trail, Spin, Turn, FadeAfter, FadeTime, rotationSpeedRange,
       RotationDirection, RandomStartRotation, EnableScaling, ScaleSpeed, XFrom, XTo, YFrom, YTo, InheritStartRotation,
       IsStartAnim, UnShowInPVPModel, Frames, FrameSkip, ColorShift, colorShiftSpeed, steppedShift, RandomStartFrame,
       randomStartColor, Opacity, OriginImg, TipImg, BlastImg, StaggerAnimations, Blast, blastSkip, blastNeutral,
       blastOffset, Explosion, ExplosionRotation, IgnoreGlobalSpeedScale)

// One thing that flies, lies or beams. It touches whoever is between its tail and its tip: a flying one leaves its tail
// where it was a frame ago, one that lies has both in one place, a beam has its tail at the caster.
struct Shot {
    Vec2 at{}, tail{}, way{};      // at: its tip. way: of length 1
    float speed{}, age{}, turn{};  // turn: of its picture, in degrees
    float spin{}, chance{};        // turns a second; 0 to 1, for whatever begins anyhow
    float radius{}, addition{};    // addition: how much harder it strikes, as a share
    const ShotCfg* cfg{};
    Blow blow{};
    FighterId target{};  // at launch, or the next one of its chain
    Vec2 from{}, goal{};
    ParentType parent{};
    FighterId host{};       // it goes along with him: its caster, or whoever its volley is bound to
    Vec2 hostAt{};          // where he stood a frame ago
    std::uint32_t meets{};  // collision layers
    int hits{}, bounces{}, mostBounces{}, rebounds{}, wallRebounds{}, mostHits{1}, volley{}, emitter{-1};
    ESkillCrit crit{ESkillCrit::Common};
    bool isOver{}, isAsleep{};  // asleep: touches nobody, not armed yet or between two pulses
    bool isUnseen{};            // it has burst, and what is left of it goes on
    bool isPulsing{};           // a beam: whoever comes into it later waits for its next blow
    bool isBelow{};             // under older ones
    float sinceHurt{}, sincePush{};
    std::array<float, 4> memory{};  // as its kind likes
    // As its volley says; without a picture it has its own
    eng::PicturePtr picture{};
    eng::Colour colour{};
    struct Touch {
        FighterId who{};
        std::uint32_t thing{};  // a collider that is no fighter
        Vec2 point{};
        long frame{};
    };
    std::vector<Touch> inside{};  // who and what is touched just now
    FighterIds struck{};          // by its chain
};

// What an ordinary shot does; other kinds call it for the part in which they don't differ.
void Fly(BaseBattle&, Shot&, float dt);    // straight on, or to the next one of its chain
void OnHit(BaseBattle&, Shot&, Fighter&);  // foes only; as the skill's HurtType says: end, pierce, turn to the next one
void Head(Shot&, Vec2 way);                // from now on it flies there
bool Rebound(Shot&, Vec2 normal);          // no: it is on its way out
bool IsOutOfReach(const SkillRow&, const Fighter&);  // some strike only what walks, or only what flies

// A kind of shot. Its own numbers are a struct with FIELDS: .read = ReadOwn<Boomerang>, and then Own<Boomerang>(shot).
struct ShotKind {  // Listed
    std::string_view name{};
    std::shared_ptr<const void> (*read)(const std::string& json){};
    void (*launch)(BaseBattle&, Shot&){};
    void (*move)(BaseBattle&, Shot&, float dt){Fly};
    void (*touch)(BaseBattle&, Shot&, Fighter&){OnHit};  // somebody comes into reach, or the interval is over
    void (*leave)(BaseBattle&, Shot&, Fighter&){};       // he is out of reach, or the shot is over
    void (*end)(BaseBattle&, Shot&){};
    bool endsWithSkill{};    // a trap: it goes when its caster loses the skill
    bool passesObstacles{};  // as all do that lie on the ground
    bool bounces{};          // they throw it back
    bool comesBack{};        // it may fly out of sight
};
const ShotKind* FindShotKind(std::string_view name);  // null: there is none
template <class T> std::shared_ptr<const void> ReadOwn(const std::string& json) {
    auto own = std::make_shared<T>();
    eng::fromJson(json, *own);
    return own;
}
template <class T> const T& Own(const Shot& shot) { return *static_cast<const T*>(shot.cfg->own.get()); }

// A volley as its file under "Prefabs/X_Prefab/BulletGroup" describes it. Emitters lie in a column (Stack) or a fan
// (Radial) about the way to the target, begin one after the other, and send shots at their rate.
enum class PatternSelect { Stack, Radial };
enum class PrefabType { Bullet, Expanding };  // the second one has a single shot out: the next leaves when it is gone
struct VolleyCfg {
    std::string Shot{};
    Texts Together{};  // other volleys that leave with it
    float ShotSpeed{30};
    int EmitterAmount{1}, LinkAttribute{};              // LinkAttribute: AttrType that says how many of them send
    int PenetrasionCount{1};                            // how many a piercing shot strikes
    int NextBulletInterval{}, ShootDuation{};           // ms before each emitter, and after the last one
    float ShotRate{60}, PauseRate{100}, PauseLength{};  // ticks of 1/60 s; a PauseRate of 100 never pauses
    int FireSuccessProbability{10000};                  // of each emitter
    PrefabType DefaultEmitter{};
    PatternSelect patternSelect{PatternSelect::Radial};
    int Preset{};  // one of the ready layouts
    float SpreadDegrees{}, SpreadRadius{}, SpreadXAxis{}, SpreadYAxis{}, Pitch{}, CenterRotation{}, ExitPointOffset{};
    float PointScale{.2f};      // units for each of ExitPointOffset, which is how far ahead its shots begin
    float ParentRotation{};     // of the whole volley
    bool AutoRadiusToSprite{};  // in place of the radius: the rim of whoever it is bound to, however large he is
    std::vector<Automator> Automators{};  // change these numbers as time passes
    bool UniDirectionPitch{}, AutoCompRadius{}, autoCenter{true};
    bool FollowTargetDirection{true}, ParallelTargetDirection{}, IsSetAdvance{};
    bool SetTargetDirection{};  // begun away from its caster, it goes on that way
    Ints RotationList{};        // degrees, whoever stands where: to the right, and to the left if that differs
    ESkillCrit CritType{ESkillCrit::Common};
    bool CritShare{}, CritResetCD{};  // one draw for all its shots; a critical volley comes twice
    int ResetInterval{200};           // ms until then
    int BulletType{};                 // 1: will-o'-the-wisps
    std::string Sound{};              // of each shot
    ParentType ParentToEmitter{};
    int ShotOverlap{1};  // −1: each shot lies under those before it
    bool FiresTwice{};
    // What its shots look like here, in place of their own picture
    eng::PicturePtr SpriteOverride{};
    eng::Colour SpriteColor{};
    bool IgnoreGlobalRateScale{};  // it keeps its pace, too
};
FIELDS(VolleyCfg, Shot, Together, ShotSpeed, EmitterAmount, LinkAttribute, PenetrasionCount, NextBulletInterval,
       ShootDuation, ShotRate, PauseRate, PauseLength, FireSuccessProbability, DefaultEmitter, patternSelect, Preset,
       SpreadDegrees, SpreadRadius, SpreadXAxis, SpreadYAxis, Pitch, CenterRotation, ExitPointOffset, PointScale,
       UniDirectionPitch, AutoCompRadius, autoCenter, FollowTargetDirection, ParallelTargetDirection, IsSetAdvance,
       SetTargetDirection, RotationList, CritType, CritShare, CritResetCD, ResetInterval, BulletType, Sound,
       ParentToEmitter, ShotOverlap, FiresTwice, SpriteOverride, SpriteColor, IgnoreGlobalRateScale, ParentRotation,
       AutoRadiusToSprite, Automators)

// Counts ticks up to a limit. It is due in the run after it has got there, and begins anew.
struct Ticks {
    float count{};
    bool isDue{};
    bool Run(float limit, float ticks);
};

// Where an emitter lies, seen from the middle of the volley, with the way to the target as x.
struct Emitter {
    Vec2 at{};
    float turn{};
};
Emitter PlaceOf(const VolleyCfg&, int emitter, int count, std::optional<float> rim = {});  // in place of its radius

// The layout of a caster's volleys as its automators have it just now. It moves on between them.
struct MovingLayout {
    FighterId by{};
    const SkillRow* skill{};
    const VolleyCfg* cfg{};
    VolleyCfg now{};
    struct Drive {
        AutomatorRun run{};
        bool hasStepped{};  // just now
    };
    std::vector<Drive> drives{};  // as many as automators
};

// A volley that is under way.
struct Volley {
    int number{};
    const VolleyCfg* cfg{};
    const ShotCfg* shot{};
    Blow blow{};
    FighterIds targets{};
    std::optional<Vec2> at{}, aim{};  // else its caster, and the first target
    FighterId host{};                 // it goes along with him
    eng::PicturePtr picture{};        // of the shot that has sent it
    Vec2 way{};
    int age{}, endsAt{};  // ms
    ESkillCrit crit{ESkillCrit::Common};
    int sending{};  // how many emitters do; the others are silent
    bool hasBegun{}, isSecond{}, isOver{};
    struct Sender {
        FighterId target{};
        int since{};  // ms of its volley; −1: it takes no part
        Ticks rate{}, firing{}, pause{};
    };
    std::vector<Sender> senders{};
    float burst{INFINITY};  // ticks for which it still sends, at most until its end
};

// All shots of a battle, and the volleys that still send some. Emitters, layout and rates of a volley stand in its file
// under "Prefabs/X_Prefab/BulletGroup".
class ShootManager {
public:
    eng::Task<> Shoot(BaseBattle&, Cast, std::optional<Vec2> at = {});  // ends when the volley has begun
    int Fire(BaseBattle&, const std::string& group, const Blow&, Vec2 at, Vec2 way,
             const eng::PicturePtr& = {});  // a volley without a cast
    Shot* Launch(BaseBattle&, const std::string& file, const Blow&, Vec2 at, Vec2 way, float speed = 0,
                 FighterId target = {});  // flies from the next frame on; the pointer is good until the next launch
    void End(BaseBattle&, Shot&);         // its skill may go on where it ends; a second time nothing happens
    void EndOf(BaseBattle&, int skillInstance);  // the traps of a skill that is gone
    void Clear();
    void FixedStep(BaseBattle&, float dt);                                  // volleys
    void Frame(BaseBattle&, float dt);                                      // flight and hits
    std::span<const Shot> All() const { return {shots_.data(), flying_}; }  // for whoever draws them
    std::size_t VolleyCount() const { return volleys_.size(); }
    bool IsUnderWay(int volley) const { return std::ranges::find(volleys_, volley, &Volley::number) != volleys_.end(); }
    std::optional<Emitter> EmitterOf(const BaseBattle&, const Shot&) const;  // as it lies now; none: its volley is over

    // The same for kinds that need more of theirs; their launch is not called.
    Shot& Add(BaseBattle&, const ShotCfg&, const Blow&, Vec2 at, Vec2 way, float speed, FighterId target);
    const ShotCfg* ShotFile(const std::string& name);                // null: there is none; logged once
    const VolleyCfg* VolleyFile(const std::string& name);            // the same
    bool TurnToNext(BaseBattle&, Shot&, bool isFromFriend = false);  // a hop: false when there is nobody else

private:
    void Begin(const VolleyCfg&, const Volley& order);
    void Begin(const Fighter& caster, Volley&);
    void Step(BaseBattle&, Volley&, float dt);
    void End(BaseBattle&, Volley&);
    void MoveLayouts(const BaseBattle&, float dt);
    const MovingLayout* LayoutOf(const Volley&) const;  // null: it stands still
    bool HasOut(const Volley&, int emitter) const;
    Emitter PlaceNow(const BaseBattle&, const Volley&, int emitter) const;  // in the world
    void Send(BaseBattle&, const Volley&, int emitter);
    void Touch(BaseBattle&, Shot&, const eng::Hit&);
    void Leave(BaseBattle&, Shot&, bool all);
    void Sweep();

    // Those that fly stand first, in the order in which they were launched. Behind them lies memory of earlier ones.
    // New ones wait apart, so that no reference of a running frame is lost.
    std::vector<Shot> shots_, new_;
    std::size_t flying_{}, launched_{};
    std::deque<Volley> volleys_;
    std::deque<MovingLayout> layouts_;  // shots in their launch may bring new ones
    int lastVolley_{};
    long frame_{};
    std::vector<eng::Probe> probes_;
    std::vector<std::uint32_t> asked_;  // whose probes they are
    std::vector<eng::Hit> hits_;
    FighterIds found_;
    std::map<std::string, std::unique_ptr<ShotCfg>, std::less<>> shotFiles_;
    std::map<std::string, std::unique_ptr<VolleyCfg>, std::less<>> volleyFiles_;
};
}
