#include "ui/battle/BagPlan.h"

namespace DAded {
using eng::Int2, eng::Rect, eng::Vec2;

namespace {
// Layout units, at a screen 1920 high
constexpr float cellSize = 134, shelfHeight = 688, wallLine = 530, wallLineAtMost = 210, gardenRim = 60;
constexpr float awningRail = 34;  // hangs so far over the garden
constexpr float cardWidth = 262, cardHeight = 204, basketWidth = 164;
}

void BagPlan::Arrange(const BagGrid& grid, bool showsClosed, float dt) {
    Int2 low = grid.Size(), high{};
    for (int y = 0; y < grid.Size().y; y++)
        for (int x = 0; x < grid.Size().x; x++) {
            if (!showsClosed && !grid.CellAt({x, y}).open) continue;
            low = {std::min(low.x, x), std::min(low.y, y)};
            high = {std::max(high.x, x + 1), std::max(high.y, y + 1)};
        }
    const float safe = eng::ins<eng::ui::Ui>().root().safeTop();
    const float rows = float(high.y - low.y), columns = float(high.x - low.x);
    const float end = Shelf() - awningRail;
    const float line = std::clamp(Shelf() - rows * cellSize - gardenRim, wallLineAtMost + safe, wallLine + safe);
    const float size = std::min({cellSize, (end - line - gardenRim) / rows, (screen_.width - 40) / columns});
    const Vec2 middle{float(low.x + high.x) / 2, float(low.y + high.y) / 2};
    const Vec2 origin = Vec2{screen_.width / 2, (line + end) / 2} - middle * size;
    const float time = std::exchange(isBegun_, true) ? dt : 100;
    wall = Toward(wall, line, time);
    cell = Toward(cell, size, time);
    origin_ = Toward(origin_, origin, time);
}

Vec2 BagPlan::Corner(Int2 at) const { return origin_ + Vec2{float(at.x), float(at.y)} * cell; }

Vec2 BagPlan::InCells(Vec2 at) const { return (at - origin_) * (1 / cell); }

Int2 BagPlan::CellAt(Vec2 at) const {
    const Vec2 place = InCells(at);
    return {int(std::floor(place.x)), int(std::floor(place.y))};
}

float BagPlan::Shelf() const { return screen_.height - shelfHeight - eng::ins<eng::ui::Ui>().root().safeBottom(); }

Rect BagPlan::Card(std::size_t place, std::size_t count) const {
    const float cards = float(count), left = screen_.width / 2 - 496,
                room = (hasBasket ? Basket().x - 14 : screen_.width / 2 + 496) - left,
                wide = std::min(cardWidth, room / cards - 12), gap = (room - wide * cards) / (cards + 1);
    return {left + gap + (wide + gap) * float(place), Shelf() + 92, wide, cardHeight};
}

Rect BagPlan::Basket() const { return {screen_.width / 2 + 326, Shelf() + 110, basketWidth, 176}; }

Rect BagPlan::Garden() const { return {0, wall, screen_.width, Shelf() - wall}; }

Rect BagPlan::Stage() const {
    constexpr float shelf = 372;
    return {0, wall, screen_.width, Shelf() + shelf - wall};
}

}
