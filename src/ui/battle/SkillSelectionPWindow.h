#pragma once

#include "battle/scene/BaseBattle.h"
#include "framework/UIManager.h"

namespace DAded {

class XSkillSelectionPView : public BaseView {
public:
    Child<eng::ui::List> cards{this, "list_skill"};
    Child<eng::ui::List> times{this, "list_times"};
    Child<eng::ui::Text> chosen{this, "text_des"};
};

// Before two players fight together: two cards of six or more, as often as the battle owes it.
class XSkillSelectionPPresenter : public BasePersenter<XSkillSelectionPView> {
public:
    using Offer = std::vector<SelectableSkill>;
    using Choice = std::vector<int>;  // SkillListCfg

    static eng::Task<Choice> ChooseCards(BaseBattle&, Offer);  // as BattlePrompts asks it

    void OnOpened(Offer, eng::Answer<Choice>, int owed);
    void OnUpdate(float) override;

private:
    void Ask(Offer, eng::Answer<Choice>, int owed);
    eng::Task<> AskAgain(Offer, eng::Answer<Choice>, int owed);  // once the cards of the last choice have left
    void OnSkillClick(int place);
    void ShowChosen();

    Offer offer_;
    std::optional<eng::Answer<Choice>> answer_;  // none: the choice is made
    std::vector<int> marked_;                    // places
    double shownAt_{};                           // real time; taps right after it were meant for something else
    int picks_{};
};

}
