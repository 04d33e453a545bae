#pragma once

#include "framework/UIManager.h"
#include "meta/common/Records.h"

namespace ZavUroz {

// What a rank earns: ranks from and to are named by the label, or a picture stands for the whole group.
struct RankReward {
    std::string Label{}, Icon{};
    std::vector<RewardShow> Gifts{};
    bool IsOwn{};
};
RankReward RewardOfRanks(int first, int last, int own, std::vector<RewardShow>);  // last 0: and all behind them

struct RankRewardTable {
    std::string Title{}, Text{}, Label{};  // the last one stands over each rank
    std::vector<RankReward> Rows{};
};

class RankRewardView : public BaseView {
public:
    Child<eng::ui::List> rows{this, "act_main/rank_list"};
};

// What there is to win by one's rank, with the player's own row marked. Weeks, seasons and events show it here.
class RankRewardPresenter : public BasePersenter<RankRewardView> {
public:
    void OnOpened(RankRewardTable);
};

}
