// Plain bodies for modules that are still being built. Each gives way to the real one by itself, because it is weak;
// this file goes when the last one stands.
#include "engine/audio.h"

#define PENDING __attribute__((weak))

namespace eng {
PENDING int Audio::play(Channel, std::string_view, bool, float) { return 0; }

}
