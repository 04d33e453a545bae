#include "meta/shop/GiftPackPush.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/PayTool.h"

#include <fmt/format.h>

#include <ranges>
#include <set>

namespace ZavUroz {

// Many a pack was over before he came to see it: each gets its hours anew.
bool GiftPackPushData::OnCompatible(const eng::Json&, int) {
    for (auto& [pack, since] : PushPackDict.Edit()) since = 0;
    return true;
}

namespace GiftPackPush {
using CommonTools::GetUtcTimeStamp;
namespace {

struct Shown {
    std::set<int> Packs;  // since the game was started
};

auto& Data() { return LocalDataManager::Ins().GetData<GiftPackPushData>(); }
const TimeGiftPackCfg* RowOf(int pack) { return TableManager::Ins().Find<TimeGiftPackCfg>(pack); }

bool IsOpen() { return PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::GiftPackPush, nullptr, true); }
bool IsOver(int pack) { return std::ranges::count(*Data().InvalidPackList, pack); }
void End(int pack) {
    if (!IsOver(pack)) Data().InvalidPackList.Edit().push_back(pack);
    if (Data().PushPackDict->has(pack)) Data().PushPackDict.Edit().erase(pack);
}

void Begin(int pack) {
    if (const auto* since = Data().PushPackDict->find(pack); since && !*since)
        Data().PushPackDict.Edit()[pack] = GetUtcTimeStamp();
}

// Levels from here to there that were lost so often; for all others the parameters begin with what has happened.
bool Matches(const TimeGiftPackCfg& row, GiftPackType type, const Ints& now) {
    const Ints& asked = row.Parameter;
    if (row.Type != int(type)) return false;
    if (type != GiftPackType::CombatFailCount)
        return asked.size() >= now.size() && std::equal(now.begin(), now.end(), asked.begin());
    return asked.size() > 2 && now[0] >= asked[0] && now[0] <= asked[1] && now[1] >= asked[2];
}

bool Push(GiftPackType type, const Ints& now) {
    const auto& rows = TableManager::Ins().Rows<TimeGiftPackCfg>();
    const auto row = std::ranges::find_if(rows, [&](const auto& each) { return Matches(each, type, now); });
    if (row == rows.end() || IsOver(row->ID) || Data().PushPackDict->has(row->ID)) return false;
    Data().PushPackDict.Edit()[row->ID] = 0;
    TimeManager::Ins().WhenSet([pack = row->ID] { Begin(pack); });
    return true;
}

// The first of its kind and quality
void PushFirst(GiftPackType type, Prop<eng::OrderedMap<int, std::vector<int>>>& known, int kind, int quality) {
    const auto* qualities = known->find(kind);
    if (!IsOpen() || (qualities && std::ranges::count(*qualities, quality))) return;
    known.Edit()[kind].push_back(quality);
    if (Push(type, {kind, quality})) FuncPushManager::Ins().NeedToCheck = true;
}

// The order says "price;pack;drop". Only what the pack holds for that price is ever given.
std::optional<PayTool::Show> Deliver(const PayTool::Order&, const OrderExtData& ext) {
    Ints words;
    for (const auto word : std::views::split(ext.Ext, ';'))
        words.push_back(eng::parseInt(std::string_view(word.begin(), word.end())));
    const auto* row = words.size() > 1 ? RowOf(words[1]) : nullptr;
    if (!row) return std::nullopt;
    int drop = words.size() > 2 && std::ranges::count(row->Award, words[2]) ? words[2] : 0;
    const auto box = std::ranges::find(row->RechargeId, ext.FuncId) - row->RechargeId.begin();
    if (!drop && box < std::ssize(row->Award)) drop = row->Award[std::size_t(box)];
    auto show = GiftPackTool::GiveDrop(drop, Reason::GiftPushReceive);
    if (show) End(row->ID);
    return show;
}

}

void OnCombatClear(int level) {
    if (IsOpen()) Push(GiftPackType::CombatClear, {level});
}
void OnMainCityUpgrade(int level) {
    if (IsOpen()) Push(GiftPackType::MainCityLevel, {level});
}
void OnCombatFail(int level) {
    if (IsOpen()) Push(GiftPackType::CombatFailCount, {level, ++Data().CombatFailCountDict.Edit()[level]});
}
void OnGetEquip(int part, int quality) {
    PushFirst(GiftPackType::GetEquip, Data().EquipPartQualityDict, part, quality);
}
void OnGetPet(int type, int quality) { PushFirst(GiftPackType::GetPet, Data().PetTypeQualityDict, type, quality); }

std::int64_t EndOf(int pack) {
    const auto* since = Data().PushPackDict->find(pack);
    const auto* row = RowOf(pack);
    return since && row && !IsOver(pack) ? (*since ? *since : GetUtcTimeStamp()) + row->Time * 60 : 0;
}

// What has run out by now is over for good.
std::vector<int> GetPushPacks() {
    std::vector<int> packs, over;
    for (const auto& [pack, since] : *Data().PushPackDict) {
        if (EndOf(pack) < GetUtcTimeStamp())
            over.push_back(pack);
        else if (!eng::ins<Shown>().Packs.contains(pack))
            packs.push_back(pack);
    }
    for (const int pack : over)
        if (TimeManager::Ins().IsSet() && RowOf(pack)) End(pack);
    std::ranges::stable_sort(packs, {}, [](int pack) { return *Data().PushPackDict->find(pack); });
    return packs;
}

void AddShowedPack(int pack) {
    eng::ins<Shown>().Packs.insert(pack);
    TimeManager::Ins().WhenSet([pack] { Begin(pack); });
}

eng::Task<bool> Buy(int pack, int box) {
    const auto* row = RowOf(pack);
    const auto at = std::size_t(box);
    if (!row || box < 0 || at >= row->RechargeId.size() || at >= row->Award.size() || IsOver(pack)) co_return false;
    const int price = row->RechargeId[at];
    co_return co_await PayTool::Ins().Pay(price, fmt::format("{};{};{}", price, pack, row->Award[at]));
}

void Register() { PayTool::Ins().OnPaid(PurchaseType::PushGiftPack, Deliver); }

}
}
