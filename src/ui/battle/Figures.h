#pragma once

#include "battle/scene/BaseBattle.h"
#include "framework/Scenery.h"
#include "ui/battle/Sketch.h"

namespace DAded {

// Makes the figures of all fighters look as their values say: who burns is in flames, who is frozen is in ice. It keeps
// only what passes by itself, such as the flash of a hit.
class Figures {
public:
    Figures();
    void Hit(FighterId, Vec2 at, bool flashes);  // and a squeeze; of the wall only there
    void Dissolve(FighterId);
    void Move(BaseBattle&, float dt);
    void Draw(const BaseBattle&, Sketch&) const;
    void Clear() { figures_.clear(); }

private:
    struct Figure {
        FighterId id{};
        eng::Ref<eng::Object> root{}, figure{}, shadow{};
        eng::Ref<eng::Sprite> sprite{};
        eng::Ref<eng::Clips> clips{};
        eng::Ref<Gaze> gaze{};  // heroes have a face
        eng::Ref<FadeIn> fade{};
        eng::Vec2 size{};
        float grown{1};  // heroes, as long as there are few
        int played{};    // gestures
        // Seconds
        float age{}, sinceHit{10}, sinceFlash{10}, sinceDissolve{10}, sinceDeath{}, flagged{}, trodden{};
        // Of a wall
        std::vector<eng::Ref<eng::Sprite>> posts{};
        eng::Ref<eng::Object> dress{};
        Vec2 struck{};
    };
    Figure* Of(const Fighter&);
    void Play(Figure&, const Fighter&, bool stands);
    void MoveWall(Figure&);
    void DressWall(const Fighter&, Figure&);
    void DrawState(const Fighter&, const Figure&, Sketch&) const;
    void DrawBear(const Fighter&, const Figure&, Sketch&) const;
    void DrawDigging(const Fighter&, Vec2 size, float z, Sketch&) const;
    void Face(const Fighter&, Gaze&) const;
    void DrawFlag(const Fighter&, const Figure&, Sketch&) const;
    void DrawStars(const Fighter&, const Figure&, Sketch&) const;
    void DrawLife(const Fighter&, const Figure&, Sketch&) const;

    std::vector<Figure> figures_;  // by the place of the fighter
    struct {
        eng::PicturePtr flame, ice, shine, stone, sneeze, mound, hole, crumb, web, doze, tear, stars, thorns, bubble,
            aim, bar, star, sheep, flag, bearLine, bearBody, bearBelly, honey;
    } pictures_;
    float time_{};
    bool isInDanger_{};  // the wall is about to fall
    bool isWon_{};       // a wave just now: they leap for joy
};

}
