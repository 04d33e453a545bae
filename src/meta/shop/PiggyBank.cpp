#include "meta/shop/PiggyBank.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/Goods.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>

namespace ZavUroz {

bool PiggyBankData::OnCompatible(const eng::Json&, int) {
    if (const auto* row = TableManager::Ins().Find<PiggyBankCfg>(*CId)) {
        DiamondNum = row->StartDiamond + Schedul * (row->FullDiamond - row->StartDiamond) / 100;
        IsSimShowPop = false;
    }
    return true;
}

namespace PiggyBank {
using CommonTools::GetUtcTimeStamp, CommonTools::TimeList2Date, CommonTools::Date2TimeList;
namespace {

enum class Abandon { ByPlayer = 1, RunOut };

const PiggyBankCfg* Row() { return TableManager::Ins().Find<PiggyBankCfg>(*Data().CId); }
int StartSecond() { return Data().StartTime->empty() ? 0 : int(TimeList2Date(Data().StartTime)); }
Ints Results() { return DataManager::GlobalCfgs(GlobalConfig::PiggyTurntableResult).Ints(); }

int ResultAt(int index) {
    const Ints results = Results();
    return index >= 0 && index < std::ssize(results) ? results[std::size_t(index)] : 1;
}

void End(Abandon why) {
    auto& bank = Data();
    bank.StartTime = {};
    if (bank.DiamondMultIndex >= 0)
        TASDK::Ins().Track(ta::PiggyAbandon{bank.CId, ResultAt(bank.DiamondMultIndex), int(why)});
}

// Whoever breaks one begins with the smallest again; the others grow from bank to bank.
void Start() {
    auto& bank = Data();
    constexpr int largest = 3;
    const int next = !bank.BuyTime->empty() || bank.CId < 1 || bank.CId >= largest ? 1 : bank.CId + 1;
    bank.StartTime = Date2TimeList(GetUtcTimeStamp());
    bank.CId = next;
    const auto* row = Row();
    bank.DiamondNum = row ? row->StartDiamond : 0;
    bank.Schedul = 0;
    bank.BuyTime = {};
    bank.IsSimShowPop = bank.CanStart = false;
}

// Where the pig stands that he is breaking. Late orders bring their diamonds without a show.
struct Breaking {
    std::optional<eng::Vec3> Pig;
};

// The order says "bank;second of its start": two banks in a row can have the same size.
std::optional<PayTool::Show> Deliver(const PayTool::Order&, const OrderExtData& ext) {
    auto& bank = Data();
    const std::string_view order = ext.Ext;
    const auto mark = std::min(order.find(';'), order.size());
    const int start = eng::parseInt(order.substr(std::min(mark + 1, order.size())));
    const auto* row = TableManager::Ins().Find<PiggyBankCfg>(eng::parseInt(order.substr(0, mark)));
    const int* promised = bank.Promised->find(start);
    const int diamonds = promised ? *promised : row ? row->FullDiamond : 0;
    if (!Goods::CanGive({{ItemId::Diamond, diamonds}})) return std::nullopt;
    if (bank.StartTime->empty() || TimeList2Date(bank.StartTime) == start)
        bank.BuyTime = Date2TimeList(GetUtcTimeStamp());
    if (bank.DiamondMultIndex >= 0) TASDK::Ins().Track(ta::PiggyBuy{bank.CId, ResultAt(bank.DiamondMultIndex)});
    const auto& pig = eng::ins<Breaking>().Pig;
    SimDataManager::Ins().Add(ItemId::Diamond, diamonds,
                              {.reason = Reason::PigGiftReceive,
                               .fly = pig.has_value(),
                               .from = pig.value_or(eng::Vec3{}),
                               .spring = pig.has_value()});
    RedDots::Ins().Renew();
    return [] {};
}

}

PiggyBankData& Data() { return LocalDataManager::Ins().GetData<PiggyBankData>(); }

int GetSecondsLeft() {
    const auto& bank = Data();
    const auto* row = Row();
    if (bank.StartTime->empty() || !bank.BuyTime->empty() || !row) return 0;
    const auto left = TimeList2Date(bank.StartTime) + row->ActivityTime * 3600 - GetUtcTimeStamp();
    return int(std::max<std::int64_t>(left, 0));
}

// Whoever asks for one that has run out ends it. A window that is still open sells it all the same.
PiggyBankState GetState() {
    if (Data().StartTime->empty()) return PiggyBankState::Never;
    if (GetSecondsLeft() > 0) return PiggyBankState::Ing;
    const auto* row = Row();  // a slip in the table ends none
    if (row && row->ActivityTime > 0 && Data().BuyTime->empty() && TimeManager::Ins().IsSet()) End(Abandon::RunOut);
    return PiggyBankState::Expired;
}

int GetFullDiamond() {
    const auto* row = Row();
    return row ? row->FullDiamond * (Data().IsSimShowPop ? ResultAt(Data().DiamondMultIndex) : 1) : 0;
}

bool CheckSchedulFull() {
    const auto* row = Row();
    return row && Data().DiamondNum >= row->FullDiamond;
}

bool IsWheelDue() { return GetState() == PiggyBankState::Ing && !Data().IsSimShowPop && CheckSchedulFull(); }

Share AddBattle(int waves) {
    if (!PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::PiggyBank, nullptr, true)) return {};
    if (!TimeManager::Ins().IsSet()) {  // it is counted as soon as the hour is known
        TimeManager::Ins().WhenSet([waves] { AddBattle(waves); });
        return {};
    }
    auto& bank = Data();
    if (GetState() != PiggyBankState::Ing) {
        if (!bank.StartTime->empty() && bank.BuyTime->empty()) return {};  // it has not run out: it waits for its row
        Start();
    }
    const auto* row = Row();
    if (!row) return {};
    const int before = bank.DiamondNum, full = GetFullDiamond();
    bank.DiamondNum = std::min(before + waves * row->AddDiamond, full);
    return {row->StartDiamond, full, before, bank.DiamondNum};
}

static int NextResult() {
    const int next = Data().DiamondMultIndex + 1;
    return next < std::ssize(Results()) ? next : 0;
}
int GetNextFactor() { return ResultAt(NextResult()); }

// Its payment may be on its way already: then that brings all of it, too.
void Grow() {
    auto& bank = Data();
    bank.DiamondMultIndex = NextResult();
    bank.IsSimShowPop = true;
    bank.DiamondNum = GetFullDiamond();
    if (bank.Promised->has(StartSecond())) bank.Promised.Edit()[StartSecond()] = bank.DiamondNum;
}

int GetStage(int factor) {
    const IntRows stages = DataManager::GlobalCfgs(GlobalConfig::PiggyTurntableStage).IntRows();
    const auto found = std::ranges::find_if(stages, [&](const Ints& row) { return std::ranges::count(row, factor); });
    return found == stages.end() ? -1 : int(found - stages.begin());
}

void GiveUp() { End(Abandon::ByPlayer); }

eng::Task<bool> Buy(eng::Vec3 pig) {
    auto& bank = Data();
    const auto* row = Row();
    if (!row || !bank.BuyTime->empty()) co_return false;
    if (!CheckSchedulFull()) {
        SimTools::Refuse("PiggyBank_03");
        co_return false;
    }
    bank.Promised.Edit()[StartSecond()] = GetFullDiamond();
    LocalDataManager::Ins().CheckSave();
    eng::ins<Breaking>().Pig = pig;
    const eng::Defer over{[] { eng::ins<Breaking>().Pig.reset(); }};  // also when the window closes first
    co_return co_await PayTool::Ins().Pay(row->PriceId, fmt::format("{};{}", row->ID, StartSecond()));
}

void Register() { PayTool::Ins().OnPaid(PurchaseType::PigBank, Deliver); }

}
}
