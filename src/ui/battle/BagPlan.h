#pragma once

#include "battle/grid/BagGrid.h"
#include "engine/ui/ui.h"

#include <cmath>

namespace DAded {

// Where everything lies on the screen while the player packs: the wall, the beds behind it, the shelf with its cards,
// the basket. The beds lie in the middle, as large as there is room, and the wall makes way for many of them.
class BagPlan {
public:
    explicit BagPlan(const eng::ui::Node& screen) : screen_(screen) {}

    float wall{}, cell{};  // where the garden begins, from the top; how large a bed is
    bool hasBasket{};

    void Begin() { isBegun_ = false; }  // next time all is in its place at once, later it glides there
    void Arrange(const BagGrid&, bool showsClosed, float dt);

    eng::Vec2 Corner(eng::Int2 cell) const;
    eng::Vec2 InCells(eng::Vec2) const;  // a place on the screen
    eng::Int2 CellAt(eng::Vec2) const;
    float Shelf() const;  // where it begins
    eng::Rect Card(std::size_t place, std::size_t count) const;
    eng::Rect Basket() const;
    eng::Rect Garden() const;
    eng::Rect Stage() const;  // with the shelf

private:
    const eng::ui::Node& screen_;
    eng::Vec2 origin_;
    bool isBegun_{};
};

// How far it is from the first cell of a piece to its middle, in cells
inline eng::Vec2 MiddleOf(const RoleEntity& piece) {
    const auto reach = piece.Reaches();
    return {float(reach.from.x) + float(reach.size.x) / 2, float(reach.from.y) + float(reach.size.y) / 2};
}

inline eng::Vec2 MiddleOf(eng::Rect place) { return {place.x + place.width / 2, place.y + place.height / 2}; }

// Fast at first, and slower the nearer it is
template <class T> T Toward(T from, T to, float dt, float pace = 14) {
    return from + (to - from) * (1 - std::exp(-dt * pace));
}

}
