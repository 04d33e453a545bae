#pragma once

#include "battle/Define.h"
#include "engine/task.h"

#include <map>
#include <span>

namespace DAded {
struct Fighter;
struct SkillKind;

// A skill as the cards taken so far have made it for one side. It stays where it is for the whole battle, so a new card
// counts at once, even for shots in the air.
struct SkillRow : SkillCfg {
    const SkillKind* kind{};
    std::uint64_t hears{};  // bit n: it may answer when ConditionType n happens. All bits: it names no event
};

// What a hit must know of its skill. Shots, areas and buffs carry it along and may outlive the caster and the skill.
struct Blow {
    FighterId by{};
    const SkillRow* skill{};
    int instance{};  // this very skill of this very fighter: what it left behind is found by it
    bool isBonding{}, isIrrlicht{}, isOfWeapon{};
};

// One release of a skill.
struct Cast : Blow {
    FighterId target{};
    FighterIds targets{};
    std::optional<Vec2> place{};  // where it strikes when it follows another skill
    std::optional<Vec2> aim{};    // where it points, whoever moves; else at the target
};

enum class ESkillAction { Initiative = 1, Passive };  // SkillCfg.SkillActionType: cast on cooldown; answers events

// A skill that a fighter has. Equip: it came with the weapon in his hand.
enum class ESkillSourceType { Equip = 1, Initiative, SpecialSkill, Passive, Combo };
struct Skill {
    const SkillRow* row{};
    int instance{};
    ESkillSourceType source{};
    bool isBonding{}, isReady{}, wasCast{}, isRemoved{};
    std::int64_t since{}, cooldown{};  // ms of the battle's clock
    int clip{};                        // ms that its attack clip takes
    int nextVolley{};                  // of BulletConfig
    FighterIds targets{};              // of its last look around
};

enum class ESkillType {
    Trajectory = 1,
    Targetentity,
    Charge,
    DirShoot,
    Area,
    Summon,
    AreaBuff = 8,
    Laser = 10,
    AssignTarget = 12,
    Thunder,
    BlackHole,
    SelectTargets = 16,
    DropMonster,
    SummonMulti,
    ContinuousSkill,
    PumpkinBulletSkill,
    FightGroupSummon,
    SpecialFlag_AddWeapon = 998,
    SpecialFlag  // these two only answer when the damage formula asks
};

// The ordinary cast: wind-up, then its volley. And the ordinary hit: formula, lifesteal, last stand, buffs, hurt, push.
eng::Task<> PrepareAndShoot(BaseBattle&, Cast);
void Settle(BaseBattle&, const Blow&, Fighter& target, float addition, ESkillCrit);
bool MayBeginItself(const Fighter& owner, const SkillRow&);  // unless its row leaves that to events
struct SkillKind {                                           // Listed
    ESkillType type{};
    eng::Task<> (*body)(BaseBattle&, Cast){PrepareAndShoot};
    void (*hit)(BaseBattle&, const Blow&, Fighter& target, float addition, ESkillCrit){Settle};
    bool (*beginsItself)(const Fighter& owner, const SkillRow&){MayBeginItself};  // as soon as it has cooled
    bool needsTarget{true};                                                       // waits until somebody is in reach
    bool waitsForClip{true};                                                      // is over when its clip is
    bool showsEffects{true};  // as it begins; some have their own time for them
    bool buffsTheStruck{};    // its buffs are only for those it strikes, not for all that its row names
};

// What somebody has
Skill* AddSkill(BaseBattle&, Fighter&, int id, ESkillSourceType = ESkillSourceType::Initiative,
                bool triggersNow = false);
void RemoveSkill(BaseBattle&, Fighter&, int id);  // its traps end, too
void RemoveSkills(BaseBattle&, Fighter&, const std::function<bool(const Skill&)>& which);
Skill* FindSkill(Fighter&, int instance);
float GetAttRange(const Fighter&, const SkillRow&);
float GetMaxAttackRange(const Fighter&);

// When it begins
void ProcessSkill(BaseBattle&, Fighter&);  // each fixed step: cooldowns, and the next release when none is under way
int Hastened(const Fighter&, int ms);      // waits and cooldowns shrink with the attack speed
void NoteCast(Fighter&, int instance);     // it has been cast: only its first cooldown may differ
void Restart(const BaseBattle&, Skill&);   // it cools down again
void DoShockWaveSkill(BaseBattle&, Fighter& hero);  // at once, if he has the one that the table Global names

// One cast, and what bodies are made of
eng::Task<> DoSkill(BaseBattle&, Cast);  // all of it, as a task of the caster
// Its wind-up: warning, clip, charge, sound; takes a frame at least. Who only calls others warns of nothing.
eng::Task<> Prepare(BaseBattle&, Cast, bool warns = true);
void BeginAttack(BaseBattle&, const Cast&);  // passive skills may answer so many attacks
void ShowReleaseEffects(BaseBattle&, const Cast&, bool startToo = false);
void FindLiving(BaseBattle&, Cast&);         // somebody else when the one aimed at has fallen; nobody: no target
Vec2 EffectPlace(BaseBattle&, const Cast&);  // at the caster, at his target, or at a marker of the scene
Vec2 MuzzleOf(const Fighter&, const Blow&);  // weapons and special attacks may have one of their own
Vec2 AimAt(const Fighter& target, const Fighter& caster);  // the wall is wide: he strikes what lies before him
eng::Task<> EndOfClip(BaseBattle&, Cast);                  // of its attack

// What follows: combos and buffs that end with an attack; and where it struck, each place gets a cast of its own
void EndAttack(BaseBattle&, Fighter& caster, const Cast&);
void OnDoNextSkill(BaseBattle&, const Blow& after, int skill, FighterId target, std::span<const Vec2> places);
void OnShootFinished(BaseBattle&, const Blow&, std::span<const Vec2> places);  // its shots have ended there

void CountSameTarget(BaseBattle&, const Blow&, Fighter& target);  // each shot that strikes: is it the same one again?

// What skills remember about somebody, for example how often they have struck.
constexpr int hurtRamp = 100001;               // a key: how much harder the skill strikes him next time, of 10,000
constexpr int lastStruck = 100002;             // another one: whom his shots have struck last
int* FindCount(Fighter&, int skill, int key);  // null: nothing yet
int& CountOf(Fighter&, int skill, int key);
void RemoveCount(Fighter&, int skill, int key);

// The rows of all sides. Cards change ten of their columns, by name.
class SkillTable {
public:
    const SkillRow* Row(int id, bool isAssistant = false);  // null: no such skill, or of no known kind; logged once
    const SkillRow* Row(int id, const Fighter& owner);      // the player's cards change nothing for a rival's heroes
    void UpdateSkillModify(const SkillListCfg& card, int id, bool isAssistant);

private:
    enum Side { Own, Friends, Rivals };
    const SkillRow* RowOf(Side, int id);

    std::map<int, SkillRow> rows_[3];
    std::map<std::pair<int, std::string>, int> numbers_[2];  // by skill and column: what cards have made of it
};

// A skill that heroes of one kind have once enough of them stand. It outlives the heroes of a wave, and so does its
// cooldown. The HUD shows a button for each.
struct BondsSkill {
    int HeroId{}, HeroType{}, HeroQuality{}, SkillListId{};
    const SkillRow* skill{};
    FighterId by{};                          // who has it in this wave
    std::int64_t released{}, elapsed{};      // ms: last or first seen, and what had passed when the last wave ended
    std::int64_t since{};                    // from when it cools in this wave
    bool IsFormed(const BaseBattle&) const;  // there are still enough of them
};
}
