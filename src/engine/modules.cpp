#include "engine/modules.h"

#include "engine/scene.h"
#include "engine/ui_root.h"

namespace eng {
void makePending();
void makeEngineModules() {
    make<Scene>();
    makePending();
    make<ui::Ui>();
}
}
