#pragma once

#include "battle/scene/BaseBattle.h"
#include "framework/UIManager.h"
#include "ui/battle/XCommonTools.h"

namespace DAded {

void FillCard(eng::ui::Component&, const SelectableSkill&);

class SkillSelectionView : public BaseView {
public:
    Child<eng::ui::List> cards{this, "list_skill"};
    Child<eng::ui::Button> refresh{this, "ways/btn_refresh"};
    Child<eng::ui::Button> all{this, "ways/btn_all"};
    Child<eng::ui::Text> progress{this, "text_count_down"};
};

// A new level: the player chooses one of the cards, or gets all for a video. It stays open as long as the battle owes
// him choices. Battles that cannot wait choose for him after a while.
class SkillSelectionPresenter : public BasePersenter<SkillSelectionView> {
public:
    using Offer = std::vector<SelectableSkill>;
    using Choice = std::vector<int>;  // SkillListCfg

    static eng::Task<Choice> ChooseCards(BaseBattle&, Offer);  // as BattlePrompts asks it

    void OnCreated() override;
    void OnOpened(Offer, eng::Answer<Choice>);
    void OnUpdate(float) override;
    void OnClosed() override;

private:
    void Ask(Offer, eng::Answer<Choice>);
    void SetSelectableSkill(Offer);
    void SetTimes();
    void ShowProgress();
    void ClickSkill(int place);
    void Choose(Choice);
    void CountDown(float dt);
    eng::Task<> ClickRefresh();
    eng::Task<> ClickSelectAll();
    using Self = SkillSelectionPresenter;
    eng::Task<> Watch(XCommonTools::EAdFor, const char* button, const char* textKey, void (Self::*pay)());
    void Refresh();
    void TakeAll();
    Choice All() const;  // the cards that are offered
    eng::Task<> PlayListTransition();

    Offer offer_;
    std::optional<eng::Answer<Choice>> answer_;  // none: the choice is made
    std::vector<int> marked_;                    // places
    int selectCount_{1};
    double deafUntil_{};  // real time, for both buttons
    float counted_{};     // seconds
    bool wasRefreshed_{}, isVideoAsked_{}, isLesson_{};
    eng::Scope reveal_;
};

}
