#include "meta/items/SimDataManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/Reports.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/Displays.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/hero/TechnologyData.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"
#include "meta/tasks/Define.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

using namespace EventConfig;
using SDK::Social::FBSDK;
namespace FBEvent = SDK::Social::FBEvent;

// Items whose change has an event of its own.
constexpr struct {
    int item;
    eng::Event<ItemsFly> event;
} ownEvents[] = {{ItemId::Gold, OnGoldChange}, {ItemId::Diamond, OnDiamondChange}, {ItemId::Ticket, OnTicketChange},
                 {ItemId::Wood, OnWoodChange}, {ItemId::Food, OnFoodChange},       {ItemId::Stone, OnStoneChange}};

const eng::Event<ItemsFly>* OwnEvent(int item) {
    for (const auto& own : ownEvents)
        if (own.item == item) return &own.event;
    return nullptr;
}

void Send(const eng::Event<>& event) { eng::ins<eng::Events>().send(event); }
template <class M> void Send(const eng::Event<M>& event, const std::type_identity_t<M>& message) {
    eng::ins<eng::Events>().send(event, message);
}
OnTaskItemsChanged Changed(int item, int count) { return {{{nullptr, item, count}}}; }

// Bees and flowerpots have the ids of items, but owners of their own.
RewardType KindOf(const ItemsCfg& item) {
    if (item.Type == int(ResourceType::Bee)) return RewardType::Bee;
    return item.Type == int(ResourceType::Pot) ? RewardType::Flowerpot : RewardType::Item;
}

void Fly(int item, int count, const Grant& grant, std::function<void()> landed) {
    AnimStruct icon;
    icon.StartPos = grant.from;
    icon.Id = item;
    icon.Num = count;
    icon.IsScale = true;
    icon.IsUpSpring = grant.spring;
    icon.callback = std::move(landed);
    Displays::Ins().AfterSave([icon = std::move(icon)] {
        if (Displays::Ins().Fly) return Displays::Ins().Fly(icon);
        if (icon.callback) icon.callback();
    });
}

void Reveal(int id) {
    if (CommonTools::GetFirstShowTypeById(id) == SeniorRewardShowType::None) return;
    Displays::Ins().AfterSave([id] {
        if (Displays::Ins().Reveal) Displays::Ins().Reveal(id, false);
    });
}

}

SimDataManager::SimDataManager()
    : LevelDB(LocalDataManager::Ins().GetData<LevelData>()), bag_(LocalDataManager::Ins().GetData<ItemsData>()) {}

void SimDataManager::Init() {
    TimeManager::Ins().OnNewDay(NewDayStep::Level, [this](bool) { LevelDB.ResetPatrolTimes(); });
    LocalDataManager::Ins().GetData<TechnologyData>().UpdateAttr();

    // A new version may have more chapters: whoever has won the last one there was goes on to the next.
    const int level = LevelDB.CurrentLevel;
    if (CommonTools::GetCurPassLv() == level && level < std::ssize(TableManager::Ins().Rows<MapTitleCfg>()))
        LevelDB.BeginNext();
}

void SimDataManager::EnterScene(BaseScene*) {
    TimeManager::Ins().WhenSet([this] { UseCards(); });
}

void SimDataManager::Add(int id, int count, const Grant& grant) {
    const auto* item = TableManager::Ins().Find<ItemsCfg>(id);
    if (!item || item->Type != int(ResourceType::RandomDrop)) return Give(id, count, grant);
    for (int i = 0; i < count; i++) Open(id, grant);
}

bool SimDataManager::CanAdd(int id) const {
    if (itemTakers_.contains(id)) return true;
    auto& tables = TableManager::Ins();
    RewardType kind = RewardTools::GetRewardTypeById(id);
    if (kind == RewardType::Item) {
        const auto* row = tables.Find<ItemsCfg>(id);
        if (!row) return false;
        kind = KindOf(*row);
    }
    if (kind == RewardType::Hero && !tables.Find<HeroCfg>(id)) return false;
    if (kind == RewardType::DivineTreeFruit && !tables.Find<DivineTreeFruitCfg>(id)) return false;
    return kind == RewardType::Item || takers_.contains(kind);
}

void SimDataManager::UseCards() {
    for (const auto& [card, take] : itemTakers_)
        if (const int count = GetResItemNum(card); count > 0 && Spend(card, count, Reason::MonthCard))
            take(card, count);
}

// A box gives at once what its drop table draws.
void SimDataManager::Open(int box, const Grant& grant) {
    const auto* row = TableManager::Ins().Row<ItemsCfg>(box);
    ItemCounts drawn;
    if (!row->TypePar.empty()) drawn = RewardTools::RollDrop(row->TypePar[0]).items;
    if (drawn.size() > 1)
        eng::log(eng::Level::Error, fmt::format("随机道具数量大于1{} (a box gave more than one kind of thing)", box));
    if (drawn.empty()) return eng::log(eng::Level::Error, fmt::format("没有掉落数据{} (a box without a drop)", box));

    auto& chance = eng::ins<eng::LookRandom>();
    Grant scattered = grant;
    scattered.from = grant.from + eng::Vec3(chance.real(-50, 50), chance.real(-50, 50));
    Give(drawn.begin()->key, drawn.begin()->value, scattered);
}

void SimDataManager::Give(int id, int count, const Grant& grant) {
    if (count < 1) return;
    const auto taker = itemTakers_.find(id);
    if (taker != itemTakers_.end() && TimeManager::Ins().IsSet()) return taker->second(id, count);

    RewardType kind = RewardTools::GetRewardTypeById(id);
    if (kind == RewardType::Item) {
        const auto* row = TableManager::Ins().Row<ItemsCfg>(id);
        if (!row) return;
        kind = KindOf(*row);
    }
    if (kind == RewardType::Item) return id == ItemId::Exp ? AddExp(count, grant) : AddItem(id, count, grant);
    if (!takers_.contains(kind)) return eng::log(eng::Level::Error, fmt::format("nobody takes reward {}", id));
    takers_[kind](id, count);
    if (grant.reveal) Reveal(id);
}

void SimDataManager::AddItem(int item, int count, const Grant& grant) {
    const ItemsFly now{Change(item, count, grant.reason)};
    PlayerManager::Ins().UpdateGetItmesNum(item, count);
    if (grant.reveal) Reveal(item);

    const auto* own = OwnEvent(item);
    if (item == ItemId::Ticket) Send(OnTicketChange, now);
    if (!own) Send(OnResourceChange);
    Send(OnTaskGetItem, Changed(item, count));
    if (!grant.fly || item == ItemId::SevenDayActivity || item == ItemId::RichDice) return Send(OnResourceChange);
    Fly(item, count, grant, [own, now] {
        if (own) Send(*own, now);
    });
}

bool SimDataManager::Spend(int item, int count, std::string_view reason) {
    if (!item) return false;  // a table has lost the price
    ItemCounts price;
    price[item] = count;
    return Spend(price, reason);
}

bool SimDataManager::Spend(const ItemCounts& price, std::string_view reason) {
    for (const auto& [item, count] : price) {
        if (count >= 0 && GetResItemNum(item) >= count) continue;
        if (item == ItemId::Ticket) eng::log(eng::Level::Log, "门票不足！ (too few tickets)");
        return false;
    }
    for (const auto& [item, count] : price) Take(item, count, reason);
    return true;
}

void SimDataManager::Take(int item, int count, std::string_view reason) {
    // A full stock of tickets does not grow: the time until the next one counts from the first one spent.
    if (item == ItemId::Ticket && GetResItemNum(item) >= PlayerManager::Ins().GetTickLimit()) {
        const auto& time = TimeManager::Ins();
        LevelDB.Timing = time.IsSet() ? static_cast<int>(time.GetCurSeconds()) : 0;  // 0: from when it is known
    }

    const int left = Change(item, -count, reason);
    PlayerManager::Ins().UpdateCostItmesNum(item, count);
    if (item == ItemId::Diamond) FBSDK::Ins().LogFirst(FBEvent::FbMobileSpentCredits);
    if (item == ItemId::Ticket) Send(OnTicketChange, {left});
    Send(OnResCost, Changed(item, count));
    Send(OnResourceChange);
}

int SimDataManager::Change(int item, int more, std::string_view reason) {
    const int before = GetResItemNum(item), after = bag_.Add(item, more);
    eng::log(eng::Level::Log, fmt::format("ledger: item {} {:+} = {} ({})", item, after - before, after, reason));
    if (item == ItemId::Diamond && !reason.empty() && !std::ranges::count(Reason::OnlyLogged, reason))
        TASDK::Ins().Track(ta::DiamondChange{.diamond_after = after,
                                             .diamond_before = before,
                                             .diamond_count = after - before,
                                             .diamond_is_added = after > before ? 1 : -1,
                                             .diamond_item_id = item,
                                             .diamond_reason = std::string(reason)});
    const auto* row = TableManager::Ins().Find<ItemsCfg>(item);
    if (row && row->Type == int(ResourceType::SelectDrop)) Send(OnSelectPropChange);
    return after;
}

void SimDataManager::AddExp(int count, const Grant& grant) {
    Change(ItemId::Exp, count, grant.reason);
    if (!SimTools::IsInCity()) return;
    CheckPlayerLvUpgrade();
    if (grant.fly) return Fly(ItemId::Exp, count, grant, [] { Send(EXPChange); });
    Send(EXPChange);
}

std::vector<ItemsStruct> SimDataManager::GetAllItems() const {
    std::vector<ItemsStruct> items;
    for (const auto& [id, stored] : *bag_.ItemsDic)
        if (int count = GetResItemNum(id)) items.push_back({TableManager::Ins().Find<ItemsCfg>(id), id, count});
    return items;
}

std::vector<ItemsStruct> SimDataManager::GetSingleItemByType(ResourceType type) const {
    std::vector<ItemsStruct> items;
    for (const auto& item : GetAllItems()) {
        if (!item.Config || item.Config->Type != int(type)) continue;
        if (item.Config->Overlay != 0)
            items.push_back(item);
        else
            items.insert(items.end(), static_cast<std::size_t>(item.Num), {item.Config, item.Id, 1});
    }
    return items;
}

const ItemsCfg* SimDataManager::GetItemsByTypeAndTypeParAndQuality(ResourceType type, int par, int quality) {
    const auto& items = TableManager::Ins().Rows<ItemsCfg>();
    const auto found = std::ranges::find_if(items, [&](const ItemsCfg& item) {
        return item.Type == int(type) && item.Quality == quality && !item.TypePar.empty() && item.TypePar[0] == par;
    });
    return found == items.end() ? nullptr : &*found;
}

bool SimDataManager::HasNewLevel() const {
    const auto* level = TableManager::Ins().Find<PlayerExpCfg>(PlayerManager::Ins().GetLv());
    return level && level->Exp > 0 && GetResItemNum(ItemId::Exp) >= level->Exp;
}

bool SimDataManager::CheckPlayerLvUpgrade() {
    auto& player = PlayerManager::Ins().PlayerData;
    const int before = player.Lv;
    ItemCounts rewards;  // of every level that he reaches
    while (HasNewLevel()) {
        Change(ItemId::Exp, -TableManager::Ins().Row<PlayerExpCfg>(int(player.Lv))->Exp, Reason::PlayerExpChange);
        player.Lv += 1;
        if (const auto* reached = TableManager::Ins().Find<PlayerExpCfg>(int(player.Lv)))
            for (const auto& [item, count] : reached->Reward) rewards[item] += count;
    }
    if (player.Lv == before) return false;
    for (const auto& [id, count] : rewards) Add(id, count, {Reason::ProsperityUpgrade});
    const auto show = [rewards, level = int(player.Lv)] {
        if (Displays::Ins().LevelUp) Displays::Ins().LevelUp(level, rewards);
    };
    Displays::Ins().AfterSave([show] { Displays::Ins().AfterSave(show); });  // what has brought the level comes first

    Send(CityLvUp);
    TASDK::Ins().Track(ta::Grade{.grade_up = player.Lv});
    TASDK::Ins().UserSet("current_level", player.Lv);
    TASDK::Ins().Flush();
    if (player.Lv == 2) FBSDK::Ins().LogFirst(FBEvent::FbMobileTutorialCompletion);
    Send(OnProsperityUpgrade);
    Send(OnTaskRedPointEvent);
    return true;
}

}
