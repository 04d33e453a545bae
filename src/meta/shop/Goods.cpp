#include "meta/shop/Goods.h"

#include "data/TableManager.h"
#include "meta/common/Displays.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"

namespace ZavUroz::Goods {
namespace {

using Path = std::vector<int>;  // drops that lead to this one: none of them may come again
bool CanDraw(int id, Path&);

bool CanGiveOne(IdAndCount reward, Path& path) {
    if (reward.count < 1 || !SimDataManager::Ins().CanAdd(reward.id)) return false;
    const auto* item = TableManager::Ins().Find<ItemsCfg>(reward.id);
    const bool isBox = item && item->Type == int(ResourceType::RandomDrop);
    return !isBox || (!item->TypePar.empty() && CanDraw(item->TypePar[0], path));
}

bool CanGiveEach(const std::vector<IdAndCount>& rewards, Path& path) {
    return std::ranges::all_of(rewards, [&path](IdAndCount reward) { return CanGiveOne(reward, path); });
}

bool CanDraw(int id, Path& path) {
    const auto* drop = TableManager::Ins().Find<DropCfg>(id);
    if (!drop || std::ranges::find(path, id) != path.end()) return false;
    const auto& [items, quotes] = std::tie(drop->RandomDropItem, drop->RandomDropQuote);
    const bool isRandom = !items.empty() || !quotes.empty();
    if (!isRandom && drop->Type != int(EDropType::Common))
        return SimDataManager::Ins().CanAdd(id);  // itself the reward
    if (!isRandom && drop->FixDrop.empty()) return false;
    const auto isWhole = [](const Ints& row) { return row.size() > 2 && row[1] > 0; };  // [what, count, chance]
    if (!std::ranges::all_of(items, isWhole) || !std::ranges::all_of(quotes, isWhole)) return false;

    path.push_back(id);
    const bool isFine = CanGiveEach(drop->FixDrop, path) &&
                        std::ranges::all_of(items,
                                            [&path](const Ints& row) {
                                                return CanGiveOne({row[0], row[1]}, path);
                                            }) &&
                        std::ranges::all_of(quotes, [&path](const Ints& quote) { return CanDraw(quote[0], path); });
    path.pop_back();
    return isFine;
}

// Heroes are made and boxes opened one by one. A letter may ask for any number of them, and would keep the game busy
// for ever, at each start anew.
bool AreTooMany(const std::vector<IdAndCount>& rewards) {
    constexpr std::int64_t most = 1000;
    std::int64_t count = 0;
    for (const auto& reward : rewards) {
        const auto* item = TableManager::Ins().Find<ItemsCfg>(reward.id);
        const bool isBox = item && item->Type == int(ResourceType::RandomDrop);
        if (isBox || TableManager::Ins().Find<HeroCfg>(reward.id)) count += reward.count;
    }
    return count > most;
}

}

bool CanGive(const std::vector<IdAndCount>& rewards) {
    Path path;
    return !rewards.empty() && !AreTooMany(rewards) && CanGiveEach(rewards, path);
}

bool CanGiveDrop(int drop) {
    Path path;
    return CanDraw(drop, path);
}

std::optional<std::function<void()>> GiveAtOnce(const std::vector<IdAndCount>& rewards, std::string_view reason) {
    if (!CanGive(rewards)) return std::nullopt;
    ItemCounts gifts;
    for (const auto& [item, count] : rewards) gifts[item] += count;
    gifts = RewardTools::CalRandomItems(gifts);
    RewardTools::ReceiveCommonItemDict(gifts, reason);
    return [gifts] {
        if (const auto& show = Displays::Ins().Rewards) show(RewardTools::CommonItemDict2RewardShowList(gifts), {}, "");
    };
}

}
