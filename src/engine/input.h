#pragma once

#include "engine/app.h"

namespace eng {
struct TouchPoint { int id{}; Vec2 at; bool moved{}; };
class Input : public Module {                   // all in screen pixels; several readers see the same edge in one frame
 public: Vec2 at;  bool pressed{}, held{}, released{};   // primary pointer: the mouse, or the finger that came down first; both edges may fall into one frame
  std::vector<TouchPoint> touches;  float wheel{};       // wheel: 0.1 a notch, this frame
  std::string typed;                            // letters written in this frame, as UTF-8; '\b' takes one back, '\n' is the return key
  void showKeyboard(bool);                      // while a text is being written: letters only arrive then
  bool keyPressed(std::string_view) const, keyHeld(std::string_view) const;   // "F1", "Space"; developer use
  void press(Vec2), move(Vec2), release(), pinch(Vec2 a, Vec2 b), turnWheel(float), type(std::string_view);   // as if the user did it; seen in the next frame
};
}
