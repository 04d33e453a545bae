#include "garden/Cameras.h"

#include "engine/device/input.h"
#include "engine/scene/physics.h"
#include "engine/ui/root.h"

#include <cmath>

namespace garden {
BEHAVIOUR(TouchCameraControl, Rate, MinX, MaxX)
BEHAVIOUR(FollowCamera, target)

void TouchCameraControl::CameraMoveTo(eng::Vec3 place) {
    object->setWorldAt({std::min(std::max(place.x, MinX), MaxX), place.y, place.z});
}

void TouchCameraControl::onUpdate(float dt) {
    constexpr float tapReach = .1f;  // units
    const auto& input = eng::ins<eng::Input>();
    const auto& root = eng::ins<eng::ui::Ui>().root();
    if (input.pressed) {
        const auto* window = root.touched();
        isDragging_ = !window || window == &root;
        lastX_ = input.at.x;
        distance_ = 0;
    }
    if (isDragging_ && input.held) {
        const float move = -(input.at.x - std::exchange(lastX_, input.at.x)) * dt * Rate;
        const eng::Vec3 at = object->worldAt();
        CameraMoveTo({at.x + move, at.y, at.z});
        distance_ += std::abs(move);
        if (distance_ > tapReach) eng::ins<eng::Physics>().forgetTap();
    }
    if (input.released) isDragging_ = false;
}

bool FollowCamera::IsThere() const {
    constexpr float near = .05f;
    return !target || std::abs(target->worldAt().x - object->at.x) < near;
}

void FollowCamera::onLateUpdate(float dt) {
    constexpr float haste = 9;  // a second: how soon it has come most of the way
    if (target) object->at.x += (target->worldAt().x - object->at.x) * (1 - std::exp(-haste * dt));
}

}
