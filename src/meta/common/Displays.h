#pragma once

#include "engine/app.h"
#include "meta/common/Records.h"

namespace ZavUroz {
struct OpenedBoxes;

// What the rules ask windows to show. The windows register here; without them the game goes on at once.
struct Displays {
    static Displays& Ins() { return eng::ins<Displays>(); }

    using Then = std::function<void()>;
    std::function<void(std::vector<RewardShow>, Then closed, std::string title)> Rewards{};
    std::function<void(AnimStruct)> Fly{};                 // an icon flies to where it belongs, then calls back
    std::function<void(int id, bool always)> Reveal{};     // something rare; without `always` only when it is new
    std::function<void(const OpenedBoxes&)> Boxes{};       // treasure boxes, and what was in them
    std::function<void(int level, ItemCounts)> LevelUp{};  // of the player, and what he got for it
    std::function<void(Tip)> ShowTip{};                    // a short text
    std::function<void(int item, int missing, Then left)> Lack{};  // where to get it; `left`: the player goes there
    std::function<eng::Task<>()> SkippedFilm{};                    // testers see a picture in its place
    // What a reward is, beside this place of the screen; with `left` also where there is more of it.
    std::function<void(int id, eng::Vec2 place, Then left)> Explain{};

    // What was granted is shown in the next frame: by then all that belongs to it has changed, and is on disk.
    void AfterSave(std::function<void()> show);
    bool IsAboutToShow() const { return !waiting_.empty(); }

private:
    eng::Task<> SaveAndShow();

    std::vector<std::function<void()>> waiting_;
    eng::Scope tasks_;
};

}
