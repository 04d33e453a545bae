#pragma once

#include "battle/scene/BaseBattle.h"
#include "framework/UIManager.h"

namespace ZavUroz {

class SettlementView : public BaseView {
public:
    Child<eng::ui::Button> exit{this, "btn_exit"};
    Child<eng::ui::Button> statistics{this, "btn_statistics"};
    Child<eng::ui::Button> ad{this, "stage/rewards/btn_ad"};
    Child<eng::ui::List> rewards{this, "stage/rewards/reward_list"};
    Child<eng::ui::Component> pig{this, "stage/Btn_Pig"};
    Child<eng::ui::Component> advice{this, "stage/group_fail"};
    Child<eng::ui::Button> hero{this, "stage/group_fail/btn_fail_hero"};
    Child<eng::ui::Button> talent{this, "stage/group_fail/btn_fail_talent"};
};

// How a battle has ended: who was the best, and what the player takes home. It is all his already; the window only
// offers more gold, and after a defeat two ways to grow stronger.
class SettlementPresenter : public BasePersenter<SettlementView> {
public:
    static eng::Task<> Settle(DAded::BaseBattle&);  // as BattlePrompts asks: until the player leaves

    void OnOpened();

private:
    void ShowHeroes(const DAded::BaseBattle&, bool isWon);
    void ShowRewards(const DAded::BaseBattle&, bool hasGoldBonus);
    void ShowPests(const DAded::BattleResult&, const std::string& line);
    void ShowAdvice();
    eng::Task<> ShowPiggyView(PiggyBank::Share);
    void RefreshReward();
    bool Celebrate();
    eng::Task<> OnAdBtnClick();
    void GoHeroClick();
    void GoTalentClick();

    std::vector<RewardShow> shown_;
    std::vector<int> news_;  // who, or what great thing, has been won and not been celebrated yet
    int goldBonus_{};
    eng::Scope tasks_;
};

}
