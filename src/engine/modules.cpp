#include "engine/modules.h"

#include "engine/app.h"

namespace eng {
void makeEngineModules() {}
}
