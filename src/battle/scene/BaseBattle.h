#pragma once

#include "battle/entities/Attributes.h"
#include "battle/entities/Drops.h"
#include "battle/entities/EntityManager.h"
#include "battle/entities/Player.h"
#include "battle/grid/BagManager.h"
#include "battle/modes/Trophies.h"
#include "battle/modes/WaveSystem.h"
#include "battle/projectiles/Shots.h"
#include "battle/scene/EffectManager.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/Damage.h"
#include "battle/skills/Targets.h"
#include "framework/BaseManager.h"
#include "meta/common/GameConfig.h"
#include "meta/tables/GlobalConfig.h"

namespace DAded {
// The field: where heroes stand, where monsters come from, and where it ends.
class MapSystem {
public:
    void OnLoading(BaseBattle&);
    // Where so many heroes stand: the beds first, row by row, each from its middle outwards; the rest in front of them
    std::vector<Vec2> GenFloors(int heroes, ECamp = ECamp::Player, bool isAssistant = false);
    std::span<const Vec2> Floors(ECamp = ECamp::Player, bool isAssistant = false) const;  // the beds of this wave
    Vec2 GetMonsterPoint();  // the rows take turns, the place in a row is by chance
    Vec2 WallPoint(ECamp = ECamp::Player) const;
    Vec2 BossPoint() const;
    std::vector<Vec2> Marker(int position, ECamp) const;           // SkillCfg.SkillPosition from 100 up: one, or a row
    Vec2 CheckIsInMap(Vec2) const;                                 // the nearest place inside
    std::optional<Vec2> IsOnScreen(Vec2, float band) const;        // at an edge or beyond: the way back in
    std::optional<Vec2> IsOnLaser(Vec2, float band, ECamp) const;  // the same at the bars of a bond
    void PutUpBars(BaseBattle&);                                   // where the shots of bonds rebound
    const XMapCfg* row{};
    bool hasBars[2]{}, hasBarBelow{};  // at both sides, by ECamp; at the player's feet
    bool isShared{};                   // a friend's garden lies beside the player's
    int beds{};                        // in each garden, also when fewer heroes come
    float raised{};                    // so much higher than usual are the player's wall and his beds

private:
    std::vector<Vec2> floors_[2], friendFloors_;
    int entry_{-1};  // the row in which the last monster came
};

// What a battle is fought with, from the rows of its kind.
struct BattleStruct {
    CombatType BattleType{};
    int BattleId{}, WaveId{}, WaveReward{-1}, MapId{};
    Ints MonsterIds{};  // waves count from 1 into this list
    Floats PowerUp{};   // factors of hit points and attack
    Ints LevelBuff{};   // cards of the level itself
};

// In which numbers and names a kind of battle differs from the others.
struct BattleRules {
    const char* LevelType{""};  // for reports: "main", "daily"
    std::optional<GlobalConfig> StartCoins{}, Grid{}, LeftOutCards{};
    GlobalConfig WaveCoins{GlobalConfig::WaveSilverCoin};
    int Stage{}, Revives{};  // Stage: which entry of those lists
    int Starts{1};           // so often skills hear that the battle starts
    bool HasChosenSpeed{true};
    bool PacksOnce{};                    // before its first wave, which to the player is all there is
    OpenSimState Afterwards{};           // what the city opens then
    const char* Leaving{"X2_PAUSE_02"};  // text key: what it means to leave
};

// One visit to the battlefield. Its course is a script, Play(), over the steps below. It owns all that is in it and
// goes with its scene, so nothing leaks into the next one.
class BaseBattle {
public:
    BaseBattle(BattleStruct data, BattleRules rules) : BattleData(std::move(data)), Rules(rules) {}
    virtual ~BaseBattle() = default;
    BattleStruct BattleData;
    const BattleRules Rules;
    EBattleState BattleState{};
    std::int64_t now{}, endsAt{};  // its clock, ms of game time; 0: no end
    bool isHeld{};                 // a story is told: nobody acts
    bool isPumpkinNight{};
    MapSystem map;
    SkillTable skills;
    TargetFactory targets;
    ShootManager shots;
    EffectManager effects;
    PlayerEntity player;
    SkillSelectionManager cards;
    BagGrid grid;
    BagManager bag;
    XBackpackManager offers;
    WaveSystem waves;
    Counts counts;
    std::vector<BondsSkill> bonds[2];  // by ECamp
    Drops drops;
    Trophies trophies;
    BattleResult result;
    EntityManager fighters;  // their tasks use all of the above

    // Map, wall, cards of technology and trees, first coins; the loading screen waits for it.
    virtual eng::Task<> Load();
    void Begin();  // Play, and beside it one choice of cards for each level
    void FixedStep(float dt);
    void Frame(float dt);
    virtual void GiveUp();                   // the player wants to go home
    void Leave();                            // over without a result
    void Decide(EBattleState);               // a tester ends the fight: Win or Lose
    bool IsLeft() const { return isLeft_; }  // all is told, and the city may come
    bool InBattle() const { return BattleState == EBattleState::Battle; }
    bool IsFinished() const { return BattleState > EBattleState::Pause; }
    void ApplySpeed();  // the player has chosen another one

    // What kinds answer in their own way
    virtual int TimeLeft() const;              // seconds, for the HUD: to the end, or as many as the waves still take
    virtual PowerUp GetBattlePowerUp() const;  // of monsters that come now
    virtual const IntRows& GetHeroTypeWeigh() const;
    virtual const IntRows& GetHeroStarWeight() const;
    virtual std::vector<const RoleEntity*> Heroes() const;                          // who fights for the player
    virtual int CheckHeroNumWithStart(int star, int hero, bool isAssistant) const;  // for bonds
    virtual bool IsCanAddBonds(int /*hero*/) const { return true; }
    virtual double AttackFactor(const RoleEntity&) const { return 1; }
    virtual double GetWallHPRate() const { return 1; }
    virtual double MonsterHpCorrection() const { return 1; }
    virtual int ReportedWave() const { return waves.CurrentWaveIndex + 1; }
    virtual ItemCounts DrawRewards();       // once, at the end
    virtual BattleSummary Summary() const;  // its name and how it goes: for its windows and the settlement
    // What kinds hear of
    virtual void OnWaveWon();                        // reports it
    virtual void OnKilled(Fighter& monster);         // pays experience
    virtual void OnLifeChanged(Fighter&, double) {}  // bosses that never die, wounds that are the wall's
    virtual void OnEnd(EBattleState) {}              // its own records, before the rewards are drawn

protected:
    virtual eng::Task<> Play();  // backpack, wave, backpack, wave…
    eng::Task<> Backpack(OpenBagMode);
    std::vector<Vec2> HeroPlaces(int count, ECamp = ECamp::Player, bool isAssistant = false);  // on the field
    void PlaceHeroes();  // from the backpack to their floors, and the cards greet them
    void BeginWave();    // passive skills hear of it; only then the wall loses its shield and gets its wounds back
    eng::Task<> Fight(std::function<bool()> isOver = {});  // until that, or its end, or a wall has fallen
    bool HasFallen(ECamp = ECamp::Player) const;
    eng::Task<bool> Relive();                  // false: not allowed, or not wanted
    eng::Task<> EndWave(int coinsFly = 1000);  // ms; then the field is cleared

    eng::Task<> Settle(EBattleState);  // result, rewards, settlement
    virtual void ReportTime() const;   // of the last wave
    virtual void Report() const;       // how it has ended
    eng::Task<> ChooseCards();         // one of the choices that are owed
    eng::Task<> TellStory(int story);  // StoryCfg; until it is told
    eng::Scope tasks_;

private:
    eng::Task<> OfferCards();
    void End(EBattleState);
    void ClearField();
    void PayRewards();
    int relived_{};
    std::int64_t targetsSorted_{};  // ms
    bool isLeft_{}, hadFreeCards_{};
};

struct BattleKind {  // Listed
    CombatType type{};
    int level{};  // this one only; 0: all others
    std::unique_ptr<BaseBattle> (*make)(int level){};
};

// Holds the one battle that is fought, and passes time on to it.
class BattleManager : public BaseManager<BattleManager> {
public:
    BaseBattle* CreateBattle(CombatType, int level = 0);  // null: no such kind
    BaseBattle* Battle() const;
    void Update(float dt) override;
    void FixedUpdate(float dt) override;
    void ExitScene(BaseScene*) override;

private:
    std::unique_ptr<BaseBattle> battle_;
};
}
