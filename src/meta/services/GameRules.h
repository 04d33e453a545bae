#pragma once

#include "meta/model/Define.h"

#include <string>

// Small questions that the config tables answer.
namespace MainGame::CommonTools {

ZavUroz::SeniorRewardShowType GetFirstShowTypeById(int rewardId);  // whether a hero or item is revealed when it is new
int GetCurChapter(int level);                                      // the chapter of a campaign level, else the last one
std::string GetRarityIcon(int rarity);                             // "" for most

}
