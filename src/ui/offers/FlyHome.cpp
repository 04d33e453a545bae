#include "ui/offers/FlyHome.h"

#include "framework/UIManager.h"
#include "ui/city/CityWindow.h"
#include "ui/city/MainTagWindow.h"

namespace ZavUroz {

// One at the side of the city, or a tab
static const eng::ui::Node* FindButton(PlayerSystemUnlock system) {
    const auto& windows = UIManager::Ins();
    auto* city = windows.GetWindow<CityPresenter>();
    if (const auto* button = city ? city->GetBtnByName(eng::nameOf(system)) : nullptr) return button;
    const auto* tabs = windows.GetWindow<MainTagPresenter>();
    return tabs ? tabs->ButtonOf(system) : nullptr;
}

eng::Task<> FlyIntoButton(eng::ui::Node& body, PlayerSystemUnlock system) {
    constexpr float moveSeconds = 0.5f, shrinkSeconds = 0.7f;
    const auto* button = FindButton(system);
    if (!button) co_return;
    // A window that is shown again soon is the same one, and must not come back as small as it has left.
    const eng::Defer unfold{[body = eng::Ref<eng::ui::Node>(&body), x = body.x, y = body.y] {
        if (!body) return;
        eng::stopTweens(*body);
        body->parent()->visible = false;  // until it opens
        body->x = x, body->y = y;
        body->scaleX = body->scaleY = 1;
    }};
    const eng::Vec2 middle = button->toRoot({button->width / 2, std::min(button->width, button->height) / 2});
    body.centrePivot();
    eng::moveTo(body, middle - eng::Vec2{body.width / 2, body.height / 2}, moveSeconds);
    co_await eng::scaleTo(body, {}, shrinkSeconds).finished();
}

}
