#include "engine/modules.h"

#include "engine/scene.h"
#include "engine/stage.h"
#include "engine/tween.h"
#include "engine/ui_input.h"
#include "engine/ui_root.h"

namespace eng {
void makePending();
void makeEngineModules() {
    make<Scene>();
    make<Stage>();
    make<Tweens>();
    makePending();
    make<ui::Ui>();
    make<ui::Keyboard>();
}
}
