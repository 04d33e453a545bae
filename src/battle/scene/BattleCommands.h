#pragma once

#include "battle/Define.h"

#include <cstdint>
#include <vector>

namespace DAded {
class BaseBattle;

// What play scripts and developers can ask of a battle:
//
//   do alone                        from now on somebody simple answers what the battle asks
//   do coins 50 · do exp 20         for the player in the battle
//   do lay 401 · do lay 506001 2    a special item, or a hero with two stars, comes into the backpack
//   do sweep                        all pests are beaten
//   do notice frenzy                its warning appears; also boss and elite
//   do links                        in the backpack lines lead from each hero to those beside him whom he helps
//   do kind Arena                   the windows take it for a battle of that kind
//   do wave 6                       is the next one; while he packs
//   do wall 700 400                 so much health has the wall left, and so large is its shield
//   do shots 0.2                    all that flies is seen five times as slowly, and volleys send as slowly; with a
//                                   second number they send at that pace. The field tells how much flies; do shots off
//   do volley N_Homing:0            from now on the first hero shoots that; 0: what its hits do (HurtType)
//   do throttle 0.002 0.5 100       imitates a slow machine: each shot beyond 100 takes 0.2 % of the battle's speed, up
//                                   to half of it; do throttle 0
//   check fight state = Battle      CombineHero, Win…; "" without a battle
//   check fight kind = "Main 1"     also wave (from 1), coins, level, wall, heroes, pests, killed, clock (seconds)
void RegisterBattleCommands();

BaseBattle& Fought();  // for commands and examples that need a battle: without one they fail, and say so

struct FastForward {  // testers who watch whole battles
    bool isOn{};
    static constexpr float speed = 5;
};

struct ShootingRange {   // try out skills
    FighterId chosen{};  // who gets them
    std::vector<int> given{};
};

struct HelpLines {  // who helps whom in the backpack
    bool areShown{};
};

struct ShotPace {  // or look at single shots
    bool isShown{};
    float speed{1}, rate{1};
    float perShot{}, most{};  // a slow machine: each shot beyond the free ones takes away so much of the battle's speed
    int free{};
};

struct DamageMeter {  // and want to know what the heroes of a wave do to ordinary pests
    bool isShown{};
    std::int64_t since{};  // the wave began then: ms of the battle
    double dealt{}, withOverkill{};
};
}
