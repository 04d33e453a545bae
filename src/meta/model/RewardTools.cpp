#include "meta/model/RewardTools.h"

#include "data/TableManager.h"
#include "framework/TesselLog.h"
#include "meta/model/GameConfig.h"
#include "meta/model/SimDataManager.h"
#include "meta/model/tables/ItemTables.h"

#include <fmt/ranges.h>

namespace ZavUroz::RewardTools {
namespace {

using Tessel::TableManager;

constexpr int certain = 10000;  // chances are shares of it

class Roll {
public:
    DropResult result;

    // Quoted tables only add items: whoever asks wants to know the rows of the first one.
    std::vector<int> Draw(int dropId) {
        if (std::ranges::find(path_, dropId) != path_.end()) {
            Tessel::TesselLog::LogError(fmt::format("循环引用: list:{} current:{}", fmt::join(path_, ","), dropId));
            return {};
        }
        const auto* drop = TableManager::Ins().Row<DropCfg>(dropId);
        if (!drop) return {};
        bool isRandom = !drop->RandomDropItem.empty() || !drop->RandomDropQuote.empty();
        if (drop->Type != int(EDropType::Common) && !isRandom) {  // the table is itself the reward
            result.items[dropId]++;
            return {};
        }
        for (const auto& row : drop->FixDrop) Add(row);

        path_.push_back(dropId);
        std::vector<int> hits;
        if (drop->RandomType == 0) hits = {DrawOne(*drop)};
        if (drop->RandomType == 1) hits = DrawEach(*drop);
        path_.pop_back();
        return hits;
    }

private:
    void Add(const Ints& row) { result.items[row.at(0)] += row.at(1); }
    void Quote(const Ints& row) {
        for (int i = 0; i < row.at(1); i++) Draw(row[0]);
    }

    // At most one row, items before quotes. Chances that add up to less sometimes give nothing.
    int DrawOne(const DropCfg& drop) {
        int drawn = eng::ins<eng::Random>().number(0, certain);
        for (std::size_t i = 0; i < drop.RandomDropItem.size(); i++) {
            drawn -= drop.RandomDropItem[i].at(2);
            if (drawn >= 0) continue;
            Add(drop.RandomDropItem[i]);
            return static_cast<int>(i);
        }
        for (std::size_t i = 0; i < drop.RandomDropQuote.size(); i++) {
            drawn -= drop.RandomDropQuote[i].at(2);
            if (drawn >= 0) continue;
            Quote(drop.RandomDropQuote[i]);
            return static_cast<int>(i);
        }
        return -1;
    }

    std::vector<int> DrawEach(const DropCfg& drop) {
        std::vector<int> items = Hits(drop.RandomDropItem), quotes = Hits(drop.RandomDropQuote);
        for (int i : items) Add(drop.RandomDropItem[i]);
        for (int i : quotes) Quote(drop.RandomDropQuote[i]);
        return drop.RandomDropQuote.empty() ? items : quotes;
    }
    static std::vector<int> Hits(const IntRows& rows) {
        std::vector<int> hits;
        for (std::size_t i = 0; i < rows.size(); i++)
            if (eng::ins<eng::Random>().number(0, certain) < rows[i].at(2)) hits.push_back(static_cast<int>(i));
        return hits;
    }

    std::vector<int> path_;  // from the first table to this one: none of them may come again
};

}

RewardType GetRewardTypeById(int id) {
    using namespace GameConfig::IdArea;
    if (id >= ItemsMin && id <= ItemsMax) return RewardType::Item;
    if (id >= HeroMin && id <= HeroMax) return RewardType::Hero;
    if (id >= FruitMin && id <= FruitMax) return RewardType::DivineTreeFruit;
    Tessel::TesselLog::LogError(fmt::format("id:{}未划分物品类型", id));
    return RewardType::UnDefined;
}

DropResult RollDrop(int dropId) {
    Roll roll;
    roll.result.hits = roll.Draw(dropId);
    return std::move(roll.result);
}

void MergeIntDic(ItemCounts& into, const ItemCounts& more) {
    for (const auto& [id, count] : more) into[id] += count;
}

void ReceiveCommonItemDict(const ItemCounts& rewards, std::string_view reason) {
    for (const auto& [id, count] : rewards) SimDataManager::Ins().Add(id, count, {.reason = reason, .reveal = false});
}

}
