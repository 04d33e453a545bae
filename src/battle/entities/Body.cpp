#include "battle/entities/EntityManager.h"

namespace DAded {
BEHAVIOUR(Sway, Width, RoundTime, Way)

Body::Body(const std::string& file) : SceneObject(file) {
    collider = object->getDown<eng::Collider>();
    clips = object->getDown<eng::Clips>();
    sway = object->getDown<Sway>();
    const auto point = [this](const char* name) {
        const eng::Object* found = object->find(name);
        const eng::Vec3 at = found ? object->toLocal(found->worldAt()) : eng::Vec3{};
        return Vec2{at.x, at.y};
    };
    anchor = point("AnchorPos");
    attack = point("AttPos");
    hit = point("HitPos");
    if (!object->find("HitPos")) eng::log(eng::Level::Warning, "HitPos is null : " + object->name);
}

const eng::Clip* Body::Find(std::string_view clip) const {
    const auto same = [](char a, char b) { return std::tolower(a) == std::tolower(b); };
    if (clips)
        for (const eng::Clip& each : clips->clips)
            if (std::ranges::equal(each.name, clip, same)) return &each;
    return nullptr;
}

float PlayClip(Fighter& fighter, std::string_view clip, float tempo) {
    const eng::Clip* found = fighter.body ? fighter.body->Find(clip) : nullptr;
    if (!found) return 0;
    fighter.playing.gesture = found->name;
    fighter.playing.tempo = tempo;
    fighter.playing.number++;
    return found->seconds;
}

void LoopClip(Fighter& fighter, std::string_view clip, float tempo) {
    const eng::Clip* found = fighter.body ? fighter.body->Find(clip) : nullptr;
    if (!found) return;
    fighter.playing.loop = found->name;
    fighter.playing.loopTempo = tempo;
}

}
