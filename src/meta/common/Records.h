#pragma once

#include "data/sdk/TAEvents.h"
#include "engine/fields.h"

// What all features hand to each other: items, rewards, and how they are shown.
namespace ZavUroz {
namespace Reason = SDK::Analytics::TAEvents::NewResChangeReason;  // why it was given or taken

struct ItemsCfg;  // rows of the config tables are read-only and live as long as the game

using ItemCounts = eng::OrderedMap<int, int>;  // item, hero or fruit, and how many

struct IdAndCount {
    int id{};
    int count{};
};
FIELDS(IdAndCount, id, count)

enum class RewardType { Item = 0, Hero = 1, DivineTreeFruit = 2, Bee = 9, Flowerpot = 10, UnDefined = 100 };
enum class ShowRewardType { PopWin, FlyAnim };
enum class SeniorRewardShowType { None, Once, Always };  // the column FirstShow: a reveal of its own
enum class TipNeedType {
    Items = 1,
    MainCityLv,
    PlayerLv,
    People,
    Hero,
    Chip,
    Pet,
    Building,
    QianDai,
    DivineTreeFruit,
};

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
    bool IsRefusal{};  // what was tapped shakes
};
}
