#pragma once

#include "engine/draw/draw.h"
#include "engine/events.h"

namespace ZavUroz {

// What gestures tell. Places are in the world.
struct ScaleEvent {
    float Dis{};  // change of the distance between two fingers
};
struct MoveEvent {
    eng::Vec3 OldWPos, NewWPos;
};
struct DownEvent {
    eng::Vec3 WPos;
};
struct UpEvent {
    eng::Vec3 Pos;
    int State{};
};
struct MoveUpInertance {
    eng::Vec3 Offset;
};

namespace EventConfig {
inline constexpr eng::Event<ZavUroz::ScaleEvent> ScaleEvent{301};
inline constexpr eng::Event<ZavUroz::MoveEvent> MoveEvent{302};
inline constexpr eng::Event<ZavUroz::DownEvent> LongPressEvent{303};
inline constexpr eng::Event<ZavUroz::DownEvent> DownEvent{304};
inline constexpr eng::Event<ZavUroz::UpEvent> UpEvent{305};
inline constexpr eng::Event<ZavUroz::MoveUpInertance> MoveUpInertance{307};
inline constexpr eng::Event<> MultFingers{308};
}

// Turns what fingers, mouse and wheel do into gestures on the world: press, drag, long press, pinch, and the drift
// after a drag. Whoever needs them owns one, calls Update each frame and hears these events. Nobody does today: the
// city's camera follows the finger by itself.
class InputController {
public:
    void Init(eng::Camera& camera) { camera_ = camera; }
    void Update();

    enum MouseUpType { OnNone, OnDownUp, OnMoveUp, OnLongUp };  // UpEvent.State: what the release ends

private:
    void Pinch();
    void Release();
    void Hold();
    void Drift();
    eng::Vec3 World(eng::Vec2 screen) const { return camera_ ? camera_->toWorld(screen) : eng::Vec3{}; }

    enum class InputType { None, MouseDown, MouseMove, LongPress, TwoScale };

    eng::Ref<eng::Camera> camera_;
    InputType type_{};
    eng::Vec2 before_;        // the pointer in the last frame
    float heldFor_{};         // seconds
    float fingerDistance_{};  // of two fingers in the last frame; 0: unknown
    eng::Vec3 speed_;         // of the drag, in units a second
};

}
