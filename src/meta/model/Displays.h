#pragma once

#include "engine/app.h"
#include "meta/model/Records.h"

namespace ZavUroz {

// What the rules ask windows to show. The windows register here; without them the game goes on at once.
struct Displays {
    static Displays& Ins() { return eng::ins<Displays>(); }

    std::function<void(AnimStruct)> Fly{};              // an icon flies to where it belongs, then calls back
    std::function<void(int id, bool always)> Reveal{};  // something rare; without `always` only the first time
    std::function<void(int level)> LevelUp{};           // of the player
    std::function<void(Tip)> ShowTip{};                 // a short text

    // What was granted is shown in the next frame: by then all that belongs to it has changed, and is on disk.
    void AfterSave(std::function<void()> show);

private:
    eng::Task<> SaveAndShow();

    std::vector<std::function<void()>> waiting_;
    eng::Scope tasks_;
};

}
