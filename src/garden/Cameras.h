#pragma once

#include "engine/scene/scene.h"

namespace garden {

// What the city's camera looks at. A finger on the free ground moves it along the garden.
class TouchCameraControl : public eng::Behaviour {
public:
    float Rate{1};
    float MinX{-2.7f}, MaxX{2.7f};

    void CameraMoveTo(eng::Vec3);  // no further than the garden reaches
    void onUpdate(float) override;

private:
    float lastX_{};  // of the finger, in pixels
    float distance_{};
    bool isDragging_{};
};

// On a camera: it glides along with that object.
class FollowCamera : public eng::Behaviour {
public:
    eng::Ref<eng::Object> target;
    bool IsThere() const;
    void onLateUpdate(float) override;
};
}
