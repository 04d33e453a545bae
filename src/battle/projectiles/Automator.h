#pragma once

#include "engine/fields.h"

#include <vector>

namespace DAded {
struct VolleyCfg;

// Drives one number of a volley's layout, from its caster's first volley on: a fan turns, breathes, or jumps from one
// angle to the next.
enum class ControlType {
    ExitPointOffset,
    Pitch,
    SpreadDegrees,
    SpreadRadius,
    CenterRotation,
    SpreadY,
    SpreadX,
    ParentRotation
};
enum class ControlBehavior { SinglePass, Continuous, PingPong, Randomized };
struct Automator {
    ControlType Destination{};
    ControlBehavior Behavior{};
    int InitialDelay{};  // ticks of 1/60 s
    // From one value to the other, as fast as Speed says, in units a second
    float From{}, To{}, Speed{1};
    bool Ease{};
    eng::Curve Curve{};  // of fewer than two points: a straight line
    int TotalCycles{};   // 0: no end
    // Or from one step to the next
    std::vector<float> Steps{};
    float Interval{1};       // quarters of a second
    int TriggerPasses{};     // steps; 0: no end
    bool AutoSyncTrigger{};  // each step sends at once, and then for so many ticks; 0: 45
    float AutoSyncDuration{};
    bool KeepFiringOnExit{};  // after the last step it sends on without a pause
};
FIELDS(Automator, Destination, Behavior, InitialDelay, From, To, Speed, Ease, Curve, TotalCycles, Steps, Interval,
       TriggerPasses, AutoSyncTrigger, AutoSyncDuration, KeepFiringOnExit)

// One that is at work.
class AutomatorRun {
public:
    // The value for this moment. Yes: a step has just been taken.
    bool Run(const Automator&, float dt);
    float Value() const { return value_; }
    bool HasBegun() const { return hasBegun_; }
    bool IsOver() const { return isOver_; }

private:
    void Glide(const Automator&, float dt);
    bool Step(const Automator&, float dt);

    float waited_{}, time_{}, value_{}, before_{};
    int cycles_{}, index_{-1};
    bool hasBegun_{}, isOver_{}, isFalling_{}, isForward_{};
};

float& NumberOf(VolleyCfg&, ControlType);  // of the layout

}
