#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

class DivineFruitDetailView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "action"};
    Child<eng::ui::List> places{this, "action/list_place"};
    Child<eng::ui::Button> attach{this, "action/buttons/btn_attach"};
    Child<eng::ui::Button> refine{this, "action/buttons/btn_refine"};
};

// What a pear does, above the spare ones of its tree: a touch there shows the next in its place.
class DivineFruitDetailPresenter : public BasePersenter<DivineFruitDetailView> {
public:
    void OnCreated() override;
    void OnOpened(int fruit, bool isOnTree) { RefreshView(fruit, isOnTree); }
    void RefreshView(int fruit, bool isOnTree);

private:
    void ShowPlaces(bool isChoice);
    void OnAttachClick();
    void Attach(int position);

    int tree_{}, fruit_{};
    bool isOnTree_{};
};

}
