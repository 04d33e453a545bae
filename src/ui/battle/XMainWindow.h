#pragma once

#include "framework/UIManager.h"
#include "ui/battle/BondBar.h"
#include "ui/battle/PPVEPanel.h"
#include "ui/battle/WallBar.h"

namespace DAded {

class XMainView : public BaseView {
public:
    Child<eng::ui::Text> wave{this, "plank/WaveText"};
    Child<eng::ui::Text> time{this, "plank/TimeText"};
    Child<eng::ui::Component> coins{this, "lab_exp"};
    Child<eng::ui::Text> score{this, "AtkText"};
    Child<eng::ui::Component> pumpkin{this, "comp_pumpkin"};
    Child<eng::ui::Progress> level{this, "ExpBar"};
    Child<eng::ui::Progress> wall{this, "wallBar"};
    Child<eng::ui::Button> pause{this, "btn_pause"};
    Child<eng::ui::Button> arenaPause{this, "btn_arena_pause"};
    Child<eng::ui::Button> speed{this, "btn_speed"};
    Child<eng::ui::Button> book{this, "btn_pictorial"};
    Child<eng::ui::Button> buffs{this, "icon_buff"};
    Child<eng::ui::Component> buffPanel{this, "com_buff"};
    Child<eng::ui::List> elements{this, "elements_list"};
    Child<eng::ui::Component> elementTip{this, "com_element"};
    Child<eng::ui::List> bonds{this, "bonds_list"};
    Child<eng::ui::Component> bondWord{this, "Com_Bonds"};
};

// What the player sees over a battle: the wave, its clock, his coins and his level, the wall, and a button for each
// bond. It reads the battle once a frame and touches only what has changed.
class XMainPresenter : public BasePersenter<XMainView> {
public:
    void OnCreated() override;
    void OnOpened();
    void OnUpdate(float) override;

    void RefreshPictorialShow();           // whether the player has the picture book
    void SetPictorialNewShow(bool isNew);  // it has a page that nobody has looked at
    eng::Vec2 GetPictorialBtnPos() const;  // where the book flies when it is closed for the first time

private:
    void ShowCounters(const BaseBattle&);
    eng::Task<> CountUp(std::int64_t now, std::int64_t to);
    void WriteScore(std::int64_t);
    void ShowPumpkin(bool isOpen);
    void ShowWall(const BaseBattle&);
    void ShowFight();
    void HideFight();
    void ShowElements(const BaseBattle&);
    void ShowLevelBuffs(const BaseBattle&);
    void UpdateSpeed();
    void OnClickSpeed();
    void Notice(const BaseBattle&, const Cue&);
    void FlyCoins(const Cue&);
    void ShowBand(const char* name, const char* transition, int ms);
    void HideBands();
    eng::Task<> RevealBuffs();
    void LookAtPests(const BaseBattle&);
    eng::Task<> LookForNews(int monster);

    struct {                                  // what it shows just now
        std::pair<int, int> wave{}, level{};  // and how many there are; and its experience
        int time{-1}, coins{-1};
        std::int64_t score{};
        bool isFight{}, isPacking{}, isPumpkinNight{}, isInDanger{}, isLate{};
        std::vector<int> pests{};  // XMonsterCfg, of this wave
    } shown_;
    BondBar bonds_{ECamp::Player};
    WallBar wallBar_;
    PPVEPanel ppve_;
    eng::Sub introduced_, bookAsked_;
    eng::Scope bands_;  // who comes, until the fight is over
};

}
