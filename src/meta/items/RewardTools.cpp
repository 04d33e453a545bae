#include "meta/items/RewardTools.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/items/SimDataManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/BackpackTables.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"

#include <fmt/ranges.h>

#include <set>

namespace ZavUroz::RewardTools {
namespace {

constexpr int certain = 10000;  // chances are shares of it

class Roll {
public:
    DropResult result;

    // Quoted tables only add items: whoever asks wants to know the rows of the first one.
    std::vector<int> Draw(int dropId) {
        if (std::ranges::find(path_, dropId) != path_.end()) {
            eng::log(eng::Level::Error, fmt::format("循环引用: list:{} current:{} (a drop that contains itself)",
                                                    fmt::join(path_, ","), dropId));
            return {};
        }
        const auto* drop = TableManager::Ins().Row<DropCfg>(dropId);
        if (!drop) return {};
        bool isRandom = !drop->RandomDropItem.empty() || !drop->RandomDropQuote.empty();
        if (drop->Type != int(EDropType::Common) && !isRandom) {  // the table is itself the reward
            result.items[dropId]++;
            return {};
        }
        for (const auto& [id, count] : drop->FixDrop) result.items[id] += count;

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

void AddPreview(int dropId, std::vector<RewardShow>& shows, std::set<int>& seen, std::set<int>& visited) {
    const auto* drop = TableManager::Ins().Row<DropCfg>(dropId);
    if (!drop || !visited.insert(dropId).second) return;
    const auto add = [&](int id, int count) {
        if (seen.insert(id).second) shows.push_back(GetRewardShowById(id, count));
    };
    for (const auto& [id, count] : drop->FixDrop) add(id, count);
    for (const auto& row : drop->RandomDropItem) add(row.at(0), row.at(1));
    for (const auto& row : drop->RandomDropQuote) AddPreview(row.at(0), shows, seen, visited);
}

}

RewardType GetRewardTypeById(int id) {
    using namespace GameConfig::IdArea;
    if (id >= ItemsMin && id <= ItemsMax) return RewardType::Item;
    if (id >= HeroMin && id <= HeroMax) return RewardType::Hero;
    if (id >= FruitMin && id <= FruitMax) return RewardType::DivineTreeFruit;
    eng::log(eng::Level::Error, fmt::format("id:{}未划分物品类型 (no kind of reward has this id)", id));
    return RewardType::UnDefined;
}

DropResult RollDrop(int dropId) {
    Roll roll;
    roll.result.hits = roll.Draw(dropId);
    return std::move(roll.result);
}

ItemCounts CalRandomItems(const ItemCounts& rewards) {
    ItemCounts result, drawn;
    for (const auto& [id, count] : rewards) {
        const auto* item = TableManager::Ins().Find<ItemsCfg>(id);
        if (!item || item->Type != int(ResourceType::RandomDrop) || item->TypePar.empty())
            result[id] += count;
        else
            for (int i = 0; i < count; i++) MergeIntDic(drawn, RollDrop(item->TypePar[0]).items);
    }
    MergeIntDic(result, drawn);
    return result;
}

void ReceiveCommonItemDict(const ItemCounts& rewards, std::string_view reason) {
    for (const auto& [id, count] : rewards) SimDataManager::Ins().Add(id, count, {.reason = reason, .reveal = false});
}

std::vector<RewardShow> ReceiveDrop(int dropId, std::string_view reason) {
    const ItemCounts rewards = CalRandomItems(RollDrop(dropId).items);
    ReceiveCommonItemDict(rewards, reason);
    return CommonItemDict2RewardShowList(rewards);
}

RewardShow GetRewardShowById(int id, int count) {
    auto& tables = TableManager::Ins();
    RewardShow show;
    show.Type = GetRewardTypeById(id);
    show.Id = id;
    show.Number = count;
    show.SortId = 1;
    const auto fill = [&](std::string icon, const std::string& nameKey, int quality, int rarity, int sort) {
        show.Icon = std::move(icon);
        show.Name = LanguageManager::Ins().GetString(nameKey);
        show.Quality = quality;
        show.Rarity = rarity;
        show.SortId = sort;
    };
    if (show.Type == RewardType::Item) {
        if (const auto* item = tables.Row<ItemsCfg>(id))
            fill(PathDF::Common + item->Icon, item->NameKey, item->Quality, item->Rarity, item->Sort);
    } else if (show.Type == RewardType::Hero) {
        const auto* hero = tables.Row<HeroCfg>(id);
        const auto* stars = hero ? tables.Row<HeroFightCfg>(hero->HeroFightStarID) : nullptr;
        const std::string icon = stars && !stars->HeroStarIcon.empty() ? stars->HeroStarIcon[0] : "";
        if (hero) fill(PathDF::XCommon + icon, hero->HeroName, hero->Quality, hero->Rarity, hero->Sort);
    } else if (show.Type == RewardType::DivineTreeFruit) {
        if (const auto* fruit = tables.Row<DivineTreeFruitCfg>(id))
            fill(PathDF::Common + fruit->FruitIcon, fruit->FruitName, fruit->Quality, 0, 1);
    }
    return show;
}

std::vector<RewardShow> CommonItemDict2RewardShowList(const ItemCounts& rewards) {
    std::vector<RewardShow> shows;
    for (const auto& [id, count] : rewards)
        if (RewardShow show = GetRewardShowById(id, count); show.Type != RewardType::UnDefined)
            shows.push_back(std::move(show));
    return shows;
}

ItemCounts RewardShowList2CommonItemDict(const std::vector<RewardShow>& shows) {
    ItemCounts rewards;
    for (const auto& show : shows) rewards[show.Id] += show.Number;
    return rewards;
}

std::vector<RewardShow> GetAllRewardShowListByDrop(int dropId) {
    std::vector<RewardShow> shows;
    std::set<int> seen, visited;
    AddPreview(dropId, shows, seen, visited);
    return shows;
}

void RewardShowSortBySortId(std::vector<RewardShow>& shows) {
    std::ranges::stable_sort(shows, {}, [](const RewardShow& show) { return std::pair(show.SortId, show.Id); });
}

void RewardShowsMerge(std::vector<RewardShow>& shows, const RewardShow& more) {
    bool isKnown = false;
    for (auto& show : shows) {
        if (show.Id != more.Id) continue;
        show.Number += more.Number;
        isKnown = true;
    }
    if (!isKnown) shows.push_back(more);
}

void MergeIntDic(ItemCounts& into, const ItemCounts& more) {
    for (const auto& [id, count] : more) into[id] += count;
}

}
