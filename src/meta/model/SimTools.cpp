#include "meta/model/SimTools.h"

#include "framework/SceneManager.h"
#include "meta/model/GameConfig.h"

namespace ZavUroz::SimTools {

bool IsInCity() {
    const auto* scene = Tessel::SceneManager::Ins().CurScene();
    return scene && scene->Name == SceneConfig::SimSceneName;
}

}
