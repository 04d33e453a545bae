#pragma once

namespace ZavUroz {

// Offers of the city that run for a while after the player has seen them first.

bool CheckPotatoGiftShow();

// What a cleared boss leaves behind, one pack after another.
struct BossTreasure {
    int Id{-1};        // ShopGiftPackCfg; -1: none
    int RemainTime{};  // seconds; 0: the player has not seen it yet
    bool CanPop{};     // and is to be shown it now
};
BossTreasure BossTreasureShow();

}
