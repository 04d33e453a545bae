#include "ui/challenges/RankRewardWindow.h"

#include "framework/WindowExample.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "ui/common/Cells.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(RankReward, "RankRewardWin", UILayer::PopWin, CacheTime::Once)

namespace {

RankRewardTable Sample() {
    const std::vector gifts{RewardTools::GetRewardShowById(ItemId::Diamond, 100),
                            RewardTools::GetRewardShowById(ItemId::Gold, 1000)};
    return {.Title = "Rewards of the week",
            .Text = "For your rank when the week ends",
            .Label = "Rank",
            .Rows = {RewardOfRanks(1, 1, 3, gifts), RewardOfRanks(2, 5, 3, gifts), RewardOfRanks(6, 0, 3, gifts)}};
}

}

EXAMPLE(RankReward, Sample())

RankReward RewardOfRanks(int first, int last, int own, std::vector<RewardShow> gifts) {
    const std::string to = last ? std::to_string(last) : "";
    return {.Label = first == last ? to : fmt::format("{}~{}", first, to),
            .Gifts = std::move(gifts),
            .IsOwn = own && first <= own && (!last || own <= last)};
}

void RankRewardPresenter::OnOpened(RankRewardTable table) {
    view->content->set({{"act_main/title", table.Title}, {"act_main/last_result_text", table.Text}});
    view->rows->setItems(std::move(table.Rows), [label = table.Label](eng::ui::Component& row,
                                                                      const RankReward& reward) {
        row.set({{"isSelf", reward.IsOwn}, {"expand_title", label}, {"level", reward.Label}, {"icon", reward.Icon}});
        row.get("icon").visible = !reward.Icon.empty();
        row.get<eng::ui::List>("rewardList").setItems(reward.Gifts, FillGift);
    });
}

}
