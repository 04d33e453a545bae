#pragma once

#include "data/services/RankServices.h"
#include "framework/UIManager.h"

namespace ZavUroz {

// A list of players as the server has ranked them, and what is said about it.
struct RankBoard {
    std::string Label{}, Title{}, Icon{};      // what it names, the name of the group, and its medal
    std::string EndLabel{};                    // stands before the time that is left
    std::int64_t End{};                        // when the ranks are settled; Unix seconds
    Main::Module::Services::RankData Ranks{};  // an empty one: nobody has fought yet
    std::string Hint{};                        // who rises, who falls
    std::string Rules{};
    std::function<void(int ownRank)> Rewards{};
};

class RankView : public BaseView {
public:
    Child<eng::ui::List> rows{this, "rank_list"};
    Child<eng::ui::Component> own{this, "self_rank"};
    Child<eng::ui::Button> rewards{this, "btn_reward"};
    Child<eng::ui::Button> rules{this, "btn_notice"};
    Child<eng::ui::Text> clock{this, "clock/time_countdown"};
};

// Who is how good in the player's group: the first three on steps, the others below them, and he himself always in
// sight. Arena and events show their ranks here.
class RankPresenter : public BasePersenter<RankView> {
public:
    void OnOpened(RankBoard);
};

}
