#include "engine/draw/atlas.h"

#include <new>
#include <sys/mman.h>

namespace eng {
namespace {
constexpr int side = 2048, large = 256, border = 1;
constexpr std::chrono::milliseconds mostPerFrame{4};  // at 60 frames a second there are 16 for everything

std::size_t bytesOf(const Patch& patch) {
    return std::size_t(patch.area.width + 2 * border) * std::size_t(patch.area.height + 2 * border) * 4;
}

void markChanged(const Sheet& sheet, Area part) {
    Area& c = sheet.changed;
    if (!c.width) c = part;
    const int right = std::max(c.x + c.width, part.x + part.width),
              bottom = std::max(c.y + c.height, part.y + part.height);
    c.x = std::min(c.x, part.x), c.y = std::min(c.y, part.y);
    c.width = right - c.x, c.height = bottom - c.y;
}
}

// Memory straight from the system: it is clear, and what is never touched costs nothing. What is filled at once needs
// no clear one.
Sheet::Sheet(Int2 size, bool isFilled) : size(size), isFilled(isFilled) {
    if (isFilled) {
        argb = static_cast<std::uint32_t*>(takePages(bytes()));
        return;
    }
    void* memory = mmap(nullptr, bytes(), PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    argb = static_cast<std::uint32_t*>(memory);
    madvise(memory, bytes(), MADV_HUGEPAGE);  // few large pieces: the system hands them out much sooner
}

Sheet::~Sheet() {
    if (isFilled)
        givePages(argb, bytes());
    else
        munmap(argb, bytes());
}

Atlas::Making::Making(Atlas& atlas) : atlas_(atlas), start_(std::chrono::steady_clock::now()) { atlas.makings_++; }
Atlas::Making::~Making() {
    if (--atlas_.makings_ == 0) atlas_.made_ += std::chrono::steady_clock::now() - start_;
}

bool Atlas::isLate() const { return made_ > mostPerFrame; }

PatchPtr Atlas::add(const Pixels& picture) {
    const auto [width, height] = picture.size;
    auto patch = std::make_shared<Patch>(room(picture.size));
    const int x = int(patch->area.x), y = int(patch->area.y);
    for (int i = -border; i < height + border; i++) {
        const std::uint32_t* from = picture.row(std::clamp(i, 0, height - 1));
        std::uint32_t* to = patch->sheet->row(y + i) + x;
        std::copy_n(from, width, to);
        to[-1] = from[0], to[width] = from[width - 1];
    }
    patch->needed = ++asked_;
    return patches_.emplace_back(std::move(patch));
}

bool Atlas::has(const PatchPtr& patch) {
    if (!patch || !patch->sheet) return false;
    const_cast<Patch&>(*patch).needed = ++asked_;
    return true;
}

// A free place for a picture, border and all.
Patch Atlas::room(Int2 size) {
    const Int2 need{size.x + 2 * border, size.y + 2 * border};
    const auto at = [&](Sheet& sheet, int x, int y) {
        markChanged(sheet, {x, y, need.x, need.y});
        return Patch{&sheet, {float(x + border), float(y + border), float(size.x), float(size.y)}};
    };
    if (std::max(need.x, need.y) > large) return at(*alone_.emplace_back(std::make_unique<Sheet>(need, true)), 0, 0);

    for (;;) {
        for (auto& shelf : shelves_) {
            const bool tooHigh = shelf.height > need.y + need.y / 4 + 4;
            if (need.y > shelf.height || tooHigh || shelf.used + need.x > side) continue;
            return at(*open_, std::exchange(shelf.used, shelf.used + need.x), shelf.y);
        }
        const int top = shelves_.empty() ? 0 : shelves_.back().y + shelves_.back().height;
        if (!open_ || top + need.y > side) {
            open_ = sheets_.emplace_back(std::make_unique<Sheet>(Int2{side, side})).get();
            shelves_ = {{0, need.y, 0}};
        } else {
            shelves_.push_back({top, need.y, 0});
        }
    }
}

bool Atlas::isAlone(const Patch& patch) const { return patch.sheet->size != Int2{side, side}; }

std::size_t Atlas::forget(std::size_t most) {
    std::ranges::sort(patches_, std::greater{}, [](auto& patch) { return patch->needed; });
    std::size_t kept = 0;
    std::erase_if(patches_, [&](auto& patch) {
        const bool isWanted = patch.use_count() > 1 && kept + bytesOf(*patch) <= most;
        if (isWanted) kept += bytesOf(*patch);
        if (!isWanted) patch->sheet = nullptr;
        return !isWanted;
    });
    std::erase_if(alone_, [&](auto& sheet) {
        return std::ranges::none_of(patches_, [&](auto& patch) { return patch->sheet == sheet.get(); });
    });
    std::ranges::sort(patches_, std::greater{}, [](auto& patch) { return patch->area.height; });
    return kept;
}

void Atlas::move(Patch& patch) {
    const Patch old = patch;
    patch = room({int(old.area.width), int(old.area.height)});
    patch.needed = old.needed;
    for (int y = -border; y < int(old.area.height) + border; y++)
        std::copy_n(old.sheet->row(int(old.area.y) + y) + int(old.area.x) - border, int(old.area.width) + 2 * border,
                    patch.sheet->row(int(patch.area.y) + y) + int(patch.area.x) - border);
}

void Atlas::tidy(std::size_t most) {
    const std::size_t pictures = patches_.size(), kept = forget(most);
    const bool isLoose = sheets_.size() > 1 && kept < bytes() / 2;
    if (patches_.size() == pictures && !isLoose) return;

    const auto before = std::exchange(sheets_, {});
    loose_ = 0;
    shelves_.clear();
    open_ = nullptr;
    for (auto& patch : patches_)
        if (!isAlone(*patch)) move(*patch);
}

bool Atlas::shrink(std::size_t limit) {
    const bool isFull = !loose_ && bytes() > limit;
    if (isFull) {
        forget(limit / 2);
        loose_ = sheets_.size();
        open_ = nullptr;
        shelves_.clear();
    }
    if (loose_) {
        loose_--;
        const auto before = std::move(sheets_.front());
        sheets_.erase(sheets_.begin());
        for (auto& patch : patches_)
            if (patch->sheet == before.get()) move(*patch);
    }
    return isFull;
}

std::size_t Atlas::bytes() const {
    std::size_t sum = 0;
    for (auto* all : {&sheets_, &alone_})
        for (auto& sheet : *all) sum += sheet->bytes();
    return sum;
}

}
