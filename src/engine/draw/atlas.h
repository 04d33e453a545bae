#pragma once

#include "engine/draw/pixels.h"

namespace eng {

// A large sheet of pixels that holds many small pictures, so that a whole frame is drawn from few textures.
struct Sheet {
    explicit Sheet(Int2 size);
    Sheet(const Sheet&) = delete;
    ~Sheet();
    std::uint32_t* row(int y) const { return argb + std::ptrdiff_t(y) * size.x; }
    std::size_t bytes() const { return std::size_t(size.x) * std::size_t(size.y) * 4; }

    Int2 size;
    std::uint32_t* argb{};

    // For a window: its own copy of the sheet, and what has changed since it was made.
    mutable std::shared_ptr<void> texture;
    mutable Area changed;
};

// Where on a sheet a picture lies. Its outermost pixels are there twice, so that a stretched one does not fade at its
// edges.
struct Patch {
    Sheet* sheet{};
    Rect area;
    explicit operator bool() const { return sheet; }
};

class Atlas {
public:
    Patch add(const Pixels&);
    std::size_t bytes() const;
    void clear();  // every patch is void afterwards

    int age{};  // grows with each clear()
private:
    struct Shelf {
        int y{}, height{}, used{};
    };
    Patch place(Sheet&, int x, int y, const Pixels&);
    Sheet& sheet(Int2 size);

    std::vector<std::unique_ptr<Sheet>> sheets_;
    Sheet* open_{};  // the sheet that is being filled
    std::vector<Shelf> shelves_;
};

}
