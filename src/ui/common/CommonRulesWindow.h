#pragma once

#include "framework/Window.h"

namespace ZavUroz {

// How a feature is played, in its own words.
class CommonRulesPresenter : public BasePersenter<> {
public:
    void OnOpened(std::string text) { view->content->set("action/com_rule/des", text); }
};
void ShowRulesOnTap(eng::ui::Node& button, std::string text);

}
