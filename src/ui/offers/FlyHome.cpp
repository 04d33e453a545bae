#include "ui/offers/FlyHome.h"

#include "framework/UIManager.h"
#include "ui/city/CityWindow.h"

namespace ZavUroz {

eng::Task<> FlyIntoButton(eng::ui::Node& body, PlayerSystemUnlock system) {
    constexpr float moveSeconds = 0.5f, shrinkSeconds = 0.7f;
    auto* city = Tessel::UIManager::Ins().GetWindow<CityPresenter>();
    const auto* button = city ? city->GetBtnByName(eng::nameOf(system)) : nullptr;
    if (!button) co_return;
    const eng::Vec2 middle = button->toRoot({button->width / 2, button->width / 2});
    body.centrePivot();
    eng::moveTo(body, middle - eng::Vec2{body.width / 2, body.height / 2}, moveSeconds);
    co_await eng::scaleTo(body, {}, shrinkSeconds).finished();
}

}
