#include "framework/SceneObject.h"

#include "engine/scene/objectfile.h"
#include "engine/tween.h"

namespace Tessel {

SceneObject::SceneObject(const std::string& file)
    : object(&eng::ins<eng::Scene>().spawn(eng::load<eng::Template>(file))) {
    scale_ = object->scale;
    object->setActive(false);
}

SceneObject::~SceneObject() {
    if (object) object->destroy();
}

void SceneObject::OnGet() {
    if (!object) return;
    object->scale = scale_;
    object->setActive(true);
}

void SceneObject::OnRelease() {
    if (!object) return;
    eng::stopTweens(*object);
    object->setActive(false);
}

}
