#pragma once

#include "engine/scene/scene.h"

namespace eng::ui {
class Node;
}

namespace eng {
enum class Ease {
    Linear,
    SineIn,
    SineOut,
    SineInOut,
    QuadIn,
    QuadOut,
    QuadInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    QuartIn,
    QuartOut,
    QuartInOut,
    QuintIn,
    QuintOut,
    QuintInOut,
    ExpoIn,
    ExpoOut,
    ExpoInOut,
    CircIn,
    CircOut,
    CircInOut,
    ElasticIn,
    ElasticOut,
    ElasticInOut,
    BackIn,
    BackOut,
    BackInOut,
    BounceIn,
    BounceOut,
    BounceInOut,
};
NAMES(Ease, Linear, SineIn, SineOut, SineInOut, QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut, CubicInOut, QuartIn,
      QuartOut, QuartInOut, QuintIn, QuintOut, QuintInOut, ExpoIn, ExpoOut, ExpoInOut, CircIn, CircOut, CircInOut,
      ElasticIn, ElasticOut, ElasticInOut, BackIn, BackOut, BackInOut, BounceIn, BounceOut, BounceInOut)

// The overshoot is that of Back and the amplitude of Elastic. Period 0: 0.3, and 0.45 for ElasticInOut.
float ease(Ease, float part, float overshoot = 1.70158f, float period = 0);  // unknown = QuadOut

// A movement that is under way: a value runs from what it is to what it shall be. Calls on a finished one do nothing.
class Tween {
public:
    Tween& ease(Ease);  // QuadOut unless told otherwise
    Tween& ease(Curve);
    Tween& after(float seconds);
    Tween& clock(Clock);                          // Real for what belongs to the UI, else Game
    Tween& repeat(int times, bool back = false);  // so often in all, −1 = for ever; back = there and back in turn
    Tween& snap();                                // whole numbers only
    Tween& onStep(std::function<void()>);
    Tween& onDone(std::function<void()>);  // not when it is stopped, and not when its owner is destroyed

    void stop(bool toEnd = false);  // toEnd: puts the value where it shall be first, and runs onDone
    bool running() const;
    Wait finished();  // ends with the tween, for whatever reason

private:
    friend class Tweens;
    struct Run;
    std::weak_ptr<Run> run_;
};

// The general form: part runs from 0 to 1 through the ease.
Tween tween(Tracked& owner, float seconds, std::function<void(float part)>);
Tween tween(ui::Node& owner, float seconds, std::function<void(float part)>);

Tween moveTo(Object&, Vec3 world, float seconds);
Tween moveLocal(Object&, Vec3, float seconds);
Tween scaleTo(Object&, Vec2, float seconds);
Tween turnBy(Object&, float degrees, float seconds);  // any number of turns

Tween moveTo(ui::Node&, Vec2, float seconds);
Tween scaleTo(ui::Node&, Vec2, float seconds);
Tween turnBy(ui::Node&, float degrees, float seconds);

void stopTweens(Tracked& owner);  // of an object: also of everything below it

// All tweens that run, in the order in which they began.
class Tweens : public EngineModule {
public:
    using Apply = std::function<void(float part, bool snapped)>;  // snapped: whole numbers only
    Tween start(Tracked& owner, Clock, float seconds, Apply);
    void stop(const std::function<bool(const Tracked&)>& which);
    void motion(float game, float real) override;

private:
    std::vector<std::shared_ptr<Tween::Run>> runs_;
};
}
