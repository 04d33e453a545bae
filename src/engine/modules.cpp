#include "engine/modules.h"

#include "engine/audio.h"
#include "engine/device.h"
#include "engine/input.h"
#include "engine/physics.h"
#include "engine/screen.h"
#include "engine/stage.h"
#include "engine/tween.h"
#include "engine/ui_input.h"
#include "engine/ui_root.h"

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
