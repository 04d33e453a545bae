#pragma once

#include "engine/task.h"

namespace ZavUroz {
struct ShopGiftPackCfg;

// Offers of the city that run for a while after the player has seen them first.

// Pip's basket
struct PotatoGift {
    int Hours{}, Price{}, Drop{};  // MoneyTemplateCfg and DropCfg
};
PotatoGift GetPotatoGift();
bool CheckPotatoGiftShow();
int GetPotatoGiftSeconds();  // left; all of them before he has seen it
void StartPotatoGift();      // he sees it

// What a cleared boss leaves behind, one pack after another.
struct BossTreasure {
    int Id{-1};        // ShopGiftPackCfg; -1: none
    int RemainTime{};  // seconds; 0: the player has not seen it yet
    bool CanPop{};     // and is to be shown it now
};
BossTreasure BossTreasureShow();
void StartBossTreasure(int pack);  // he sees it
eng::Task<bool> BuyBossTreasure(const ShopGiftPackCfg&, std::function<void()> left);

void RegisterOffers();  // deliveries of all that is offered in the city

}
