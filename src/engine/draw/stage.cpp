#include "engine/draw/stage.h"

#include "engine/device/device.h"
#include "engine/draw/art.h"
#include "engine/draw/paint.h"
#include "engine/worker.h"

#include <unordered_map>

namespace eng {

void drawHosted(Object& object, Painter& painter) { ins<Stage>().drawHosted(object, painter); }

void Stage::paint(Painter& painter) {
    if (const Camera* camera = ins<Scene>().camera()) drawWorld(*camera, painter);
}

// What the worker still sharpens is waited for: twice where the atlas was full and has forgotten it meanwhile.
Image Stage::picture(Int2 pixels) {
    Painter& painter = ins<Painter>();
    auto& gallery = ins<Gallery>();
    const auto draw = [&] {
        gallery.isUnfinished = false;
        return painter.draw(pixels, [&] {
            painter.box({0, 0, static_cast<float>(pixels.x), static_cast<float>(pixels.y)}, {.fill = {0, 0, 0, 1}});
            App::current().paint(painter);
        });
    };
    Image whole = draw();
    for (int i = 0; i < 2 && gallery.isUnfinished; i++) {
        App::current().worker().finish();
        whole = draw();
    }
    return whole;
}

void Stage::saveShot(const std::string& png) { picture(ins<Device>().screen).save(png); }

void Stage::drawWorld(const Camera& camera, Painter& painter) {
    std::vector<Drawable*> things;
    for (Behaviour* each : ins<Scene>().all(Walk::Drawables))
        if (!each->object->top().hosted) things.push_back(static_cast<Drawable*>(each));
    gather(things);
    App::current().drawModules(canvas_);
    play(painter, painter.state.transform * camera.onto(painter.size()));
}

void Stage::drawHosted(Object& object, Painter& painter) {
    gather(object.all<Drawable>());
    play(painter, painter.state.transform * Transform::scale({1, -1}));
}

void Stage::gather(const std::vector<Drawable*>& things) {
    // The outermost group decides where a thing stands among all others, its own sort where it stands in the group.
    std::unordered_map<const Object*, std::pair<const SortGroup*, std::uint32_t>> groups;
    for (Behaviour* each : ins<Scene>().all(Walk::SortGroups))
        if (each->on()) groups[each->object] = {static_cast<SortGroup*>(each), 0};

    for (Drawable* thing : things) {
        if (!thing->on() || !thing->shown || thing->colour.a <= 0) continue;
        Canvas::Key key{.place = Canvas::place(thing->sort, thing->object->worldAt().z)};
        decltype(&groups.begin()->second) group = nullptr;
        if (!groups.empty())
            for (const Object* above = thing->object; above; above = above->parent())
                if (auto found = groups.find(above); found != groups.end()) group = &found->second;
        if (group) {
            auto& [sorts, number] = *group;
            if (!number) number = canvas_.nextNumber();
            key = {Canvas::place(sorts->sort, sorts->object->worldAt().z), number, key.place};
        }
        canvas_.add(key, Canvas::Item::Thing, 0, 1, thing);
    }
}

void Stage::play(Painter& painter, const Transform& world) {
    std::ranges::sort(canvas_.items_, {}, &Canvas::Item::key);
    const auto before = painter.state;
    for (const auto& item : canvas_.items_) {
        guarded([&] { canvas_.draw(item, painter, world); });
        painter.state = before;
    }
    canvas_.clear();
}

}
