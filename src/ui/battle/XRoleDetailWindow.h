#pragma once

#include "battle/scene/BaseBattle.h"
#include "framework/UIManager.h"

namespace DAded {

class XRoleDetailView : public BaseView {
public:
    Child<eng::ui::Component> action{this, "action"};
    Child<eng::ui::Button> back{this, "action/btn_back"}, sell{this, "action/btn_sell"};
};

// What a hero in the backpack can do at his star, and what selling him brings.
class XRoleDetailPresenter : public BasePersenter<XRoleDetailView> {
public:
    void OnOpened(const BaseBattle*, const RoleEntity*, std::function<void()> sell);

private:
    bool MaySell(const BaseBattle&, const RoleEntity&) const;
};

}
