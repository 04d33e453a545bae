#include "meta/tasks/TaskKinds.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/TechnologyData.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/PastWarsManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tasks/TaskData.h"

#include <algorithm>
#include <fmt/format.h>
#include <numeric>

namespace ZavUroz {
using TaskDefine::TaskType;
using enum TaskWord;

TaskAim::TaskAim(const TaskCfg& task) : isToday(task.RefreshType == int(TaskDefine::TaskInitType::Intraday)) {
    if (!task.Paragram.empty()) first = task.Paragram[0];
    if (task.Paragram.size() > 1) second = task.Paragram[1];
}

namespace {

constexpr int greatBoxes = 201;  // Superior and S, beside the codes of TreasureBoxType

PlayerDB& Player() { return PlayerManager::Ins().PlayerData; }
const IntradayData& Morning() { return LocalDataManager::Ins().GetData<IntradayData>(); }

// Counters of the player's profile, and where they stood this morning
template <auto Ever, auto Before> int Times(const TaskAim& aim) {
    return Player().*Ever - (aim.isToday ? int(Morning().*Before) : 0);
}
int Sum(const Counts& counts, int key) {  // 0: of all
    const int* one = counts.find(key);
    if (key) return one ? *one : 0;
    return std::accumulate(counts.begin(), counts.end(), 0, [](int sum, const auto& each) { return sum + each.value; });
}
template <auto Ever, auto Before> int TimesOf(const TaskAim& aim, int key) {
    return Sum(Player().*Ever, key) - (aim.isToday ? Sum(Morning().*Before, key) : 0);
}
template <int Item> int Spent(const TaskAim& aim) {
    return TimesOf<&PlayerDB::CostItemsNum, &IntradayData::CostItemsNum>(aim, Item);
}

int Boxes(const TaskAim& aim) {
    constexpr auto of = TimesOf<&PlayerDB::OpenTreasureBoxTimes, &IntradayData::OpenTreasureBoxTimes>;
    if (aim.second != greatBoxes) return of(aim, aim.second);
    return of(aim, int(TreasureBoxType::Superior)) + of(aim, int(TreasureBoxType::S));
}

int Technologies(const TaskAim& aim) {  // 1 normal, 0 all
    const auto& known = LocalDataManager::Ins().GetData<TechnologyData>();
    const auto& before = *Morning().TalentCounts;
    const auto since = [&](const auto& unlocked, std::size_t kind) {
        return int(unlocked->size()) - (aim.isToday && kind < before.size() ? before[kind] : 0);
    };
    return (aim.first <= 1 ? since(known.UnLockNormalTechs, 0) : 0) +
           (aim.first != 1 ? since(known.UnLockSpecialTechs, 1) : 0);
}

int BestLevel(const TaskAim& aim) {
    int best = 1;
    for (const auto& [uid, hero] : *HeroSystemData::Ins().AllHeros)
        if (const auto* row = hero.Config(); row && (!aim.first || row->CampType == aim.first))
            best = std::max(best, hero.Lv);
    return best;
}

template <class F> int OfFormation(F value) {
    int sum = 0;
    for (const auto& [uid, hero] : *HeroSystemData::Ins().AllHeros)
        if (hero.IsDressed()) sum += value(hero);
    return sum;
}

const LevelData& Campaign() { return SimDataManager::Ins().LevelDB; }
int Today() { return int(TimeManager::Ins().GetCurSeconds() / 86400); }

bool IsFirst(const TaskAim& aim, int what) { return aim.first == what; }
bool IsSecondOrAny(const TaskAim& aim, int what) { return !aim.second || aim.second == what; }
bool IsSecondOrBetter(const TaskAim& aim, int what) { return !aim.second || what >= aim.second; }
bool IsBox(const TaskAim& aim, int what) {
    const bool isGreat = what == int(TreasureBoxType::Superior) || what == int(TreasureBoxType::S);
    return IsSecondOrAny(aim, what) || (aim.second == greatBoxes && isGreat);
}

constexpr auto First = &TaskAim::first, Second = &TaskAim::second;
using System = PlayerSystemUnlock;

const TaskKind kinds[] = {
    {.Type = TaskType::Level,
     .Done = [](const TaskAim& aim) { return int(CommonTools::GetCurPassLv() >= aim.first); },
     .IsFought = true,
     .Words = {Level}},
    {.Type = TaskType::LevelLayer,
     .Done =
         [](const TaskAim& aim) {
             const int level = Campaign().CurrentLevel;
             return int(aim.first < level || (aim.first == level && Campaign().MaxLayer >= aim.second));
         },
     .IsFought = true,
     .Words = {Level, Number}},
    {.Type = TaskType::HeroUpgrade, .Target = Second, .Done = BestLevel, .Way = System::Hero1, .Words = {Camp, Number}},
    {.Type = TaskType::GetItems,
     .Target = Second,
     .Done =
         [](const TaskAim& aim) {
             return aim.first ? TimesOf<&PlayerDB::GetItmesNum, &IntradayData::GetItemsNum>(aim, aim.first) : 0;
         },
     .Counts = IsFirst,
     .Words = {Item, Number}},
    {.Type = TaskType::PowerUpgrade,
     .Target = Second,
     .Done = Technologies,
     .System = System::Power,
     .Way = System::Power,
     .Words = {Technology, Number}},
    {.Type = TaskType::Challenge,
     .Target = First,
     .Done = Times<&PlayerDB::ChallengeTimes, &IntradayData::MainLevelChallengeTimes>,
     .IsFought = true,
     .Words = {Number}},
    {.Type = TaskType::PlayerLV,
     .Target = First,
     .Done = [](const TaskAim&) { return int(Player().Lv); },
     .Way = System::AFK,
     .Words = {Number}},
    {.Type = TaskType::BuyShopGoods,
     .Target = First,
     .Done = Times<&PlayerDB::BuyShopGoogdsTimes, &IntradayData::BuyShopGoodsTimes>,
     .System = System::Shop,
     .Way = System::Shop,
     .Section = EShopModule::DailyShop,
     .Words = {Number}},
    {.Type = TaskType::OpenTreasureBox,
     .Target = First,
     .Done = Boxes,
     .Counts = IsBox,
     .System = System::Shop,
     .Way = System::Shop,
     .Section = EShopModule::Box,
     .Words = {Number, Box}},
    {.Type = TaskType::GoldCost,
     .Target = First,
     .Done = Spent<ItemId::Gold>,
     .System = System::Shop,
     .Way = System::Shop,
     .Section = EShopModule::DailyShop,
     .Words = {Number}},
    {.Type = TaskType::DiamondCost,
     .Target = First,
     .Done = Spent<ItemId::Diamond>,
     .System = System::Shop,
     .Way = System::Shop,
     .Words = {Number}},
    {.Type = TaskType::ConsumeTicket,
     .Target = First,
     .Done = Spent<ItemId::Ticket>,
     .IsFought = true,
     .Words = {Number}},
    {.Type = TaskType::KillMonster,
     .Target = First,
     .Done = Times<&PlayerDB::KillMonsterNum, &IntradayData::KillMonsterNum>,
     .IsFought = true,
     .Words = {Number}},
    {.Type = TaskType::Login,
     .Target = First,
     .Done = Times<&PlayerDB::LoginDays, &IntradayData::LoginDays>,
     .Words = {Number}},
    {.Type = TaskType::WatchAdvertisement,
     .Target = First,
     .Done = Times<&PlayerDB::WatchAdvertisementTimes, &IntradayData::WatchAdvertisementTimes>,
     .Way = System::Shop,
     .Section = EShopModule::DailyShop,
     .Words = {Number}},
    {.Type = TaskType::HeroUpgradeTimes,
     .Target = First,
     .Done =
         [](const TaskAim& aim) {
             return TimesOf<&PlayerDB::HeroUpgradeTimes, &IntradayData::HeroUpgradeTimes>(aim, aim.second);
         },
     .Counts = IsSecondOrAny,
     .Way = System::Hero1,
     .Words = {Number, Camp}},
    {.Type = TaskType::BattleHero,
     .Target = First,
     .Done =
         [](const TaskAim& aim) {
             return OfFormation([&](const HeroData& hero) {
                 const auto* row = hero.Config();
                 return int(row && row->Quality >= aim.second);
             });
         },
     .System = System::Hero1,
     .Way = System::Hero1,
     .Words = {Number, Quality}},
    {.Type = TaskType::DailyChallenge,
     .Target = First,
     .Done = Times<&PlayerDB::DailyChallengeTimes, &IntradayData::DailyChallengeTimes>,
     .System = System::FightDay,
     .Way = System::FightDay,
     .Words = {Number}},
    {.Type = TaskType::PastWars,
     .Done = [](const TaskAim& aim) { return int(PastWarsManager::Ins().GetWarIndex(aim.first) >= aim.second); },
     .System = System::FightPastChallenge,
     .Way = System::FightPastChallenge,
     .Words = {Number, Number}},
    {.Type = TaskType::Recharge,
     .Target = First,
     .Done = Times<&PlayerDB::RechageAmount, &IntradayData::Recharge>,
     .Way = System::Shop,
     .Section = EShopModule::Diamond,
     .Words = {Money}},
    {.Type = TaskType::AllPeriodTask},  // it counts other tasks: TaskManager
    {.Type = TaskType::CumulativeRechargeDays,
     .Target = Second,
     .Done = [](const TaskAim& aim) { return GetCumulativeRechargeDays(aim.first, Today()); },
     .Way = System::Shop,
     .Section = EShopModule::Diamond,
     .Words = {Price, Number}},
    {.Type = TaskType::Patrol,
     .Target = First,
     .Done = Times<&PlayerDB::PatrolTimes, &IntradayData::PatrolTimes>,
     .Way = System::AFK,
     .Words = {Number}},
    {.Type = TaskType::CumulativeHeroLevel,
     .Target = Second,
     .Done = [](const TaskAim& aim) { return HeroSystemData::Ins().GetCumulativeHeroLevel(aim.first); },
     .Way = System::Hero1,
     .Words = {Number, Number}},
    {.Type = TaskType::ActivateTree,
     .Target = First,
     .Done = [](const TaskAim& aim) { return DivineTreeManager::Ins().GetActivateTreeNum(aim.second); },
     .System = System::DivineTree,
     .Way = System::DivineTree,
     .Words = {Number, Number}},
    {.Type = TaskType::FruitAttach,
     .Target = First,
     .Done = [](const TaskAim& aim) { return DivineTreeManager::Ins().GetAttachedFruitNumByQuality(aim.second); },
     .System = System::DivineTree,
     .Way = System::DivineTree,
     .Words = {Number, Quality}},
    {.Type = TaskType::FruitCompose,
     .Target = First,
     .Done =
         [](const TaskAim& aim) {
             return TimesOf<&PlayerDB::FruitComposeTimes, &IntradayData::FruitComposeTimes>(aim, aim.second);
         },
     .Counts = IsSecondOrBetter,
     .System = System::DivineTree,
     .Way = System::DivineTree,
     .Words = {Number, Quality}},
    {.Type = TaskType::HeroCompose,
     .Target = First,
     .Done =
         [](const TaskAim& aim) {
             return TimesOf<&PlayerDB::HeroComposeTimes, &IntradayData::HeroComposeTimes>(aim, aim.second);
         },
     .Counts = IsSecondOrBetter,
     .System = System::Hero1,
     .Way = System::Hero1,
     .Words = {Number, Quality}},
    {.Type = TaskType::HeroTotalLV,
     .Target = First,
     .Done = [](const TaskAim&) { return OfFormation([](const HeroData& hero) { return hero.Lv; }); },
     .System = System::Hero1,
     .Way = System::Hero1,
     .Words = {Number}},
    {.Type = TaskType::HeroLVCount,
     .Target = First,
     .Done = [](const TaskAim& aim) { return HeroSystemData::Ins().GetHerosLvCount(aim.second); },
     .Way = System::Hero1,
     .Words = {Number, Number}},
    {.Type = TaskType::DevilsTimes, .Target = First, .Event = EActivityType::ActiveDevil, .Words = {Number}},
    {.Type = TaskType::DevilsDamageOnce, .Target = First, .Event = EActivityType::ActiveDevil, .Words = {Number}},
    {.Type = TaskType::DevilsTotal, .Target = First, .Event = EActivityType::ActiveDevil, .Words = {Number}},
    {.Type = TaskType::HarvestPlant,
     .Target = First,
     .Done = Times<&PlayerDB::PlantHarvestTimes, &IntradayData::PlantHarvestTimes>,
     .System = System::Garden,
     .Way = System::Garden,
     .Words = {Number}},
    {.Type = TaskType::AllocateBee,
     .Target = First,
     .Done = Times<&PlayerDB::BeeAllocateTimes, &IntradayData::BeeAllocateTimes>,
     .System = System::Garden,
     .Way = System::Garden,
     .Words = {Number}},
};

std::string Money100(int cents) { return eng::number(cents / 100.0); }

void Say(std::vector<eng::Arg>& words, TaskWord word, int value) {
    auto& texts = LanguageManager::Ins();
    const auto any = [&] { return texts.GetString("Common_Arbitrary"); };
    switch (word) {
    case None: break;
    case Number: words.push_back(std::int64_t{value}); break;
    case Level: {
        const auto [chapter, level] = SimTools::GetBoxChapterLevel(value);
        words.push_back(std::int64_t{chapter});
        words.push_back(std::int64_t{level});
        break;
    }
    case Camp: words.push_back(value ? texts.GetString(fmt::format("Hero_Family_{}", value)) : any()); break;
    case Item: {
        const auto* item = TableManager::Ins().Row<ItemsCfg>(value);
        words.push_back(item ? texts.GetString(item->NameKey) : "");
        break;
    }
    case Technology: words.push_back(texts.GetTaskString(fmt::format("Task_10007_{}", value))); break;
    case Box: {
        const char* key = value == greatBoxes                       ? "SHOP_BOX_SUPER_HIGH"
                          : value == int(TreasureBoxType::Normal)   ? "SHOP_BOX_NORMAL"
                          : value == int(TreasureBoxType::Superior) ? "SHOP_BOX_HIGH"
                          : value == int(TreasureBoxType::S)        ? "SHOP_BOX_SUPER"
                          : value == int(TreasureBoxType::Fruit)    ? "SHOP_BOX_FRUIT"
                          : value                                   ? ""
                                                                    : "SHOP_BOX_Arbitrarily";
        words.push_back(*key ? texts.GetString(key) : "");
        break;
    }
    case Quality: words.push_back(value ? texts.GetString(SimTools::GetQualityKey(value)) : any()); break;
    case Money: words.push_back(Money100(value)); break;
    case Price:
        words.push_back(value ? GiftPackTool::SumText(value / 100.) : texts.GetTaskString("Task_10038_1"));
        break;
    }
}

}

const TaskKind& KindOf(const TaskCfg& task) { return KindOf(TaskType(task.MissionType)); }

const TaskKind& KindOf(TaskType wanted) {
    static const TaskKind unknown;
    const auto* kind = std::ranges::find(kinds, wanted, &TaskKind::Type);
    return kind == std::end(kinds) ? unknown : *kind;
}

bool IsOpen(const TaskKind& kind) {
    return !kind.System || PlayerManager::Ins().CheckSystemUnlock(*kind.System, nullptr, true);
}

std::string TitleOf(const TaskCfg& task) {
    const TaskAim aim(task);
    const auto& kind = KindOf(task);
    std::vector<eng::Arg> words;
    Say(words, kind.Words[0], aim.first);
    Say(words, kind.Words[1], aim.second);
    return eng::fillArgs(LanguageManager::Ins().GetTaskString(task.TipsLanguage), words);
}

std::string AmountText(const TaskCfg& task, int amount) {
    return task.MissionType == int(TaskType::Recharge) ? Money100(amount) : std::to_string(amount);
}

int GetCumulativeRechargeDays(int amount, int sinceDay, int more) {
    const auto isEnough = [amount](int paid) { return amount ? amount > 0 && paid >= amount : paid > 0; };
    const auto& days = *Player().DailyRechage;
    const int today = Today();
    int count = !days.has(today) && isEnough(more);
    for (const auto& [day, paid] : days) count += day >= sinceDay && isEnough(day == today ? paid + more : paid);
    return count;
}

void IntradayData::ResetData() {
    const auto& player = Player();
    const auto& known = LocalDataManager::Ins().GetData<TechnologyData>();
    Recharge = player.RechageAmount;
    DailyChallengeTimes = player.DailyChallengeTimes;
    PatrolTimes = player.PatrolTimes;
    PlantHarvestTimes = player.PlantHarvestTimes;
    BeeAllocateTimes = player.BeeAllocateTimes;
    GetMainLevelBoxTimes = 0;
    WatchAdvertisementTimes = player.WatchAdvertisementTimes;
    LoginDays = player.LoginDays - 1;
    KillMonsterNum = player.KillMonsterNum;
    BuyShopGoodsTimes = player.BuyShopGoogdsTimes;
    MainLevelChallengeTimes = player.ChallengeTimes;
    TalentCounts = {int(known.UnLockNormalTechs->size()), int(known.UnLockSpecialTechs->size())};
    GetItemsNum = *player.GetItmesNum;
    OpenTreasureBoxTimes = *player.OpenTreasureBoxTimes;
    HeroUpgradeTimes = *player.HeroUpgradeTimes;
    CostItemsNum = *player.CostItemsNum;
    FruitComposeTimes = *player.FruitComposeTimes;
    HeroComposeTimes = *player.HeroComposeTimes;
}

}
