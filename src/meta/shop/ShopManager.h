#pragma once

#include "framework/BaseManager.h"
#include "meta/shop/Define.h"
#include "meta/shop/ShopData.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ShopTables.h"

#include <map>

namespace ZavUroz {

enum class BoxCost { Film = 1, Keys, Money };  // how an opening was paid

// Boxes that were opened together, and what was in them.
struct OpenedBoxes {
    TreasureBoxType Type{};
    std::vector<RewardShow> Drawn;  // one for each box
    IdAndCount Bonus{};             // on top, from all of them
};

// Heroes of one quality that a box can give.
struct BoxPoolShow {
    int Quality{};
    bool IsS{};         // the rarest
    std::string Name;   // in the player's language
    std::string Title;  // in the player's language
    std::vector<const HeroCfg*> ShowList;
};

constexpr int Discounted(int price, int tenths) { return price * tenths / 10; }

// The stall of the day and the treasure boxes: what is on offer, what it costs, and what a draw gives.
class ShopManager : public BaseManager<ShopManager> {
public:
    ShopManager();
    void Init() override;

    // Today's goods: one for each place of the stall
    const std::vector<DailyShopItem>& GetDailyShopGoods() const { return data_.DailyShopGoods; }
    static std::vector<const ShopDayCfg*> GetShopTypes();
    static DailyShopItem CreateDailyShopGoods(const ShopDayCfg&);
    void AddGoods(int shopDayId);                                      // unless something stands in that place already
    static std::optional<DailyShopShow> ShowOf(const DailyShopItem&);  // none: its row is gone
    // The player has agreed to buy what he was `shown`. No: it is another one by now, or he can't; nothing has
    // happened.
    bool BuyGoods(int index, const DailyShopItem& shown);

    // The free good: once a day as it is, then for films
    enum class Gift { Free, Film, Gone };
    Gift GetDiamondGift() const;
    int GetDiamondFilmsLeft() const;
    eng::Task<> TakeDiamonds(DailyShopShow);

    // Treasure boxes
    static std::vector<TreasureBoxType> GetBoxes();  // those that stand in his shop
    static const ShopBoxCfg* GetCfgByBoxType(TreasureBoxType);
    int GetBoxTimes(TreasureBoxType) const;                   // openings left today
    int GetBoxLeast(TreasureBoxType, std::size_t row) const;  // openings until that row is certain, at least 1
    std::int64_t GetADBoxSeconds(TreasureBoxType) const;      // until the next film; 0: now, −1: never
    struct BoxPrice {
        int Item{}, Count{};
        bool IsKey{};
    };
    static BoxPrice GetBoxPrice(TreasureBoxType, int times);
    static int GetBoxKeys(TreasureBoxType);
    bool HasBoxToOpen() const;                                       // for a film or with a key
    static std::map<int, BoxPoolShow> GetBoxPools(TreasureBoxType);  // by quality; 100: the rarest

    // Pays with keys or money and opens them. `left`: the player goes where he gets what is missing.
    bool BuyTreasureBox(TreasureBoxType, int times, std::function<void()> left = {});
    eng::Task<> OpenBoxByAd(TreasureBoxType);
    OpenedBoxes OpenTreasureBox(TreasureBoxType, int times, BoxCost);  // already paid, and not shown yet

    eng::Signal<> Changed;  // something that the shop shows

    bool IsShowShopRedDot() const;

private:
    void BeginDay();
    void RepairBoxes();
    static bool CanOpen(const ShopBoxCfg&);
    int GetPool(const ShopBoxCfg&) const;
    void UpdateLeast(const ShopBoxCfg&, int drawn);
    RewardShow Draw(const ShopBoxCfg&, std::string_view reason);
    eng::Task<> WatchAndOpen(TreasureBoxType);

    ShopData& data_;
};

}
