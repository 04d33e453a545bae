#pragma once

#include "engine/events.h"
#include "meta/common/Records.h"

// Items: their ids, kinds and limits, how rewards are shown, and what the ledger tells.
namespace ZavUroz {

namespace ItemId {
inline constexpr int Gold = 100001;
inline constexpr int Diamond = 100002;
inline constexpr int Ticket = 100003;
inline constexpr int Exp = 100004;
inline constexpr int DailyActivity = 100005;
inline constexpr int WeeklyActivity = 100006;
inline constexpr int SevenDayActivity = 100007;
inline constexpr int ArenaTicket = 100008;
inline constexpr int Wood = 100100;
inline constexpr int Food = 100101;
inline constexpr int Stone = 100102;
inline constexpr int Gene = 100127;
inline constexpr int HouseDrawings = 100133;
inline constexpr int CarnivalItems = 103001;
inline constexpr int RichActivity = 103101;
inline constexpr int RichDice = 103102;
inline constexpr int RichMiracleDice = 103103;
inline constexpr int VipWeekCard = 103302;
inline constexpr int VipMonthCard = 103303;
inline constexpr int VipSeasonCard = 103304;
inline constexpr int VipForeverCard = 103305;
inline constexpr int ActivityExp = 104002;
inline constexpr int CombatCoin = 109999;
}

enum class ResourceType {  // ItemsCfg.Type
    Other = 0,
    Currency = 1,
    Production = 2,
    EquipCompose = 3,
    EquipUpgrade = 4,
    BuildingItem = 5,
    BoxKey = 6,
    HeroCompose = 7,
    HeroUpgrade = 8,
    Bee = 9,
    Pot = 10,
    RandomDrop = 100,
    RandomDropMap = 101,
    SelectDrop = 201,
};
enum class EDropType { DAdedSkill = 1, Common = 2, DAdedCoin = 3, XRandomBox = 4 };  // DropCfg.Type
enum class EQuality { Gray = 1, Green, Blue, Purple, Gold, Red };
enum class ResLackPop {  // where a shortage was noticed
    ShopDiamond = 1,
    ShopGold = 2,
    AFK = 4,
    CombatMain = 5,
    ShopDaily = 6,
    PastWars = 7,
    CombatDaily = 8,
    TaskDaily = 9,
    DailyGiftPack = 10,
};

namespace GameConfig {
inline constexpr IdAndCount WarehouseInitRes[] = {  // what a new player has; 0 of everything else
    {ItemId::Gold, 1000}, {ItemId::Diamond, 100}, {ItemId::Ticket, 30}, {100129, 1}, {100106, 1}, {ItemId::Gene, 1}};
namespace IdArea {  // a reward is an id and a count; the range tells what it is
inline constexpr int ItemsMin = 100000, ItemsMax = 199999;
inline constexpr int HeroMin = 500000, HeroMax = 599999;
inline constexpr int FruitMin = 1000000, FruitMax = 9999999;
}
}

// A rare reward that was revealed once.
struct ShowSeniorRewardItem {
    RewardType type{};
    int id{};
};
FIELDS(ShowSeniorRewardItem, type, id)

struct ItemsFly {
    int Num{};
};
struct OnTaskItemsChanged {
    std::vector<ItemsStruct> resList;
};

namespace EventConfig {
inline constexpr eng::Event<> OnResourceChange{701};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnGoldChange{702};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnDiamondChange{703};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnTicketChange{704};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnWoodChange{706};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnFoodChange{707};
inline constexpr eng::Event<ZavUroz::ItemsFly> OnStoneChange{708};
inline constexpr eng::Event<> OnSelectPropChange{709};
inline constexpr eng::Event<ZavUroz::OnTaskItemsChanged> OnTaskGetItem{905};
inline constexpr eng::Event<ZavUroz::OnTaskItemsChanged> OnResCost{913};
}
}
