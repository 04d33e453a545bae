#include "meta/shop/Goods.h"

#include "data/TableManager.h"
#include "meta/common/Displays.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/tables/ItemTables.h"

namespace ZavUroz::Goods {
namespace {

using Tessel::TableManager;

using Path = std::vector<int>;  // drops that lead to this one: none of them may come again
bool CanDraw(int id, Path&);

bool CanGiveEach(const IntRows& rewards, Path& path) {
    return std::ranges::all_of(rewards, [&path](const Ints& reward) {
        if (reward.size() < 2 || reward[1] < 1 || !SimDataManager::Ins().CanAdd(reward[0])) return false;
        const auto* item = TableManager::Ins().Find<ItemsCfg>(reward[0]);
        const bool isBox = item && item->Type == int(ResourceType::RandomDrop);
        return !isBox || (!item->TypePar.empty() && CanDraw(item->TypePar[0], path));
    });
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
    const bool isFine = CanGiveEach(drop->FixDrop, path) && CanGiveEach(items, path) &&
                        std::ranges::all_of(quotes, [&path](const Ints& quote) { return CanDraw(quote[0], path); });
    path.pop_back();
    return isFine;
}

}

bool CanGive(const IntRows& rewards) {
    Path path;
    return !rewards.empty() && CanGiveEach(rewards, path);
}

bool CanGiveDrop(int drop) {
    Path path;
    return CanDraw(drop, path);
}

std::optional<std::function<void()>> GiveAtOnce(const IntRows& rewards, std::string_view reason) {
    if (!CanGive(rewards)) return std::nullopt;
    ItemCounts gifts;
    for (const Ints& reward : rewards) gifts[reward[0]] += reward[1];
    gifts = RewardTools::CalRandomItems(gifts);
    RewardTools::ReceiveCommonItemDict(gifts, reason);
    return [gifts] {
        if (const auto& show = Displays::Ins().Rewards) show(RewardTools::CommonItemDict2RewardShowList(gifts), {}, "");
    };
}

}
