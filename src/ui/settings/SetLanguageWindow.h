#pragma once

#include "framework/GameFacade.h"
#include "framework/Window.h"

namespace ZavUroz {

class SetLanguageView : public Tessel::BaseView {
public:
    Tessel::Child<eng::ui::List> list{this, "ActMain/list"};
    Tessel::Child<eng::ui::Button> submit{this, "ActMain/btn_submit"};
};

// All languages by their own names. Another one loads the city anew.
class SetLanguagePresenter : public Tessel::BasePersenter<SetLanguageView> {
public:
    void OnOpened();

private:
    Tessel::LanguageEnum marked_{};
};

}
