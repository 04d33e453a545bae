#pragma once

#include "framework/UIManager.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class DivineTreeView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::Component> tree{this, "tree"};
    Child<eng::ui::List> skills{this, "list_skill"};
    Child<eng::ui::List> fruits{this, "list_fruit"};
    Child<eng::ui::Button> back{this, "btn_back"};
    Child<eng::ui::Button> mix{this, "btn_mix"};
    Child<eng::ui::Button> left{this, "btn_left"}, right{this, "btn_right"};  // to the trees beside it
    Child<eng::ui::Component> detail{this, "detail"};
    Child<eng::ui::Component> box{this, "detail/box"};
    Child<eng::ui::List> hanging{this, "detail/hanging/list"};
};

// The pear tree: five pears hang on it and help in every battle, and enough good ones awake the tree itself.
class DivineTreePresenter : public BasePersenter<DivineTreeView> {
public:
    void OnCreated() override;
    void OnOpened();
    void OnClosed() override;

private:
    void SetCurrentTree(int tree);
    void OnTouch(const eng::ui::Touch&);
    void CloseFruit();
    void RefreshView();
    void ShowWays();
    void ShowTree();
    void OnFruitClick(int fruit);
    void ShowFruit(int fruit, bool isOnTree = false);
    void ShowHanging(bool isChoice = false);
    void OnAttachClick();
    void Attach(int fruit, int position);
    eng::Task<> OnClickMixBtn();

    int tree_{};
    int fruit_{};  // that the player looks at; 0: none
    bool isOnTree_{};
    eng::Sub touched_, changed_;
};

}
