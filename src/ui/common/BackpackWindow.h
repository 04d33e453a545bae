#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

class BackpackView : public BaseView {
public:
    Child<eng::ui::List> items{this, "ActMain/list_content"};
};

// All that the player keeps in the shed. A chest that he may choose from leads to its choice.
class BackpackPresenter : public BasePersenter<BackpackView> {
public:
    void OnOpened();
};

}
