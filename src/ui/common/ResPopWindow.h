#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

class ResPopView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::List> ways{this, "ActMain/list"};
};

// The player has too few of something: how many are missing, and the ways to get more that exist.
class ResPopPresenter : public BasePersenter<ResPopView> {
public:
    void OnOpened(int item, int missing, std::function<void()> left);
};

}
