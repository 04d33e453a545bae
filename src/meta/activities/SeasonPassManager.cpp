#include "meta/activities/SeasonPassManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/common/Displays.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/Goods.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

constexpr SeasonPassLevel allRows[] = {SeasonPassLevel::SeasonPassFree, SeasonPassLevel::SeasonPassBase,
                                       SeasonPassLevel::SeasonPassPremium};

const Listed pass{Activity{.Type = EActivityType::SeasonPass,
                           .Begin = [](const ActiveCenterCfg& round) { SeasonPassManager::Ins().Begin(round.ID); },
                           .End = [] { SeasonPassManager::Ins().Reset(); },
                           .HasNews = [] { return SeasonPassManager::Ins().HasRewards(); }}};

int PlaceOf(SeasonPassLevel row) { return int(row) - int(SeasonPassLevel::SeasonPassBase); }  // of those that are sold
int CounterOf(SeasonPassLevel row) { return int(ADType::SeasonPass) + PlaceOf(row); }         // PayAdTimes

}

SeasonPassManager::SeasonPassManager() : Data(LocalDataManager::Ins().GetData<SeasonPassData>()) {}

void SeasonPassManager::Init() {
    experience_ = eng::ins<eng::Events>().on(EventConfig::OnResourceChange, [this] { RefreshSeasonExp(); });
    const auto deliver = [this](const PayTool::Order&, const OrderExtData& ext) {
        const int money = eng::parseInt(ext.Ext);
        const auto row = std::ranges::find_if(allRows, [&](auto each) { return money && GetMoney(each) == money; });
        return row == std::end(allRows) ? std::nullopt : Deliver(*row);
    };
    PayTool::Ins().OnPaid(PurchaseType::SeasonPass, deliver, true);  // no round ends in a battle
}

std::optional<PayTool::Show> SeasonPassManager::Deliver(SeasonPassLevel row) {
    // Paid at the end, it is for the next season.
    if (TimeManager::Ins().IsSet()) OperationActivityManager::Ins().UpdateAllOperationActivites();
    if (IsBought(row)) {
        std::vector<IdAndCount> rewards;
        for (const auto* level : GetLevels()) std::ranges::copy(GetRewards(*level, row), std::back_inserter(rewards));
        return Goods::GiveAtOnce(rewards, Reason::SeasonPassReceive);
    }
    Data.AllBuy.Edit().push_back(int(row));
    RedDots::Ins().Renew();
    return [] {};
}

// One that begins again has not been over: the server's clock was ahead, and he has what he had.
void SeasonPassManager::Begin(int round) {
    Data.ActiveCenterId = round;
    auto& ended = Data.Ended.Edit();
    if (const auto same = std::ranges::find(ended, round, &EndedSeason::Round); same != ended.end()) {
        Data.SeasonCurLv = same->Level;
        Data.AllReceiveRewards = same->Received;
        for (const int row : same->Bought)
            if (!IsBought(SeasonPassLevel(row))) Data.AllBuy.Edit().push_back(row);
        ended.erase(same);
    }
    RefreshSeasonExp();  // he may have some already
}

std::vector<const SeasonPassCfg*> SeasonPassManager::GetLevels() {
    const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::SeasonPass);
    if (!round) return {};
    std::vector<const SeasonPassCfg*> levels;
    for (const auto& row : TableManager::Ins().Rows<SeasonPassCfg>()) {
        if (row.SeasonId != round->RoundID) continue;
        const auto same = std::ranges::find(levels, row.Level, &SeasonPassCfg::Level);
        same == levels.end() ? levels.push_back(&row) : void(*same = &row);  // the last row of a level holds
    }
    if (levels.empty())
        eng::log(eng::Level::Error, fmt::format("没有找到赛季配置:{} (a season without levels)", round->RoundID));
    return levels;
}

std::int64_t SeasonPassManager::GetSecondsLeft() {
    return OperationActivityManager::Ins().GetSecondsLeft(EActivityType::SeasonPass);
}

const SeasonPassCfg* SeasonPassManager::GetLevel(int level) const {
    const auto levels = GetLevels();
    const auto found = std::ranges::find(levels, level, &SeasonPassCfg::Level);
    return found == levels.end() ? nullptr : *found;
}

void SeasonPassManager::Reset() {
    constexpr std::size_t most = 2;
    auto& ended = Data.Ended.Edit();
    ended.push_back({Data.ActiveCenterId, Data.SeasonCurLv, Data.AllBuy, Data.AllReceiveRewards});
    if (ended.size() > most) ended.erase(ended.begin());
    Data.AllBuy.Edit().clear();
    Data.AllReceiveRewards.Edit().clear();
    Data.SeasonCurLv = 1;
}

// ---- Levels ----

SeasonPassManager::Experience SeasonPassManager::GetExperience() const {
    const auto* level = GetLevel(Data.SeasonCurLv);
    if (!level) return {};
    return {SimDataManager::Ins().GetResItemNum(level->Need.id), level->Need.count};
}

void SeasonPassManager::RefreshSeasonExp() {
    if (!OperationActivityManager::Ins().IsActivityOpen(EActivityType::SeasonPass)) return;
    auto& ledger = SimDataManager::Ins();
    while (const auto* level = GetLevel(Data.SeasonCurLv)) {
        if (!level->Need.id || !GetLevel(level->Level + 1)) return;  // without its price it waits for its table
        if (ledger.GetResItemNum(level->Need.id) < level->Need.count) return;
        Data.SeasonCurLv += 1;  // first: what is spent comes back here
        TASDK::Ins().Track(ta::SeasonPassLevel{.season_pass_lv = Data.SeasonCurLv});
        ledger.Spend(level->Need.id, level->Need.count, Reason::SeasonPassUpgrade);
    }
}

// ---- Rewards ----

const std::vector<IdAndCount>& SeasonPassManager::GetRewards(const SeasonPassCfg& level, SeasonPassLevel row) {
    return row == SeasonPassLevel::SeasonPassFree   ? level.Free
           : row == SeasonPassLevel::SeasonPassBase ? level.Base
                                                    : level.Advanced;
}

SeasonPassState SeasonPassManager::GetState(const SeasonPassCfg& level, SeasonPassLevel row) const {
    if (level.Level > Data.SeasonCurLv || !IsBought(row)) return SeasonPassState::Lock;
    const auto* received = Data.AllReceiveRewards->find(level.Level);
    if (received && std::ranges::count(*received, int(row))) return SeasonPassState::Received;
    // What the table lacks now calls nobody, and is still his when it is there again.
    return Goods::CanGive(GetRewards(level, row)) ? SeasonPassState::CanReceive : SeasonPassState::Lock;
}

void SeasonPassManager::Take(const SeasonPassCfg& level, SeasonPassLevel row, ItemCounts& into) {
    if (GetState(level, row) != SeasonPassState::CanReceive) return;
    Data.AllReceiveRewards.Edit()[level.Level].push_back(int(row));
    for (const auto& [item, count] : GetRewards(level, row)) into[item] += count;
}

std::vector<RewardShow> SeasonPassManager::Give(ItemCounts items) {
    RedDots::Ins().Renew();
    if (items.empty()) return {};
    ShowRewardStruct gift;
    gift.RewardDic = std::move(items);
    gift.IsAddRwd = true;
    const auto got = SimTools::ShowReward(gift, Reason::SeasonPassReceive);
    LocalDataManager::Ins().CheckSave();
    return got;
}

std::vector<RewardShow> SeasonPassManager::Receive(const SeasonPassCfg& level, SeasonPassLevel row) {
    ItemCounts rewards;
    Take(level, row, rewards);
    return Give(std::move(rewards));
}

std::vector<RewardShow> SeasonPassManager::ReceiveAll() {
    ItemCounts rewards;
    for (const auto* level : GetLevels())
        for (const auto row : allRows) Take(*level, row, rewards);
    return Give(std::move(rewards));
}

bool SeasonPassManager::HasRewards() const {
    return std::ranges::any_of(GetLevels(), [this](const SeasonPassCfg* level) {
        return std::ranges::any_of(
            allRows, [&](SeasonPassLevel row) { return GetState(*level, row) == SeasonPassState::CanReceive; });
    });
}

// ---- Passes ----

bool SeasonPassManager::IsBought(SeasonPassLevel row) const {
    return row == SeasonPassLevel::SeasonPassFree || std::ranges::count(*Data.AllBuy, int(row));
}

int SeasonPassManager::GetMoney(SeasonPassLevel row) {
    using namespace GameConfig::Purchase;
    return row == SeasonPassLevel::SeasonPassBase      ? SeasonPassBaseId
           : row == SeasonPassLevel::SeasonPassPremium ? SeasonPassHighId
                                                       : 0;
}

eng::Task<bool> SeasonPassManager::Buy(SeasonPassLevel row) {
    if (IsBought(row)) co_return false;
    if (!GetSecondsLeft()) co_return SimTools::Refuse("Tips_times_out_1"), false;
    co_return co_await PayTool::Ins().Pay(GetMoney(row), std::to_string(GetMoney(row)));
}

SeasonPassManager::Films SeasonPassManager::GetFilms(SeasonPassLevel row) {
    const Ints needed = DataManager::GlobalCfgs(GlobalConfig::AD_SeasonPass).Ints();
    const auto place = std::size_t(PlaceOf(row));
    return {PlayerManager::Ins().GetPayAdTimes(CounterOf(row)), place < needed.size() ? needed[place] : 0};
}

eng::Task<> SeasonPassManager::Watch(SeasonPassLevel row) {
    if (IsBought(row) || !GetSecondsLeft() || !GetFilms(row).Needed) co_return;
    co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(
        LanguageManager::Ins().GetString("SeasonPass_tag7"), [this, row] {
            constexpr int firstPass = 201;  // ad_type_id
            TASDK::Ins().Track(ta::AdPlaySuccess{.ad_type_id = firstPass + PlaceOf(row)});
            const auto films = GetFilms(row);
            const bool isLast = films.Seen + 1 >= films.Needed;
            PlayerManager::Ins().PlayerData.PayAdTimes.Edit()[CounterOf(row)] = isLast ? 0 : films.Seen + 1;
            if (!isLast) return;
            if (const auto show = Deliver(row)) Displays::Ins().AfterSave(*show);
        });
}

}
