#pragma once

#include "engine/draw/pixels.h"

#include <chrono>

namespace eng {

// A large sheet of pixels that holds many small pictures, so that a whole frame is drawn from few textures.
struct Sheet {
    explicit Sheet(Int2 size, bool isFilled = false);  // by one picture, right after
    Sheet(const Sheet&) = delete;
    ~Sheet();
    std::uint32_t* row(int y) const { return argb + std::ptrdiff_t(y) * size.x; }
    std::size_t bytes() const { return std::size_t(size.x) * std::size_t(size.y) * 4; }

    Int2 size;
    bool isFilled;
    std::uint32_t* argb{};

    // For a window: its own copy of the sheet, and what has changed since it was made.
    mutable std::shared_ptr<void> texture;
    mutable Area changed;
};

// Where on a sheet a picture lies. Its outermost pixels are there twice, so that a stretched one does not fade at its
// edges.
struct Patch {
    Sheet* sheet{};  // none: the atlas has forgotten it
    Rect area;
    std::uint64_t needed{};  // when it was last asked for
};
using PatchPtr = std::shared_ptr<const Patch>;

// All pictures that are drawn just now, in the sizes in which they are drawn. It forgets those that nobody has asked
// for in a long time; whoever draws one asks has() before, and adds it anew if he must.
class Atlas {
public:
    PatchPtr add(const Pixels&);
    bool has(const PatchPtr&);
    static constexpr std::size_t usual = 12 << 20;  // what fits on one sheet, with some room to spare
    void tidy(std::size_t most = usual);  // keeps so many bytes of pictures, the latest ones, and moves them together
    // The same while frames are shown: once there is more than the limit, half of it is forgotten, and true returned.
    // From then on each frame moves what lies on one sheet, until all have moved.
    bool shrink(std::size_t limit);
    std::size_t bytes() const;  // of all sheets

    // Whoever makes a new picture holds one of these meanwhile: so it is known how long a frame has worked on such.
    class Making {
    public:
        explicit Making(Atlas&);
        ~Making();

    private:
        Atlas& atlas_;
        std::chrono::steady_clock::time_point start_;
    };
    void beginFrame() { made_ = {}; }
    bool isLate() const;  // enough for this frame: the next one makes more

private:
    struct Shelf {
        int y{}, height{}, used{};
    };
    std::size_t forget(std::size_t most);  // what is left
    void move(Patch&);
    Patch room(Int2 size);
    bool isAlone(const Patch&) const;

    std::vector<std::shared_ptr<Patch>> patches_;
    std::vector<std::unique_ptr<Sheet>> sheets_, alone_;  // a large picture has a sheet for itself
    std::size_t loose_{};                                 // so many of the first ones still have to be moved
    Sheet* open_{};                                       // the sheet that is being filled
    std::vector<Shelf> shelves_;
    std::uint64_t asked_{};  // counts what was asked for
    std::chrono::nanoseconds made_{};
    int makings_{};  // one may need another
};

}
