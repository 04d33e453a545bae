#pragma once

#include "framework/UIManager.h"
#include "meta/hero/HeroTraining.h"

namespace ZavUroz {

class HeroInfoView : public BaseView {
public:
    Child<eng::ui::Component> stage{this, "stage"};
    Child<eng::ui::Component> panel{this, "act_main"};
    Child<eng::ui::List> forms{this, "act_main/list_form"};
    Child<eng::ui::List> skills{this, "act_main/list_skill"};
    Child<eng::ui::List> cost{this, "act_main/list_res"};
    Child<eng::ui::Button> carry{this, "act_main/btn_equip_hero"};
    Child<eng::ui::Button> giveBack{this, "act_main/btn_resolve"};
    Child<eng::ui::Button> train{this, "act_main/btn_upgrade"};
    Child<eng::ui::Button> trainFully{this, "act_main/btn_one_key_upgrade"};
};

// One hero: what he can do, what becomes of him, and his training. Somebody that the player does not own can only be
// looked at.
class HeroInfoPresenter : public BasePersenter<HeroInfoView> {
public:
    void OnCreated() override;
    void OnOpened(HeroUid);
    void OnOpened(HeroCid, int level = 1);
    void OnOpened(HeroData);  // another player's: as he would help
    void OnClosed() override;

private:
    int AttackOf(const HeroData&) const;
    void Show();
    void ShowSkills(const HeroCfg&);
    void ShowForms(const HeroCfg&);
    void ShowCost(const HeroCfg&);
    void OnHeroBtnClick();
    void OnTrained(const HeroTraining::Result&, bool isQuick = false);

    HeroData hero_;
    bool isOwn_{};
};

}
