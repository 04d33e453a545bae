#pragma once

#include "framework/Names.h"
#include "meta/hero/HeroData.h"

#include <vector>

// Backpacks that the player doesn't pack himself.
namespace DAded {

// What a friend has bought for so many coins: so many of these heroes at this star. Only some of his heroes take part.
struct TeammateHero {
    HeroData hero;
    int star{}, count{};
    bool bringsCards{};  // one of the two who are worth most to him
};
std::vector<TeammateHero> GetTeammateBagItems(std::vector<HeroData> heroes, int silver);

// A hero as he fights in a duel: everybody has the same level, and at least the same quality.
HeroData RaisedForDuel(HeroData, int level, int quality);
}
