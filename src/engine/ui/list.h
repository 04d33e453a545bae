#pragma once

#include "engine/ui/scroll.h"

namespace eng::ui {
// Shows many alike items and uses them again; each is as new before it is drawn. A virtual list only has the items that
// are in sight, whether it scrolls itself or stands, as long as all of its items, in something that scrolls.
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
    int itemCount() const { return isVirtual ? count_ : count(); }
    Component* item(int index) const;  // null while a virtual one is out of sight
    Component& addItem();              // one at a time: flying icons, tips
    void returnItem(Component&);
    void show(int index, bool smooth = false, bool first = false);  // first: becomes the first one seen

    // From here on: for the toolkit's own classes.
    bool read(std::string_view word, std::string_view value) override;
    void reset() override;
    void measure(Axis) override;
    void arrange(Axis) override;
    float need(Axis) override;
    bool hears() const override { return !itemClick.empty() || Component::hears(); }
    void clicked(Touch&) override;
    void ended() override;
    Node* child(std::string_view name) const override;
    float stop(Axis, float near) const override;

    // Items stand side by side in lines, and the lines one below the other. A list that runs down has one item in each
    // line, one that runs to the right has a single line.
    enum class Way { Down, Right, Grid, Free } way{};
    std::string url;  // of an item
    int columns{};    // 0 = as many as fit
    int samples{};    // items that the layout itself shows
    bool isVirtual{}, centred{};

private:
    struct Cell {
        Vec2 at, size;
    };
    struct Line {
        std::size_t first{}, end{};  // cells
        float start{}, height{};
    };
    void layAcross(float room);
    void layDown(float room);
    float slack(Axis, const Cell&) const;
    bool bringIntoSight();

    Component& made();
    void spare(Component&);
    void fill(Component&, int index);

    std::function<void(Component&, int)> draw_;
    std::vector<Component*> spares_;

    std::vector<Cell> cells_;  // of the visible items, or of all items of a virtual list
    std::vector<Line> lines_;
    Vec2 length_;  // of all lines together

    // Virtual lists
    int count_{}, first_{};  // of all items; the index of the first that exists
    Vec2 unit_;              // how large the first one is
    float room_{};           // the width for which the cells were laid
    bool stale_{true}, again_{};
};
}
