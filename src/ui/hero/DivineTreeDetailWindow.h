#pragma once

#include "framework/UIManager.h"
#include "ui/common/TabBar.h"

namespace ZavUroz {

class DivineTreeDetailView : public BaseView {
public:
    Child<eng::ui::Component> tree{this, "tree"};
    Child<eng::ui::Button> left{this, "btn_left"}, right{this, "btn_right"};  // to the trees beside it
    Child<eng::ui::Component> paper{this, "paper"};
    TabBar tabs{this, "paper/tabs"};
    Child<eng::ui::List> fruits{this, "paper/list_fruit"};
    Child<eng::ui::Button> mix{this, "paper/btn_mix"};
    Child<eng::ui::List> skills{this, "paper/list_tree_skill"};
    Child<eng::ui::List> hanging{this, "paper/list_fruit_skill"};
};

// One pear tree: five pears hang on it and help in every battle, and enough good ones awake the tree itself.
class DivineTreeDetailPresenter : public BasePersenter<DivineTreeDetailView> {
public:
    void OnCreated() override;
    void OnOpened();  // the first tree
    void OnOpened(int tree);
    void OnClosed() override;

private:
    void SetCurrentTree(int tree);
    void OnTabClick(int tab);
    void OnTouch(const eng::ui::Touch&);
    void RefreshView();
    void ShowFruitTabDot();
    void ShowWays();
    void ShowTree();
    void ShowFruits();
    void ShowFruit(int fruit, bool isOnTree);
    eng::Task<> OnClickMixBtn();

    int tree_{};
    int selected_{};  // the spare pear that he looks at; 0: none
    eng::Sub touched_, changed_;
};

}
