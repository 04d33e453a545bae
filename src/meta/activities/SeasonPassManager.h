#pragma once

#include "data/DataBlock.h"
#include "engine/events.h"
#include "framework/BaseManager.h"
#include "meta/activities/Define.h"
#include "meta/tables/ShopTables.h"

#include <functional>
#include <optional>

namespace ZavUroz {

// What a player had of a season.
struct EndedSeason {
    int Round{}, Level{};
    std::vector<int> Bought{};                          // SeasonPassLevel
    eng::OrderedMap<int, std::vector<int>> Received{};  // as AllReceiveRewards
};
FIELDS(EndedSeason, Round, Level, Bought, Received)

class SeasonPassData : public DataBlock {
public:
    SeasonPassData() : DataBlock("SeasonPass_DB") {}

    Prop<int> ActiveCenterId{this, "ActiveCenterId"};
    Prop<int> SeasonIdNew{this, "SeasonIdNew", -1};  // kept for older versions
    Prop<int> SeasonCurLv{this, "SeasonCurLv", 1};
    Prop<std::vector<int>> AllBuy{this, "AllBuy"};  // SeasonPassLevel
    Prop<eng::OrderedMap<int, std::vector<int>>> AllReceiveRewards{
        this, "AllReceiveRewards"};                       // by level: the rows whose reward was claimed
    Prop<std::vector<EndedSeason>> Ended{this, "Ended"};  // the last two
};

enum class SeasonPassState { CanReceive = 1, Received, Lock };

// The pass of a season. Season experience is an item that becomes levels by itself, and each level has a reward in
// three rows: a free one, and two that can be bought, also late. What is not claimed when the season ends is lost.
class SeasonPassManager : public BaseManager<SeasonPassManager> {
public:
    SeasonPassManager();
    void Init() override;

    SeasonPassData& Data;
    static std::vector<const SeasonPassCfg*> GetLevels();  // of the season that runs
    static std::int64_t GetSecondsLeft();                  // 0: it is over
    void Begin(int round);
    void Reset();

    // Season experience towards the next level
    struct Experience {
        int Held{}, Needed{};
    };
    Experience GetExperience() const;

    static const std::vector<IdAndCount>& GetRewards(const SeasonPassCfg&, SeasonPassLevel row);
    SeasonPassState GetState(const SeasonPassCfg&, SeasonPassLevel row) const;
    std::vector<RewardShow> Receive(const SeasonPassCfg&, SeasonPassLevel row);
    std::vector<RewardShow> ReceiveAll();
    bool HasRewards() const;

    bool IsBought(SeasonPassLevel row) const;
    static int GetMoney(SeasonPassLevel row);  // MoneyTemplateCfg
    eng::Task<bool> Buy(SeasonPassLevel row);

    // Instead of money: so many films, whenever he likes
    struct Films {
        int Seen{}, Needed{};  // Needed 0: only money buys it
    };
    static Films GetFilms(SeasonPassLevel row);
    eng::Task<> Watch(SeasonPassLevel row);

private:
    std::optional<std::function<void()>> Deliver(SeasonPassLevel row);
    const SeasonPassCfg* GetLevel(int level) const;
    void RefreshSeasonExp();
    void Take(const SeasonPassCfg&, SeasonPassLevel row, ItemCounts& into);
    static std::vector<RewardShow> Give(ItemCounts);

    eng::Sub experience_;
};

}
