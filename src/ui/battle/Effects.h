#pragma once

#include "battle/scene/BaseBattle.h"

namespace DAded {

// Clouds, sparks and bolts: object files named by the table Effect. Each plays once and is used again.
class Effects {
public:
    void Add(const BaseBattle&, const Cue&);
    void Move(const BaseBattle&, float dt);
    void Clear();
    std::size_t Count() const { return playing_.size(); }

private:
    struct Playing {
        SceneObject* thing{};
        FighterId follows{};
        Vec2 from{}, to{};
        float age{}, seconds{};
    };
    MultiPlePool<SceneObject> pool_{[](const std::string& path) { return std::make_unique<SceneObject>(path); }};
    std::vector<Playing> playing_;
};

}
