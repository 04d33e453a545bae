#pragma once

#include "engine/ui_scroll.h"

namespace eng::ui {
// Shows many alike items and uses them again; each is as new before it is drawn.
class List : public Component {
public:
    std::function<Vec2(int index)> itemSize;  // only for virtual lists whose items differ in size
    Signal<int> itemClick;

    // One item a row: draw(item, row) or draw(item, row, index).
    template <class Row, class F> void setItems(std::vector<Row> rows, F draw) {
        auto shared = std::make_shared<std::vector<Row>>(std::move(rows));
        setCount(static_cast<int>(shared->size()), [shared, draw](Component& item, int index) mutable {
            auto& row = (*shared)[static_cast<std::size_t>(index)];
            if constexpr (std::is_invocable_v<F&, Component&, Row&, int>)
                draw(item, row, index);
            else
                draw(item, row);
        });
    }
    void setCount(int, std::function<void(Component& item, int index)> draw = {});
    void redraw();  // every item once more; virtual: the visible ones
    int itemCount() const;
    Component* item(int index) const;  // null while a virtual one is out of sight
    Component& addItem();              // one at a time: flying icons, tips
    void returnItem(Component&);
    void show(int index, bool smooth = false, bool first = false);  // first: becomes the first one seen
};
}
