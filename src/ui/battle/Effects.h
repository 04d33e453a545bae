#pragma once

#include "battle/scene/BaseBattle.h"

namespace DAded {

// In the file of an effect that is heard, too.
class Explosion : public eng::Behaviour {
public:
    std::string SoundFX;      // as skills name theirs
    float Attenuation{.99f};  // how loud
};

// Clouds, sparks and bolts: object files named by the table Effect. Each plays once and is used again. What a buff or
// an attribute shows goes with its bearer, again and again, as long as he has it.
class Effects {
public:
    Effects();
    void Add(const BaseBattle&, const Cue&);
    void Move(const BaseBattle&, float dt);
    void Clear();
    std::size_t Count() const { return playing_.size(); }

private:
    struct Playing {
        SceneObject* thing{};
        FighterId follows{};
        eng::Ref<eng::Object> part{};  // of his figure; none: where he is hit
        Vec2 from{}, to{};
        float age{}, seconds{}, height{};
        int lasting{};  // EffectCfg of what its host bears; 0: it plays once
        bool isBorne{};
    };
    void Bear(const BaseBattle&);
    void Bear(const Fighter&, int effect);
    MultiPlePool<SceneObject> pool_{[](const std::string& path) { return std::make_unique<SceneObject>(path); }};
    std::vector<Playing> playing_;
    std::vector<const AttributeCfg*> attributes_;  // that show something while they are not 0
};

}
