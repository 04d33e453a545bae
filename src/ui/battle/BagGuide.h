#pragma once

#include "meta/guide/GuideManager.h"
#include "ui/battle/BagField.h"

namespace DAded {

// The tutorial's part in the backpack: each lesson begins as soon as the player needs it and nothing else is going on.
// It also says where the hand points, and what may be touched while a step asks for something.
class BagGuide {
public:
    BagGuide(BagField&, BaseBattle&);

    void Look();  // each frame
    bool MayLift(const BagGrid::Piece&) const;
    bool MayTap() const;
    bool MustMerge() const;  // every other drop goes back to the shelf
    bool MayMoveBeds() const;

private:
    using Place = GuidePlace;
    struct Lesson;
    static const Lesson lessons[];

    const BagGrid::Piece* Find(Place) const;
    std::optional<Vec2> PointOf(Place) const;
    bool IsCalm() const;
    bool HasPlantedAll() const;
    int Wave() const { return battle_.waves.CurrentWaveIndex + 1; }
    void GiveForRoll() const;

    BagField& field_;
    BaseBattle& battle_;
    int merged_{}, leek_{};  // heroes of the player whom lessons are about
    float calm_{};           // seconds
    std::vector<eng::Sub> places_;
};

}
