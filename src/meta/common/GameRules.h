#pragma once

#include "meta/activities/Define.h"

namespace ZavUroz {
struct XLevelCfg;
}

// Small questions that the config tables answer, some of them with a look at the player.
namespace MainGame::CommonTools {

ZavUroz::SeniorRewardShowType GetFirstShowTypeById(int rewardId);  // whether a hero or item is revealed when it is new
int GetCurChapter(int level = -1);      // of a campaign level, -1: the player's own; else the last one
int GetCurPassLv();                     // campaign levels that are won
std::string GetRarityIcon(int rarity);  // "" for most
std::string GetFamilyIcon(int family);  // HeroCfg.CampType
int WavesOf(const ZavUroz::XLevelCfg&);

// What an activity gives for its coins, in the order of the table.
std::vector<ZavUroz::ExchangeStruct> GetExchangeCfg(int activity);
bool HasExchangebleByType(int activity);  // one of them can be made now

}
