#pragma once

#include "battle/Define.h"
#include "engine/app.h"
#include "engine/task.h"
#include "meta/common/Records.h"
#include "meta/shop/PiggyBank.h"

namespace DAded {
struct BattleResult {                      // what a battle has come to, counted while it runs
    int WinWaveCount{}, kills{};           // the wave in which it ends counts, too; in a duel only won ones
    bool IsMainNewLV{};                    // it was the player's newest level
    std::int64_t points{};                 // damage or score, where that counts
    double ofFriend{};                     // the part of it that a friend has dealt
    ItemCounts firstRewards{}, rewards{};  // the first ones are drawn at the beginning: the field shows a bee
    PiggyBank::Share piggyBank{};          // what it has put there
    struct Hero {
        int id{};
        std::int64_t damage{}, heal{};
    };
    std::vector<Hero> heroes{};
    eng::OrderedMap<int, std::int64_t> bites{};  // XMonsterCfg, what it has done to the player's wall in this wave
};

// What the settlement says about a battle, in the player's language. Each kind tells its own.
struct BattleSummary {
    bool isWon{};             // a feast, also where only points count; else pests carry things away
    std::string title{};      // "1. The Vegetable Patch"
    std::string count{};      // how far he has come: "Wave 5/5", "105K"
    std::string line{};       // below them, with markup
    bool hasGoldBonus{true};  // more gold for a film
    std::string instead{};    // where there are no rewards
};

// What a battle asks the player. Windows register themselves; without them somebody simple plays: he places what fits,
// takes the best card that helps somebody, and gives up when the wall falls. The clock stands while a window asks.
struct SelectableSkill;
enum class OpenBagMode { EnterBattle = 1, WaveEnd, Revive };
struct BattlePrompts {
    static BattlePrompts& Ins() { return eng::ins<BattlePrompts>(); }
    std::function<eng::Task<>(BaseBattle&, OpenBagMode)> Backpack{};  // ends when the player begins the wave
    std::function<eng::Task<std::vector<int>>(BaseBattle&, std::vector<SelectableSkill>)> ChooseCards{};
    std::function<eng::Task<bool>(BaseBattle&)> Relive{};  // true: he has paid for it
    std::function<eng::Task<>(BaseBattle&)> Settlement{};  // until he leaves
    std::function<eng::Task<>(BaseBattle&, int)> Story{};  // a dialogue of the table Story
    std::function<void(BaseBattle&)> Tend{};               // a moment to buy and merge while the pests come
};
BattlePrompts SomebodySimple();  // who plays where no window has registered
}
