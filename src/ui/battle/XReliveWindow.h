#pragma once

#include "battle/scene/BaseBattle.h"
#include "framework/UIManager.h"

namespace DAded {

class XReliveView : public BaseView {
public:
    Child<eng::ui::Button> ad{this, "ActMain/ways/btn_ad"};
    Child<eng::ui::Button> diamond{this, "ActMain/ways/btn_diamond"};
    Child<eng::ui::Button> guideFree{this, "ActMain/ways/btn_guideFree"};
    Child<eng::ui::Button> close{this, "ActMain/btn_close"};
};

// The wall has fallen, and the player may build it up again, once: for diamonds or a video, or for nothing as long as
// he has not come to the shop.
class XRelivePresenter : public BasePersenter<XReliveView> {
public:
    static eng::Task<bool> Ask(BaseBattle&);  // as BattlePrompts does

    void OnOpened(eng::Answer<bool> isPaid);
    void OnClosed() override;

private:
    enum class EReliveType { Ad = 1, Dimond };  // as reports know them
    void ShowPests(const BattleResult&);
    void Relive(EReliveType);
    void Dimond();
    eng::Task<> Ad();

    eng::Answer<bool> isPaid_;
    bool isVideoAsked_{};
};

}
