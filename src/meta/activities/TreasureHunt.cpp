#include "meta/activities/TreasureHunt.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/common/Chance.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

const Listed hunt{
    Activity{.Type = EActivityType::ActiveFindTreasure,
             .Begin = [](const ActiveCenterCfg& round) { TreasureHunt::Ins().Data.ActiveCenterId = round.ID; },
             .End = [] { TreasureHunt::Ins().Reset(); },
             .TakeLeft = [] { return TreasureHunt::Ins().GetPresents().TakeAll(); }}};

}

TreasureHunt::TreasureHunt() : Data(LocalDataManager::Ins().GetData<ActiveFindTreasureData>()) {}

const ActiveTemplate02Cfg* TreasureHunt::Round() {
    const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::ActiveFindTreasure);
    return round ? TableManager::Ins().Row<ActiveTemplate02Cfg>(round->RoundID) : nullptr;
}

void TreasureHunt::Reset() {
    Data.GameLoop = 0;
    Data.BlockReward.Edit().clear();
    Data.ProgressReward.Edit().clear();
}

// ---- The lawn ----

Lawn TreasureHunt::GetLawn() const {
    const auto* round = Round();
    return round ? GetLawn(*round, Data.GameLoop) : Lawn{};
}

Lawn TreasureHunt::GetLawn(const ActiveTemplate02Cfg& round, int loop) const {
    if (round.GameLoopID.empty()) return {};
    const int board = round.GameLoopID[std::min(std::size_t(loop), round.GameLoopID.size() - 1)];
    std::vector<const ActiveTemplate02_WaveCfg*> rows;
    for (const auto& row : TableManager::Ins().Rows<ActiveTemplate02_WaveCfg>())
        if (row.GameLoopID == board) rows.push_back(&row);
    std::ranges::stable_sort(rows, {}, &ActiveTemplate02_WaveCfg::WaveID);

    Lawn lawn;
    for (const auto* row : rows) {
        auto& treasures = lawn.emplace_back();
        for (const auto& treasure : TableManager::Ins().Rows<ActiveTemplate02_WaveRewardCfg>()) {
            if (treasure.WaveGroupID != row->WaveGroupID) continue;
            const int* found = loop == Data.GameLoop ? Data.BlockReward->find(treasure.ID) : nullptr;
            treasures.push_back({.Config = &treasure, .Found = found ? *found : 0});
        }
        const auto key = std::ranges::min_element(treasures, {}, [](const Treasure& t) { return t.Config->ID; });
        if (key != treasures.end()) key->IsKey = true;
    }
    return lawn;
}

int TreasureHunt::GetOpenRow(const Lawn& lawn) {
    const auto row = std::ranges::find_if(lawn, [](const auto& treasures) {
        return std::ranges::any_of(treasures, [](const Treasure& treasure) { return treasure.Left() > 0; });
    });
    return row == lawn.end() ? -1 : int(row - lawn.begin());
}

float TreasureHunt::GetCurProgress(const Lawn& lawn) {
    int all = 0, done = 0;
    for (const auto& row : lawn)
        for (const auto& treasure : row) {
            all++;
            done += treasure.Left() == 0;
        }
    return all ? float(done) / float(all) : 0;
}

// ---- Digging ----

IdAndCount TreasureHunt::GetPrice(int times) {
    const auto* round = Round();
    if (!round || round->Consume.size() < 2) return {};
    return round->Consume[times == 1 ? 0 : 1];
}

std::vector<TreasureFind> TreasureHunt::Dig(int times) {
    const auto* round = Round();
    if (!round) return {};
    // Ten digs may well reach the next lawn: he pays only for what can be dug up.
    for (int loop = Data.GameLoop; loop <= Data.GameLoop + times; loop++)
        if (GetOpenRow(GetLawn(*round, loop)) < 0) {
            eng::log(eng::Level::Error, fmt::format("treasure hunt {}: nothing lies on lawn {}", round->ID, loop + 1));
            return {};
        }
    const auto price = GetPrice(times);
    if (!SimTools::SpendOrRefuse(price.id, price.count, Reason::FindTreasureConsume)) return {};

    std::vector<TreasureFind> finds;
    for (int i = 0; i < times; i++) finds.push_back(DigOnce(*round));
    Data.TotalTimes += times;
    LocalDataManager::Ins().CheckSave();

    ta::ActiveTemplate02_draw report{.draw_type = times == 1 ? 1 : 2,
                                     .draw_total = Data.TotalTimes,
                                     .draw_result = {},
                                     .draw_loop = finds[0].Loop + 1,
                                     .dragon_wave = finds[0].Row + 1};
    for (const auto& find : finds) report.draw_result.push_back(find.Place + 1);
    TASDK::Ins().Track(report);
    return finds;
}

TreasureFind TreasureHunt::DigOnce(const ActiveTemplate02Cfg& round) {
    TreasureFind find{.Before = GetLawn(round, Data.GameLoop), .Loop = Data.GameLoop};
    find.Row = GetOpenRow(find.Before);
    const auto& row = find.Before[std::size_t(find.Row)];

    std::vector<int> weights;
    for (const auto& treasure : row) weights.push_back(treasure.Left() ? treasure.Config->Probability : 0);
    find.Place = CommonTools::WeightRandom(weights);
    // The second dig of his life shows a new player what a key does.
    if (find.Row == 0 && Data.TotalTimes == 1)
        find.Place = int(std::ranges::find(row, true, &Treasure::IsKey) - row.begin());

    const Treasure& found = row[std::size_t(find.Place)];
    eng::log(eng::Level::Log,
             fmt::format("宝藏抽奖 轮次:{} ID:{} 层:{} 位置:{} 剩余可选格子数量次数:{} (a treasure is dug up)",
                         find.Loop, found.Config->ID, find.Row + 1, find.Place + 1,
                         std::ranges::count_if(row, [](const Treasure& each) { return each.Left() > 0; })));
    ItemCounts rewards;
    const auto take = [&](const Treasure& treasure, int count) {
        if (count < 1) return;
        rewards[treasure.Config->ItemsID] += count * treasure.Config->ItemsNum;
        Data.BlockReward.Edit()[treasure.Config->ID] += count;
    };
    if (found.IsKey)
        for (const auto& treasure : row) take(treasure, treasure.Left());
    else
        take(found, 1);
    rewards = RewardTools::CalRandomItems(rewards);
    RewardTools::ReceiveCommonItemDict(rewards, Reason::FindTreasureReceive);
    find.Rewards = RewardTools::CommonItemDict2RewardShowList(rewards);

    find.After = GetLawn(round, Data.GameLoop);
    if (GetOpenRow(find.After) < 0) {
        Data.GameLoop += 1;
        Data.BlockReward.Edit().clear();
    }
    return find;
}

Presents TreasureHunt::GetPresents() {
    static const IntRows none;
    const auto* round = Round();
    return {round ? round->TotalReward : none, Data.GameLoop, Data.ProgressReward, Reason::DailyGiftReceive,
            [](int lawns, int stage) {
                TASDK::Ins().Track(ta::ActiveTemplate02_total_draw{lawns, stage});
            }};
}

}
