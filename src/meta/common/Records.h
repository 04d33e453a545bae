#pragma once

#include "meta/common/Define.h"

// Small records that rules and windows hand to each other. Rows of the config tables are read-only and live as long as
// the game, so a record may point to them.
namespace ZavUroz {
struct ItemsCfg;
struct ShopGiftPackCfg;
struct StoryCfg;

using ItemCounts = eng::OrderedMap<int, int>;  // item, hero or fruit, and how many

// Some of one item.
struct ItemsStruct {
    const ItemsCfg* Config{};
    int Id{};
    int Num{};
};

// A reward as a reward cell shows it.
struct RewardShow {
    RewardType Type{RewardType::UnDefined};
    int Id{};
    int Number{};
    bool Selected{};
    bool ShowMask{};
    int RedDot{};
    bool ShowLight{};
    int Rarity{};  // 100: the rarest
    int Quality{};
    int QualityLv{};   // stars
    std::string Name;  // in the player's language
    std::string Icon;
    int SortId{};
};

// An item as a preview shows it.
struct CommonItemsShow {
    int ID{};
    std::string IconPath;
    std::string BoardPath;
    int Num{};
    TipNeedType Type{TipNeedType::Items};
};

// Rewards to show: in a window, or flying to where they belong.
struct ShowRewardStruct {
    ShowRewardType Type{};
    ItemCounts RewardDic;
    std::vector<eng::Vec3> PosList;  // where each flies from
    bool IsFly{};
    bool IsUpSpring{};
    bool IsMerge{};   // equal ones as one
    bool IsAddRwd{};  // grant them too
    std::string Title;
    std::function<void()> Callback;
};

// An icon that flies across the screen.
struct AnimStruct {
    eng::Vec3 StartPos;
    eng::Vec3 EndPos;
    int Id{};
    int Num{};
    std::string Icon;
    bool IsScale{};
    float ScaleValue{};
    bool IsUpSpring{};
    bool IsFlyWarehouse{};
    std::function<void()> callback;
};

// A short text that floats up.
struct Tip {
    float Time{};  // seconds; 0: two
    std::string Content;
    std::function<void()> Callback;
    std::string LanguageId;
    bool IsReward{};
};

// What the information window beside an item says.
struct PopUpStruct {
    TipNeedType Type{};
    eng::Vec2 UiPos;
    bool IsPush{};
    int FromId{};
    std::function<void()> GoCallback;
    std::string Name;
    std::string Des;
    std::string From;
    std::vector<int> Obtain;
};

// A pack on sale and what is in it.
struct GiftStruct {
    int Id{};
    const ShopGiftPackCfg* Config{};
    int ResidueNum{};  // purchases left
    ItemCounts RwdDic;
    bool Reddot{};
};

// One exchange of an activity's coins.
enum class EExchangeType { Able, Disable, Empty };
struct ExchangeStruct {
    int ID{};
    int MaxTimes{};
    int ResidueTimes{};
    int NeedHasNum{};
    RewardShow NeedShow;
    RewardShow RwdShow;
    EExchangeType State{};
};

// Something of the daily shop.
struct DailyShopShow {
    ZavUroz::RewardShow RewardShow;
    int Discount{};      // tenths of the price
    int CurrencyType{};  // 1 gold, else diamonds
    int Price{};
    int ResiduesTimes{};
    int LimitTimes{};
};

// A task and a box of a task list, as their cells show them.
struct TaskRewardItem {
    int Id{};
    int Num{};
    int Quality{};
    std::string Icon;
};
struct TaskItem {
    int TaskId{};
    bool IsUnlock{};
    std::string Title;
    std::vector<int> Progress;  // done, wanted
    TaskDefine::State State{};
    std::vector<TaskRewardItem> RewardList;
};
struct TaskBoxShow {
    int Activity{};
    TaskDefine::TaskBoxState State{};
    bool Up{};
    int ItemId{};
    int Num{};
};

// A line of a dialogue.
struct StoryStruct {
    std::string Name;
    std::string Content;
    const StoryCfg* Story{};
};

// A card that makes a battle harder or easier.
struct ChallengBuff {
    std::string Icon;
    std::string Name;
    std::string Des;
};

// Why a part of the game is still closed.
struct SystemUnlockStruct {
    SystemUnlockCondition Type{};
    int UnlockLv{};
    std::string NameKey;
    std::string SystemName;
};

// Records inside save blocks

// How far the player has come in one check-in calendar.
struct CheckInGroupInfo {
    std::vector<int> dates;  // game days of the current loop on which he checked in
    int curLoop{};
    int loopCount{};  // completed
};
FIELDS(CheckInGroupInfo, dates, curLoop, loopCount)

// A rare reward that was revealed once.
struct ShowSeniorRewardItem {
    RewardType type{};
    int id{};
};
FIELDS(ShowSeniorRewardItem, type, id)
}
