#include "meta/shop/FundTools.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/GameRules.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/Goods.h"
#include "meta/shop/PayTool.h"

#include <fmt/format.h>

namespace ZavUroz::FundTools {
namespace {

constexpr FundLevel levels[]{FundLevel::FundFree, FundLevel::FundBase, FundLevel::FundPremium};

auto& Player() { return PlayerManager::Ins().PlayerData; }

bool IsOpen(int fund) {
    const auto before = GetFundConfig(fund - 1);
    return before.empty() || CommonTools::GetCurPassLv() >= before.back()->ID;
}

// An order names its price: 2001 is the second fund, first row.
std::pair<int, int> FundOf(int price) {
    if (price == GameConfig::Purchase::FundBaseMoneyId) return {1, int(FundLevel::FundBase)};
    if (price == GameConfig::Purchase::FundPremiumMoneyId) return {1, int(FundLevel::FundPremium)};
    return {price / 1000, price % 10};
}

std::optional<PayTool::Show> Deliver(const PayTool::Order&, const OrderExtData& ext) {
    const auto [fund, level] = FundOf(eng::parseInt(ext.Ext));
    const auto rows = GetFundConfig(fund);
    if (rows.empty() || (level != int(FundLevel::FundBase) && level != int(FundLevel::FundPremium)))
        return std::nullopt;
    if (IsBought(fund, FundLevel(level))) {
        std::vector<IdAndCount> rewards;
        for (const auto* row : rows) rewards.push_back(RewardOf(*row, FundLevel(level)));
        return Goods::GiveAtOnce(rewards, Reason::FundReceive);
    }
    Player().AllFundBuy.Edit()[fund].push_back(level);
    RedDots::Ins().Renew();
    return [] {};
}

bool HasReward(const ActivityFundCfg* row) {
    return std::ranges::any_of(levels,
                               [row](FundLevel level) { return StateOf(*row, level) == FundState::CanReceive; });
}

const Listed reached{
    RedDot{PlayerSystemUnlock::Fund, [] { return std::ranges::any_of(GetUnlockConfigType(), CheckReceiveReward); }}};

}

std::vector<const ActivityFundCfg*> GetFundConfig(int fund) {
    std::vector<const ActivityFundCfg*> rows;
    for (const auto& row : TableManager::Ins().Rows<ActivityFundCfg>())
        if (row.Type == fund) rows.push_back(&row);
    return rows;
}

std::vector<int> GetUnlockConfigType() {
    std::vector<int> funds;
    for (const auto& row : TableManager::Ins().Rows<ActivityFundCfg>())
        if (!std::ranges::count(funds, row.Type) && IsOpen(row.Type)) funds.push_back(row.Type);
    return funds;
}

int GetOpenFundViewType() {
    const auto funds = GetUnlockConfigType();
    auto found = std::ranges::find_if(funds, CheckReceiveReward);
    if (found == funds.end())
        found = std::ranges::find_if(funds, [](int fund) {
            return !IsBought(fund, FundLevel::FundBase) || !IsBought(fund, FundLevel::FundPremium);
        });
    return found == funds.end() ? 1 : *found;
}

int GetFundPriceId(int fund, FundLevel level) { return fund * 1000 + int(level); }

bool IsBought(int fund, FundLevel level) {
    const auto* bought = Player().AllFundBuy->find(fund);
    return level == FundLevel::FundFree || (bought && std::ranges::count(*bought, int(level)));
}

IdAndCount RewardOf(const ActivityFundCfg& row, FundLevel level) {
    return level == FundLevel::FundFree ? row.Free : level == FundLevel::FundBase ? row.Base : row.Advanced;
}

FundState StateOf(const ActivityFundCfg& row, FundLevel level) {
    if (row.ID > CommonTools::GetCurPassLv() || !IsBought(row.Type, level)) return FundState::Lock;
    const auto* fund = Player().AllFundReceive->find(row.Type);
    const auto* taken = fund ? fund->find(row.ID) : nullptr;
    return taken && std::ranges::count(*taken, int(level)) ? FundState::Received : FundState::CanReceive;
}

bool Receive(const ActivityFundCfg& row, FundLevel level, eng::Vec3 from) {
    const IdAndCount reward = RewardOf(row, level);
    if (StateOf(row, level) != FundState::CanReceive || !Goods::CanGive({reward})) return false;
    Player().AllFundReceive.Edit()[row.Type][row.ID].push_back(int(level));
    SimDataManager::Ins().Add(reward.id, reward.count,
                              {.reason = Reason::FundReceive, .fly = true, .from = from, .spring = true});
    RedDots::Ins().Renew();
    constexpr const char* names[]{"free", "base", "advance"};
    TASDK::Ins().Track(ta::FoundReward{row.Type, names[int(level)], row.ID});
    return true;
}

bool CheckReceiveReward(int fund) { return std::ranges::any_of(GetFundConfig(fund), HasReward); }

int GetFirstStage(int fund) {
    const auto rows = GetFundConfig(fund);
    const auto found = std::ranges::find_if(rows, HasReward);
    if (found != rows.end()) return int(found - rows.begin());
    const auto reached =
        std::ranges::count_if(rows, [](const auto* row) { return row->ID <= CommonTools::GetCurPassLv(); });
    return std::max(int(reached) - 1, 0);
}

void Register() { PayTool::Ins().OnPaid(PurchaseType::Fund, Deliver); }

}
