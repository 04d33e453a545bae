#pragma once

#include "data/DataBlock.h"
#include "framework/BaseManager.h"
#include "meta/tables/ShopTables.h"

namespace ZavUroz {

class EndlessGiftData : public DataBlock {
public:
    EndlessGiftData() : DataBlock("EndlessGift_DB") {}

    Prop<int> ActiveCenterId{this, "ActiveCenterId"};
    Prop<int> Stall{this, "Stall", 1};  // the gift that comes next
};

// A chain of gifts: each opens the next one. Some are free, some cost a film, some money.
class GiftChainManager : public BaseManager<GiftChainManager> {
public:
    GiftChainManager();
    void Init() override;

    EndlessGiftData& Data;
    void Reset();

    static std::vector<const ShopGiftPackCfg*> GetGifts();  // of the round that runs, one after the other
    enum Price { Film, Money, Free };                       // the first cell of ShopGiftPackCfg.Price
    static Price PriceOf(const ShopGiftPackCfg&);
    bool CanTake(const ShopGiftPackCfg&) const;  // false: he has been told why, if there is a reason to tell
    eng::Task<bool> Take(const ShopGiftPackCfg&);
    bool HasNews() const;  // the next one costs no money

private:
    std::optional<std::function<void()>> Deliver(int gift, int round);
};

}
