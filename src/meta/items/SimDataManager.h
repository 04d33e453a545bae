#pragma once

#include "framework/BaseManager.h"
#include "meta/items/Define.h"
#include "meta/items/ItemsData.h"
#include "meta/player/LevelData.h"

#include <map>

namespace ZavUroz {

// Why something is given, and how the player sees it.
struct Grant {
    std::string_view reason{};  // for analytics
    bool fly{};                 // its icon flies to where it belongs
    eng::Vec3 from{};           // from this place on the screen
    bool spring{};              // and jumps up first
    bool reveal{true};          // something rare is revealed when it is new
};

// The player's purse and bag: all that he gains or spends goes through here. What is given can be anything with an id:
// an item, a hero, a fruit. Features that own things register themselves as their kind.
//
//   ledger.Add(ItemId::Gold, 500, {Reason::MailReceive});
//   if (!ledger.Spend(ItemId::Diamond, price, Reason::ShopBuyItemConsume)) return;
class SimDataManager : public BaseManager<SimDataManager> {
public:
    SimDataManager();
    void Init() override;
    void EnterScene(BaseScene*) override;

    LevelData& LevelDB;

    int GetResItemNum(int item) const { return bag_.GetNumById(item); }
    void Add(int id, int count, const Grant&);
    bool CanAdd(int id) const;                                     // the tables know it, and somebody takes it
    bool Spend(int item, int count, std::string_view reason);      // false: too few, and nothing has happened
    bool Spend(const ItemCounts& price, std::string_view reason);  // all of it, or nothing

    std::vector<ItemsStruct> GetAllItems() const;                      // all that he has
    std::vector<ItemsStruct> GetSingleItemByType(ResourceType) const;  // what does not stack stands there one by one
    // The first item there is with this type, first parameter and quality. Null: none
    static const ItemsCfg* GetItemsByTypeAndTypeParAndQuality(ResourceType, int par, int quality);

    // Experience waits in the bag until the player is in the city.
    bool HasNewLevel() const;     // it suffices for the next level
    bool CheckPlayerLvUpgrade();  // true: it has become levels, and the player is about to see what he got for them

    // Who takes what is no plain item: heroes, fruits, bees and flowerpots by their kind, month cards by their id.
    // Cards run for days, so they wait in the bag until the server has told the time.
    using Taker = std::function<void(int id, int count)>;
    void OnKind(RewardType kind, Taker taker) { takers_[kind] = std::move(taker); }
    void OnItem(int item, Taker taker) { itemTakers_[item] = std::move(taker); }

private:
    void UseCards();
    void Open(int box, const Grant&);
    void Give(int id, int count, const Grant&);
    void AddItem(int item, int count, const Grant&);
    void AddExp(int count, const Grant&);
    void Take(int item, int count, std::string_view reason);
    int Change(int item, int more, std::string_view reason);

    ItemsData& bag_;
    std::map<RewardType, Taker> takers_;
    std::map<int, Taker> itemTakers_;
};

}
