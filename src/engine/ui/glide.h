#pragma once

namespace eng::ui {

// One direction of a scrolling view. It follows the finger, glides on when the finger lets go, and springs back from
// beyond its ends, all as a phone does it. Units are UI units, times are seconds.
class Glide {
public:
    float at{};    // how far it has scrolled; below 0 or above `end` only while pulled or sprung there
    float end{};   // the last place where the content still fills the view
    float view{};  // how much is seen at once

    void hold();                // a finger took it
    void pull(float by);        // the finger moved the content on by this much
    void letGo();               // it glides on as fast as it was pulled
    void letGo(float target);   // the same, and comes to rest exactly there
    float landing() const;      // where letGo() would come to rest
    void moveTo(float target);  // a smooth move of about half a second, taking the finger's speed along
    void put(float target);     // at once
    void resize(float newView, float newContent);

    bool step(float seconds);  // false: it stood still
    bool held() const { return state_ == Held; }
    bool moving() const { return state_ == Free || state_ == Sprung; }
    bool isThere() const;  // but for a few units
    float target() const;  // where it is going, or where it is

private:
    enum { Resting, Held, Free, Sprung } state_{Resting};
    void spring(float target);
    float inside(float place) const;

    float speed_{}, slowing_{};  // of the content; share of the speed lost in a second
    float target_{};             // of a spring
    float pulled_{}, hand_{};    // since the last step; where the finger would have it without the ends' resistance
};
}
