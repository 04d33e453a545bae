#pragma once

#include "framework/GameFacade.h"
#include "framework/Window.h"

namespace ZavUroz {

class SetLanguageView : public BaseView {
public:
    Child<eng::ui::List> list{this, "ActMain/list"};
    Child<eng::ui::Button> submit{this, "ActMain/btn_submit"};
};

// All languages by their own names. Another one loads the city anew.
class SetLanguagePresenter : public BasePersenter<SetLanguageView> {
public:
    void OnOpened();

private:
    LanguageEnum marked_{};
};

}
