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
    void Collect(BaseBattle&, int most = 1'000'000);                 // coins of purses: they have flown to the others
    bool CanPickUp(const BaseBattle&, const BagGrid::Piece&) const;  // false: too dear
    // What a drop would do, coins counted; and the same done. `at` and `under` as in BagGrid::Try
    BagGrid::Drop Try(const BaseBattle&, BagGrid::Piece&, BagGrid::Place, eng::Int2 at = {},
                      BagGrid::Piece* under = {}) const;
    BagGrid::Drop LetGo(BaseBattle&, BagGrid::Piece&, BagGrid::Place, eng::Int2 at = {}, BagGrid::Piece* under = {});
    int DiscountOn(const BaseBattle&, const RoleEntity&) const;  // now
    int BuyNeedPrice(const RoleEntity&) const;                   // 0: paid for
    int SellPrice(const RoleEntity&) const;
    void Sell(BaseBattle&, BagGrid::Piece&);

    int GetItemPrice(const BaseBattle&) const;  // of new offers
    bool Refresh(BaseBattle&, bool byVideo = false);
    bool CheckHasAdTimesWithWave(const BaseBattle&) const;  // new offers can be had for a video
    int VideosLeft() const;
    int VideosUsed() const { return adRefreshSumTimes_; }
    void Resume(BaseBattle&, int videosUsed);  // of a battle that is taken up again: no cell is open yet

    BagGrid::Drop AutoMixOne(BaseBattle&);  // the next two that can merge; Back: there are none
    bool OneKeyMix(BaseBattle&);            // all of them; false: nothing to merge
    bool isMixAd{};                         // that has been paid for with a video, for the whole battle
    std::vector<const RoleEntity*> GetInBagRoles(const BaseBattle&) const;  // the heroes of the wave: none frozen
    void ReportPurchases(const BaseBattle&) const;                          // when the wave begins
    std::vector<int> GetBagRoleBondsSkillListIds(const BaseBattle&) const;  // of the bonds that these heroes form
    std::weak_ptr<const void> Life() const { return life_; }  // for what may come back after the battle: a film
    void AddUnlockCell(BaseBattle&);                          // one beside the open ones opens by itself
    void CreatGridWithRole(BaseBattle&, const BagItem&);      // a story's hero finds room, or waits in the row

    struct Work {
        BagGrid::Piece *by{}, *on{};  // without `by` his time was up
        int coins{}, bond{};          // SkillListCfg of the bond that this completes
        bool isNew{};                 // `on` has only now come
        bool Feeds() const { return by && by->Item.Type == EBagItemType::NutrientSolution; }  // he grows by a star
    };
    std::vector<BagItem> SelectPoolItems;  // what lay in the row when it was cleared last
    std::vector<Work> Works;  // what special items have done when it opened; the window plays it, one after the other
    std::vector<const BagGrid::Piece*> Counted;  // who has another number since then
    std::vector<eng::Int2> Sprouts;              // cells that have opened by themselves since he packed last

private:
    void InitBag(BaseBattle&, bool isOpen = true);
    void PayInterest(BaseBattle&);
    void GuideCoins(BaseBattle&);
    void Offer(BaseBattle&, const std::vector<BagItem>&, int reason);
    void ClearRow(BaseBattle&);
    int PriceOfDrop(const BagGrid::Drop&, BagGrid::Place) const;

    void DoWorks(BaseBattle&, OpenBagMode);
    void RefreshWave(BaseBattle&, BagGrid::Piece&);
    void Feed(BaseBattle&, BagGrid::Piece& solution);
    void Mimic(BaseBattle&, BagGrid::Piece&);
    void Give(BaseBattle&, BagGrid::Piece* by, BagItem, bool intoGrid);

    int freeRefreshTimes_{-1};                           // of the battle; the first one is free in any case
    int itemRefreshWaveTimes_{}, adRefreshWaveTimes_{};  // of this wave
    int adRefreshSumTimes_{};
    int inPurses_{};                  // coins that purses still have to pay
    bool isResumed_{}, owesRound_{};  // owes: a film has paid for the next offers
    std::shared_ptr<const int> life_ = std::make_shared<const int>();
};

// Rolls the offers, and keeps its promises after so many rolls without a cell or a hero.
class XBackpackManager {
public:
    void Init(BaseBattle&);
    std::vector<BagItem> CalRandoms(BaseBattle&, int count = -1, bool isAd = false);  // −1: as many as usual
    RoleEntity MakeRole(const BaseBattle&, const BagItem&) const;
    void UpdateRandomPool(const HeroData&);      // one more hero to offer
    void UpdateHeroStarWeights(const IntRows&);  // of a card
    const std::vector<HeroData>& HeroListLocation() const { return heroes_; }
    bool GetFrozenPlant(BagItem&) const;  // a frozen one becomes one of the heroes of that size; false: there is none
    int storyHeroType{};                  // a story's hero, who is offered first

private:
    struct NUPlant {  // a hero of a level who comes once in so many rolls
        int ID{}, StartWave{}, EndWave{}, Guaranteed{}, Times{};
    };
    struct Roll;
    std::optional<BagItem> GetRandom(Roll&, bool isFirst);
    std::optional<BagItem> CtrlGuaranteed(Roll&, std::vector<BagItem>&);
    std::optional<BagItem> GetCell(int quality) const;
    std::optional<BagItem> GetGuaranteedCell();
    bool CalItemType(const Roll&, std::vector<BagItem>&, int& type) const;
    void CalStar(std::vector<BagItem>&, const IntRows& weights) const;
    const HeroData* Find(int uid) const;

    std::vector<HeroData> heroes_;  // the formation, as it fights here
    std::vector<BagItem> pool_;
    std::vector<NUPlant> nuPlants_;
    eng::OrderedMap<int, int> heroStarWeights_;
    int nuGrid_{};                                    // rolls after which a level gives a cell; 0: never
    int minNoCellTimes_{-1}, commonNoCellTimes_{-1};  // rolls without a cell: with too few open ones; at all
    int guaranteedCellTimes_{};                       // where it is in the round of promised cells
    int freeCells_{1}, adCells_{}, cellBonus_{}, cellAfter_{};
    Ints wantedCells_, refreshBonus_;
};

BagItem SpecialItem(const SpecialItemCfg&);
bool CheckCombatAd();  // videos are offered in battles
}
