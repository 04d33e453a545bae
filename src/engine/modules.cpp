#include "engine/modules.h"

#include "engine/scene.h"

namespace eng {
void makeEngineModules() {
    make<Scene>();
}
}
