#pragma once

#include "meta/common/Records.h"

namespace ZavUroz {
struct MapTitleCfg;

// What a chapter of the campaign pays once for being passed. Nothing tells yet that one is
// (LevelData.ChapterPassLevel).
const MapTitleCfg* GetPassedChapter();           // null: none, or it is paid
std::vector<RewardShow> ReceivePassedChapter();  // of that one

bool HasBasketWaiting();  // along one of the chapters: it is earned, and nobody has emptied it yet

}
