#pragma once

#include "engine/scene/scene.h"
#include "framework/Names.h"
#include "framework/ObjectPool.h"

namespace Tessel {
// A thing of the scene made from an object file and used again and again: a figure, an effect, a warning, a number. A
// released one is hidden, and its tasks and tweens have ended. A scene may go before it: then there is no object.
class SceneObject : public Pooled {
public:
    explicit SceneObject(const std::string& file);
    ~SceneObject() override;
    eng::Ref<eng::Object> object;

protected:
    void OnGet() override;
    void OnRelease() override;

private:
    eng::Vec2 scale_{};  // as its file says
};
}
