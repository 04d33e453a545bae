#pragma once

#include "framework/UIManager.h"
#include "ui/battle/BagGuide.h"

namespace DAded {

class BagView : public BaseView {
public:
    Child<eng::ui::Component> hp{this, "hp"}, bond{this, "Com_Bonds"};
    Child<eng::ui::Text> hpText{this, "hp/hpText"};
    Child<eng::ui::Button> itemRefresh{this, "ItemRefresh"}, adRefresh{this, "AdRefresh"}, mix{this, "MixBtn"},
        start{this, "StartBtn"}, sure{this, "sureBtn"};
};

// Where the player packs between two waves. The garden is the field's; here are its buttons, and what a tap tells.
class BagPresenter : public BasePersenter<BagView> {
public:
    void OnCreated() override;
    void OnOpened(BaseBattle*);
    void OnUpdate(float dt) override;
    void OnClosed() override;
    const BagField& Field() const { return *field_; }

private:
    void Refresh();  // prices, buttons, the wall's health
    void ShowInfo(BagGrid::Piece&);
    void WatchFor(BagGrid::Piece&);
    void ShowBond(const BagGrid::Piece&, int card);
    void LookAtWall(float dt);
    void FollowWall();
    void OnStart();
    eng::Task<> OnRefresh();
    eng::Task<> OnAdRefresh();
    eng::Task<> OnMixRefresh();
    eng::Task<> PlayWorks();
    eng::Task<> Collect(int coins);  // of a purse, once they have arrived

    BagField* field_{};
    BaseBattle* battle_{};
    int coins_{};  // for which the buttons stand
    const BagGrid::Piece* held_{};
    std::optional<BagGuide> guide_;
    eng::Vec3 home_;  // where the camera stands in a fight
};

// The answer to BattlePrompts::Backpack: ends when the player begins the wave.
eng::Task<> PackBackpack(BaseBattle&, OpenBagMode);

}
