#include "ui/offers/FlyHome.h"

#include "framework/UIManager.h"
#include "ui/city/CityWindow.h"

namespace ZavUroz {

eng::Task<> FlyIntoButton(eng::ui::Node& body, PlayerSystemUnlock system) {
    constexpr float moveSeconds = 0.5f, shrinkSeconds = 0.7f;
    auto* city = Tessel::UIManager::Ins().GetWindow<CityPresenter>();
    const auto* button = city ? city->GetBtnByName(eng::nameOf(system)) : nullptr;
    if (!button) co_return;
    // A window that is shown again soon is the same one, and must not come back as small as it has left.
    const eng::Defer unfold{[body = eng::Ref<eng::ui::Node>(&body), x = body.x, y = body.y] {
        if (!body) return;
        eng::stopTweens(*body);
        body->parent()->visible = false;  // until it opens
        body->x = x, body->y = y;
        body->scaleX = body->scaleY = 1;
    }};
    const eng::Vec2 middle = button->toRoot({button->width / 2, button->width / 2});
    body.centrePivot();
    eng::moveTo(body, middle - eng::Vec2{body.width / 2, body.height / 2}, moveSeconds);
    co_await eng::scaleTo(body, {}, shrinkSeconds).finished();
}

}
