#pragma once

#include "meta/guide/GuideManager.h"
#include "ui/battle/BagField.h"

namespace DAded {

// The tutorial's part in the backpack: where its hand points, and what a new player may do while a step asks for
// something.
class BagGuide {
public:
    BagGuide(BagField&, BaseBattle&);

    bool MayLift(const BagGrid::Piece&) const;  // the step that runs asks for this one, or none does
    bool MustMerge() const;                     // every other drop goes back to the shelf
    void Done(const BagGrid::Drop&);            // the next lesson begins when its time has come

private:
    using Place = MainGame::GuidePlace;
    BagGrid::Piece* Find(Place) const;
    bool Begin(int step) const;

    BagField& field_;
    BaseBattle& battle_;
    int hero_{};  // whom the tutorial has the player merge
    std::vector<eng::Sub> places_;
};

}
