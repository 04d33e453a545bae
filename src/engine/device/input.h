#pragma once

#include "engine/app.h"

#include <deque>

namespace eng {
// A finger on the screen, or the mouse while its button is down.
struct TouchPoint {
    int id{};
    Vec2 at;
    bool moved{};  // in this frame
};

// What the player does with mouse, fingers and keys, in screen pixels. All readers see the same edges in one frame.
class Input : public EngineModule {
public:
    // The primary pointer: the mouse, or the finger that came down first. Both edges may fall into one frame. When the
    // first finger leaves while others stay, the pointer is released, and the next press waits until all are up: a drag
    // never jumps to another finger.
    Vec2 at;
    bool pressed{}, held{}, released{};

    std::vector<TouchPoint> touches;
    float wheel{};  // 0.1 a notch
    float rest{};   // seconds since he last did anything

    std::string typed;        // letters of this frame, as UTF-8; '\b' takes one back, '\n' is the return key
    void showKeyboard(bool);  // while a text is being written: letters only arrive then
    bool writing() const { return writing_; }

    // "F1", "Space": for developers
    bool keyPressed(std::string_view) const;
    bool keyHeld(std::string_view) const;

    // As if the player did it; seen in the next frame.
    void press(Vec2);
    void move(Vec2);
    void release();
    void pinch(Vec2 a, Vec2 b);  // two fingers: down at first, then moved; release() lifts them
    void turnWheel(float);
    void type(std::string_view);
    void key(std::string_view name, bool down);
    enum class Finger { Down, Move, Up };
    void finger(Finger, int id, Vec2 at);  // the mouse is finger 0

    void readInput() override;

private:
    struct Event {
        Finger what{};
        int id{};
        Vec2 at;
    };
    bool take(const Event&);  // false: it has to wait for the next frame

    std::deque<Event> events_;
    float turned_{};
    std::string written_;
    std::vector<std::string> keysDown_, keysPressed_, keysHeld_;
    int first_{-1};  // the finger that leads the pointer; −1 = none
    bool waits_{};   // until all fingers are up
    bool writing_{};
};
}
