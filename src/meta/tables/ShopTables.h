#pragma once

#include "meta/common/Records.h"
#include "meta/items/Define.h"
#include "meta/tables/Cells.h"

// Shop, packs and everything that is paid for.
namespace ZavUroz {

// A price in real money.
struct MoneyTemplateCfg {
    int ID{};
    std::string Name;
    int ForPart{};         // PurchaseType that delivers it
    std::string GoogleID;  // product of the Android store
    std::string AppleID;   // product of the iOS store
    float Price{};
};
FIELDS(MoneyTemplateCfg, ID, Name, ForPart, GoogleID, AppleID, Price)

// A treasure box.
struct ShopBoxCfg {
    int ID{};
    int BoxType{};  // TreasureBoxType
    std::vector<IdAndCount> NormalReward;
    int BoxReward{};        // DropCfg
    IntRows BoxRewardLast;  // [openings, DropCfg]: certain after so many without it
    Ints SinglePrice;       // 1 gold or 2 diamonds, and how many
    Ints TenPrice;          // the same, for each of ten
    int OpenProp{};         // item that opens it instead
    int ADCD{};             // hours between two advertisements; -1: none
    int BuyTimes{};         // openings a day
};
FIELDS(ShopBoxCfg, ID, BoxType, NormalReward, BoxReward, BoxRewardLast, SinglePrice, TenPrice, OpenProp, ADCD, BuyTimes)

// Something that the daily shop can offer.
struct ShopDayCfg {
    int ID{};
    int ShopID{};  // place in the shop
    int ShopType{};
    int ShopLv{};       // only the highest of a place is offered
    int ShopGoods{};    // reward
    int Probability{};  // weight
    int GoodsNum{};
    int Discount{};  // tenths of the price; 0: drawn
    int ShopTimes{};
    int CurrencyType{};  // 1 gold, else diamonds
    int Price{};
};
FIELDS(ShopDayCfg, ID, ShopID, ShopType, ShopLv, ShopGoods, Probability, GoodsNum, Discount, ShopTimes, CurrencyType,
       Price)

// A discount to draw. Ids count from 1.
struct ShopDiscountCfg {
    int ID{};
    int DiscountNum{};  // tenths of the price
    int Probability{};  // weight
};
FIELDS(ShopDiscountCfg, ID, DiscountNum, Probability)

// A pack of the shop or of an offer.
struct ShopGiftPackCfg {
    int ID{};
    int Part{};  // EGiftType, or ActiveCenterCfg.RoundID
    int Loop{};
    IntRows LoopUp;    // [1, renewals] or [2, campaign levels passed], all needed
    int Stall{};       // place in the list, from 1
    std::string Name;  // text key
    int GiftType{};    // 1: endless gift
    Ints OldPrice;
    Ints Price;       // 0: free, but money for chapter gifts; endless gifts: 0 film, 1 money, 2 free, and its price
    int LimitType{};  // 2: renewed every day
    int LimitNum{};
    std::string Discount;
    int Reward{};  // DropCfg
    std::string Bg;
    int UnlockConditonType{};  // EGiftLockType
    int ConditonPara{};
    int Duration{};  // minutes
};
FIELDS(ShopGiftPackCfg, ID, Part, Loop, LoopUp, Stall, Name, GiftType, OldPrice, Price, LimitType, LimitNum, Discount,
       Reward, Bg, UnlockConditonType, ConditonPara, Duration)

// Gold or diamonds in the shop.
struct ShopResourceCfg {
    int ID{};
    int ShopType{};  // 1 diamonds, 2 gold
    int ShopLv{};
    std::string ResourceName;  // text key
    std::string ResourceIcon;
    IdAndCount ResourceNum;
    int ResourceType{};  // 1 money, 2 an item, 3 free, then advertisements
    Ints Price;          // what it costs, as ResourceType says: MoneyTemplateCfg, or item and count
    int ExtraType{};     // 1 with the first purchase, 2 always
    IdAndCount ExtraReward;
};
FIELDS(ShopResourceCfg, ID, ShopType, ShopLv, ResourceName, ResourceIcon, ResourceNum, ResourceType, Price, ExtraType,
       ExtraReward)

// A pack offered for a short time after something happened.
struct TimeGiftPackCfg {
    int ID{};
    std::string Name;  // text key
    std::string Icon;
    std::string Picture;
    int Type{};        // GiftPackType
    Ints Parameter;    // of what happened
    int Time{};        // minutes
    Ints RechargeId;   // MoneyTemplateCfg for each box
    Texts IncomeText;  // text keys, one for each box
    Ints Award;        // DropCfg for each box
};
FIELDS(TimeGiftPackCfg, ID, Name, Icon, Picture, Type, Parameter, Time, RechargeId, IncomeText, Award)

// A gift for a first purchase, spread over days.
struct FirstRechargeCfg {
    int ID{};
    std::string Name;         // text key
    std::string Description;  // text key
    int MoneyTemplateId{};    // MoneyTemplateCfg
    Ints Reward;              // DropCfg for each day
    std::string Discount;
};
FIELDS(FirstRechargeCfg, ID, Name, Description, MoneyTemplateId, Reward, Discount)

// A reward for paying on several days.
struct RechargeAccumulatedCfg {
    int ID{};
    int Loop{};
    int LoopUp{};   // campaign levels passed that open the loop
    int Stage{};    // from 1, for analytics
    int NeedDay{};  // days with a purchase
    int Reward{};   // DropCfg with one item
};
FIELDS(RechargeAccumulatedCfg, ID, Loop, LoopUp, Stage, NeedDay, Reward)

// The pot that fills with diamonds by fighting.
struct PiggyBankCfg {
    int ID{};
    int PriceId{};  // MoneyTemplateCfg
    int StartDiamond{};
    int FullDiamond{};
    int ActivityTime{};  // hours
    int AddDiamond{};    // for each wave
};
FIELDS(PiggyBankCfg, ID, PriceId, StartDiamond, FullDiamond, ActivityTime, AddDiamond)

// A card that pays every day. 1 to 3: no advertisements; 101 to 103: diamonds.
struct MonthlyCardCfg {
    int ID{};
    std::string TitleKey;  // text key
    Ints PriceId;          // kind, MoneyTemplateCfg
    int Day{};
    IdAndCount BuyReward;
    int AD{};
    std::vector<IdAndCount> DayReward;
    int GainParagram1{};  // more idle income, of 10,000
    int GainParagram2{};
    int GainParagram3{};  // more tickets
};
FIELDS(MonthlyCardCfg, ID, TitleKey, PriceId, Day, BuyReward, AD, DayReward, GainParagram1, GainParagram2,
       GainParagram3)

// A stage of the growth fund.
struct ActivityFundCfg {
    int ID{};  // campaign level to pass
    int Type{};
    IdAndCount Free, Base, Advanced;
};
FIELDS(ActivityFundCfg, ID, Type, Free, Base, Advanced)

// A level of a season's pass.
struct SeasonPassCfg {
    std::string ID;
    int SeasonId{};  // ActiveCenterCfg.RoundID
    int Level{};
    IdAndCount Need;  // leads to the next level
    std::vector<IdAndCount> Free, Base, Advanced;
};
FIELDS(SeasonPassCfg, ID, SeasonId, Level, Need, Free, Base, Advanced)

// A code that players can type in once.
struct GiftCodeCfg {
    int ID{};
    std::string Code;
    int Reward{};  // DropCfg
    Ints Time;     // good until this day begins: year, month, day; empty: endless
};
FIELDS(GiftCodeCfg, ID, Code, Reward, Time)
}
