#include "ui/common/CommonRulesWindow.h"

#include "framework/WindowExample.h"

namespace ZavUroz {

WINDOW(CommonRules, "CommonRulesWin", UILayer::TopWin, CacheTime::Once)
EXAMPLE(CommonRules, "Pests come at night.\nHeroes sleep by day.\nWhoever waters them is their friend.")

void ShowRulesOnTap(eng::ui::Node& button, std::string text) {
    button.click.set([text = std::move(text)] { UIManager::Ins().ShowWindow<CommonRulesPresenter>(text); });
}

}
