#include "engine/modules.h"

#include "engine/device/audio.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/draw/stage.h"
#include "engine/scene/physics.h"
#include "engine/tween.h"
#include "engine/ui/input.h"
#include "engine/ui/root.h"

namespace eng {
void makeEngineModules() {
    make<Prefs>();  // destroyed last: all others may keep something in it
    make<Screen>();
    make<Audio>();
    make<Input>();
    make<Physics>();
    make<Scene>();
    make<Stage>();
    make<Tweens>();
    make<ui::Ui>();
    make<ui::Keyboard>();
}
}
