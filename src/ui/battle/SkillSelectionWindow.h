#pragma once

#include "battle/entities/Player.h"
#include "framework/UIManager.h"

namespace DAded {

class SkillSelectionView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::List> cards{this, "cards/list_skill"};
};

// Three cards, one choice. The battle stands still meanwhile.
class SkillSelectionPresenter : public Tessel::BasePersenter<SkillSelectionView> {
public:
    void OnOpened(std::vector<SelectableSkill> offer, std::shared_ptr<std::vector<int>> chosen);
};

eng::Task<std::vector<int>> ChooseCards(BaseBattle&, std::vector<SelectableSkill> offer);  // for BattlePrompts

}
