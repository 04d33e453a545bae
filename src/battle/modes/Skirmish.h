#pragma once

#include <string>
#include <vector>

namespace DAded {

// A fight that a developer orders, to look at it: "10003x20" twenty of that monster, "506001:3" a hero with three
// stars, "N_Homing" makes the first hero's attack that volley, and "N_Homing:0" says what its hits do (HurtType).
//
//   do skirmish 10003x20 10005 506001:3 502001
struct Skirmish {
    static constexpr int level = 9000;  // of CombatType::Main
    std::vector<std::string> order{"10001x12", "10003x16", "10002x6", "506001:3", "502001:2", "507001:2", "501001"};
};

struct Fighter;
void Arm(Fighter& hero, const std::string& volley);  // as "N_Homing:0" does

}
