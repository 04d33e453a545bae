#pragma once

#include "engine/app.h"

namespace eng {
enum class Channel { Music, Effects, Skills };  // stopping one never cuts another
class Audio : public Module {
 public: int play(Channel, std::string_view location, bool loop = false, float volume = 1);   // voice number; 0 = no such sound
  void stop(int voice), stop(Channel);          // Music holds one track: a new one replaces it at once
  void pause(Channel), resume(Channel);  void mute(Channel, bool);
  void setPitch(float);                         // of effects started from now on
  void preload(std::string_view location); };
}
