#pragma once

#include "meta/tables/ModeTables.h"

#include <cstdint>

namespace DAded::PPVE {

// How far the damage of both has climbed on the boss for two.
struct Stage {
    const FightGroupStageCfg *row{}, *before{};  // where it is now, and the one below
    int passed{};                                // stages, each a basket
    float share{};                               // of this one
};
Stage GetStage(std::int64_t damage);

}
