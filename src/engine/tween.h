#pragma once

#include "engine/fields.h"
#include "engine/scene.h"

namespace eng::ui { class Node; }
namespace eng {
enum class Ease { Linear, SineIn, SineOut, SineInOut, QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut, CubicInOut, QuartIn, QuartOut,
  QuartInOut, QuintIn, QuintOut, QuintInOut, ExpoIn, ExpoOut, ExpoInOut, CircIn, CircOut, CircInOut, ElasticIn, ElasticOut, ElasticInOut,
  BackIn, BackOut, BackInOut, BounceIn, BounceOut, BounceInOut };
NAMES(Ease, Linear, SineIn, SineOut, SineInOut, QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut, CubicInOut, QuartIn, QuartOut,
  QuartInOut, QuintIn, QuintOut, QuintInOut, ExpoIn, ExpoOut, ExpoInOut, CircIn, CircOut, CircInOut, ElasticIn, ElasticOut, ElasticInOut,
  BackIn, BackOut, BackInOut, BounceIn, BounceOut, BounceInOut)
float ease(Ease, float u, float overshoot = 1.70158f, float period = 0);   // period 0 = 0.3, ElasticInOut 0.45; unknown = QuadOut

class Tween {                                   // a handle; calls on a finished one do nothing
 public: Tween& ease(Ease);  Tween& ease(Curve);  Tween& after(float seconds);  Tween& clock(Clock);
  Tween& repeat(int times, bool back = false);  // −1 = for ever; back = there and back in turn
  Tween& snap();                                // whole numbers only
  Tween& onStep(std::function<void()>);  Tween& onDone(std::function<void()>);
  void stop(bool toEnd = false);  bool running() const;
  Wait finished(); };                           // ends with the tween, for whatever reason

Tween tween(Tracked& owner, float seconds, std::function<void(float part)>);   // the general form: part runs 0..1 through the ease
Tween moveTo(Object&, Vec3 world, float seconds);       Tween moveLocal(Object&, Vec3, float seconds);
Tween scaleTo(Object&, Vec2, float seconds);            Tween turnBy(Object&, float degrees, float seconds);   // any number of turns
Tween moveTo(ui::Node&, Vec2, float seconds);           Tween scaleTo(ui::Node&, Vec2, float seconds);
Tween turnBy(ui::Node&, float degrees, float seconds);  Tween fadeTo(ui::Node&, float alpha, float seconds);
void stopTweens(Tracked& owner);                // of an object: also of everything below it
}
