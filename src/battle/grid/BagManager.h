#pragma once

#include "battle/grid/BagGrid.h"
#include "battle/scene/BattlePrompts.h"

namespace DAded {
// The time between two waves: interest, new offers, prices, and what special items do. Windows play it through these
// calls, and so does the one who plays when nobody does.
class BagManager {
public:
    void StartBag(BaseBattle&, OpenBagMode);
    void EndBag(BaseBattle&);                                        // what was bought and left in the row is sold
    bool CanPickUp(const BaseBattle&, const BagGrid::Piece&) const;  // false: too dear
    BagGrid::Drop LetGo(BaseBattle&, BagGrid::Piece&, BagGrid::Place, eng::Int2 at = {}, BagGrid::Piece* under = {});
    int BuyNeedPrice(const RoleEntity&) const;  // 0: paid for
    int GetItemPrice(const BaseBattle&) const;  // of new offers
    bool Refresh(BaseBattle&, bool byVideo = false);
    void Sell(BaseBattle&, BagGrid::Piece&);
    bool OneKeyMix(BaseBattle&);  // false: nothing to merge
    std::vector<const RoleEntity*>
    GetInBagRoles(const BaseBattle&) const;  // placed, not frozen: the heroes of the wave
    struct Work {
        BagGrid::Piece *by{}, *on{};
        int coins{};
    };
    std::vector<Work> Works;  // what special items have done when it opened; the window plays it, one after the other
};

// Rolls the offers, and keeps its promises after so many rolls without a cell or a hero.
class XBackpackManager {
public:
    void Init(BaseBattle&);
    std::vector<BagItem> CalRandoms(BaseBattle&, int count = -1, bool isAd = false);  // −1: as many as usual
    RoleEntity MakeRole(const BaseBattle&, const BagItem&) const;
    void UpdateRandomPool(const ZavUroz::HeroData&);      // one more hero to offer
    void UpdateHeroStarWeights(const ZavUroz::IntRows&);  // of a card
};
}
