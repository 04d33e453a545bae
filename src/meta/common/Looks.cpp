#include "meta/common/Looks.h"

#include "engine/assets.h"
#include "engine/device/device.h"

#include <strings.h>

namespace MainGame::CommonTools {
using namespace eng;

void SetSpriteByFGUI(Sprite& sprite, const std::string& packageName, const std::string& texName, Vec2 box, Vec2 pivot,
                     float pixelsPerUnit) {
    auto picture = ins<ui::Ui>().picture("ui://" + packageName + "/" + texName);
    const float width = picture->pixels.x, height = picture->pixels.y;
    sprite.picture = cut(picture, {0, 0, width, height}, pivot, pixelsPerUnit);
    sprite.size = width > height ? Vec2{box.x, box.y * height / width} : Vec2{box.x * width / height, box.y};
}

Object& CreatEffect(ui::Graph& graph, const std::string& path, Vec2 scale) {
    if (auto* shown = graph.hosted(); shown && shown->name == path) return *shown;
    Object& effect = ins<Scene>().spawn(load<Template>(path));
    effect.name = path;
    if (scale != Vec2{}) effect.scale = scale;
    graph.host(effect);
    return effect;
}

Vec3 GetTransList_CenterForPosition(const std::vector<Object*>& objects, Vec2& size) {
    Vec3 least = objects.at(0)->worldAt(), most = least;
    for (const auto* object : objects) {
        const Vec3 at = object->worldAt();
        least = {std::min(least.x, at.x), std::min(least.y, at.y), std::min(least.z, at.z)};
        most = {std::max(most.x, at.x), std::max(most.y, at.y), std::max(most.z, at.z)};
    }
    size = (most - least).xy();
    return (least + most) * .5f;
}

bool IsPad() {
    const std::string model(trimmed(ins<Device>().model));
    return strncasecmp(model.c_str(), "ipa", 3) == 0;
}

std::vector<Vec3> GetCubicBeizerList(Vec3 start, Vec3 control, Vec3 end, int count) {
    std::vector<Vec3> points;
    for (int i = 1; i <= count; i++) {
        const float t = float(i) / count, u = 1 - t;
        points.push_back(start * (u * u) + control * (2 * u * t) + end * (t * t));
    }
    return points;
}

std::vector<Vec3> GenerateRandomPositions(Vec3 centre, float radius, int count) {
    std::vector<Vec3> points;
    for (int i = 0; i < count; i++) points.push_back(centre + heading(i * 360.f / count) * radius);
    return points;
}

}
