#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

class PropSelectView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "action"};
    Child<eng::ui::List> props{this, "action/list_item"};
    Child<eng::ui::Button> submit{this, "action/btn_submit"};
};

// What a chest may hold. Whoever has some of them says how many he opens for what, and opens them all at once.
class PropSelectPresenter : public BasePersenter<PropSelectView> {
public:
    void OnOpened(int chest);

protected:
    bool isToChoose_{true};

private:
    struct Prop {
        int id{}, count{};  // what one chest gives
        int chests{};       // that the player opens for it
    };
    void Refresh();
    int Chosen() const;
    void Submit();

    int chest_{};
    std::vector<Prop> props_;
};

// The same for whoever only asks what is in it.
class PropSelectInfoPresenter : public PropSelectPresenter {
public:
    PropSelectInfoPresenter() { isToChoose_ = false; }
};

}
