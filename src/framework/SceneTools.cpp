#include "framework/SceneTools.h"

#include "engine/device/device.h"
#include "engine/scene/physics.h"

namespace Tessel {

float GetDuration(const eng::Particles& particles, bool allowLoop) {
    if (!particles.on) return 0;
    if (particles.loop && !allowLoop) return -1;
    if (particles.rate <= 0) return particles.delay + particles.life;
    return particles.delay + std::max(particles.duration, particles.life);
}

float GetDuration(const eng::Object& object, bool includeChildren, bool includeInactive, bool allowLoop) {
    if (auto* clips = object.get<eng::Clips>()) {
        if (clips->clips.empty()) return 0;
        float sum = -0.1f;
        for (auto& clip : clips->clips) sum += clip.seconds;
        return sum;
    }
    float longest = -1;
    for (auto* particles : object.all<eng::Particles>(includeChildren))
        if (includeInactive || particles->object->activeInTree())
            longest = std::max(longest, GetDuration(*particles, allowLoop));
    return longest;
}

namespace {
void EachLeaf(eng::Object& object, const std::function<void(eng::Object&)>& call) {
    if (object.children().empty()) return call(object);
    for (auto* child : object.children()) EachLeaf(*child, call);
}
}

void SetObjectLayer(eng::Object& object, std::string_view layerName) {
    int layer = eng::layerNamed(layerName);
    EachLeaf(object, [layer](eng::Object& leaf) { leaf.layer = layer; });
}

void SetSpriteLayer(eng::Object& object, std::string_view layerName, int sortOrder) {
    eng::Sort sort{eng::sortLayer(layerName), sortOrder};
    EachLeaf(object, [sort](eng::Object& leaf) {
        if (auto* sprite = leaf.get<eng::Sprite>()) sprite->sort = sort;
    });
}

void ClearChildren(eng::Object& object, bool saveInactiveChild) {
    for (auto* child : object.children())
        if (child->active() || !saveInactiveChild) child->destroy();
}

eng::Vec3 RandomPointInRectangle(float width, float height) {
    const auto* camera = eng::ins<eng::Scene>().camera();
    if (!camera) return {};
    const eng::Int2 screen = eng::ins<eng::Device>().screen;
    const auto beyond = [](float most, int edge) {
        const float drawn = eng::ins<eng::Random>().real(-most, most);
        return drawn > 0 ? drawn + float(edge) : drawn;
    };
    return camera->toWorld({beyond(width, screen.x), beyond(height, screen.y)});
}

eng::Vec2 RandomPointInCircle(eng::Vec2 origin, float radius) {
    return origin + eng::ins<eng::Random>().direction() * radius;
}

}
