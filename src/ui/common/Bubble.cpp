#include "ui/common/Bubble.h"

#include "engine/device/input.h"

namespace ZavUroz {
namespace {

constexpr float fromSides = 20, fromPlace = 34;

// Or when its window closes by itself.
eng::Task<> HideAtPress(eng::Ref<eng::ui::Node> shown) {
    const eng::Defer hide{[&shown] {
        if (shown) shown->visible = false;
    }};
    co_await eng::nextFrame();
    co_await eng::until([] { return eng::ins<eng::Input>().pressed; });
}

}

void ShowUntilPress(eng::ui::Window& window, eng::ui::Node& part) {
    part.visible = true;
    window.tasks.start(HideAtPress(&part));
}

void PlaceBubble(eng::ui::Component& bubble, eng::Vec2 place) {
    bubble.settle();
    const auto& root = eng::ins<eng::ui::Ui>().root();
    bubble.x = std::clamp(place.x - bubble.width / 2, fromSides, root.width - bubble.width - fromSides);
    const float above = place.y - bubble.height - fromPlace;
    bubble.y = above > root.safeTop() + fromSides ? above : place.y + fromPlace;
    bubble.box.tip = place - eng::Vec2{bubble.x, bubble.y};
}

void PlaceAbove(eng::ui::Component& bubble, eng::Vec2 place) {
    constexpr float margin = 10;  // right and below
    bubble.settle();
    const auto& root = eng::ins<eng::ui::Ui>().root();
    bubble.x = std::max(std::min(place.x - bubble.width / 2, root.width - margin - bubble.width), 0.f);
    bubble.y = std::max(std::min(place.y, root.height - margin) - fromPlace - bubble.height, root.safeTop());
    bubble.box.tip = place - eng::Vec2{bubble.x, bubble.y};
}

}
