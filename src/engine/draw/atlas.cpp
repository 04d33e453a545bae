#include "engine/draw/atlas.h"

#include <new>
#include <sys/mman.h>

namespace eng {
namespace {
constexpr int side = 2048, border = 1;
}

// Memory straight from the system: it is clear, and what is never touched costs nothing.
Sheet::Sheet(Int2 size) : size(size) {
    void* memory = mmap(nullptr, bytes(), PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    argb = static_cast<std::uint32_t*>(memory);
}

Sheet::~Sheet() { munmap(argb, bytes()); }

Patch Atlas::add(const Pixels& picture) {
    const Int2 need{picture.size.x + 2 * border, picture.size.y + 2 * border};
    if (std::max(need.x, need.y) > side / 2) return place(sheet(need), border, border, picture);

    for (;;) {
        for (auto& shelf : shelves_) {
            const bool tooHigh = shelf.height > need.y + need.y / 4 + 4;
            if (need.y > shelf.height || tooHigh || shelf.used + need.x > side) continue;
            const int x = shelf.used;
            shelf.used += need.x;
            return place(*open_, x + border, shelf.y + border, picture);
        }
        const int top = shelves_.empty() ? 0 : shelves_.back().y + shelves_.back().height;
        if (!open_ || top + need.y > side) {
            open_ = &sheet({side, side});
            shelves_ = {{0, need.y, 0}};
        } else {
            shelves_.push_back({top, need.y, 0});
        }
    }
}

Sheet& Atlas::sheet(Int2 size) { return *sheets_.emplace_back(std::make_unique<Sheet>(size)); }

Patch Atlas::place(Sheet& sheet, int x, int y, const Pixels& picture) {
    const auto [width, height] = picture.size;
    for (int i = -border; i < height + border; i++) {
        const std::uint32_t* from = picture.row(std::clamp(i, 0, height - 1));
        std::uint32_t* to = sheet.row(y + i) + x;
        std::copy_n(from, width, to);
        to[-1] = from[0], to[width] = from[width - 1];
    }
    auto& c = sheet.changed;
    if (!c.width) c = {x, y, 0, 0};
    const int right = std::max(c.x + c.width, x + width + border),
              bottom = std::max(c.y + c.height, y + height + border);
    c.x = std::min(c.x, x - border), c.y = std::min(c.y, y - border);
    c.width = right - c.x, c.height = bottom - c.y;
    return {&sheet, {float(x), float(y), float(width), float(height)}};
}

std::size_t Atlas::bytes() const {
    std::size_t sum = 0;
    for (auto& s : sheets_) sum += s->bytes();
    return sum;
}

void Atlas::clear() {
    sheets_.clear();
    shelves_.clear();
    open_ = nullptr;
    age++;
}

}
