#pragma once

#include "framework/Window.h"
#include "meta/city/Define.h"
#include "meta/player/Define.h"

namespace ZavUroz {

class MainTagView : public BaseView {
public:
    Child<eng::ui::Component> tabs{this, "BottomBar/com_tag"};
    Child<eng::ui::Node> hand{this, "action_btn"};
};

// The bar of tabs below the city and its large windows. A tab opens its window and closes those of the others; it
// appears as soon as that window exists.
class MainTagPresenter : public BasePersenter<MainTagView> {
public:
    void OnCreated() override;
    void OnOpened() { Refresh(); }
    void OnUpdate(float) override;

    bool BottomTagChange(EMainBtnTag);  // no: that tab is still locked, and the player is told until when
    void ShowHeroHandAnim();            // a finger points at the heroes until the next touch
    const eng::ui::Node* ButtonOf(PlayerSystemUnlock) const;  // null: that has no tab

private:
    void Refresh();

    EMainBtnTag selected_{EMainBtnTag::Combat};
    double lastChange_{-1}, handUntil_{};  // real time
    eng::Sub changed_;
};

// For GoTo: the tab of that part of the game, if it has one.
const EMainBtnTag* TabOf(PlayerSystemUnlock);

}
