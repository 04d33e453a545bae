/*
 * Fills a list with items, places them in lines and keeps spare ones for use again. Layout runs
 * through X before Y: layAcross builds the cells and lines, layDown gives them their heights, and
 * arrange hands the results to the items. A virtual list has cells for all its items but nodes
 * only for an unbroken run that begins at first_, so child n is item first_ + n, and each step
 * that adds or removes nodes must keep to that. stale_ says that the cells no longer fit and must
 * not be searched for what is in sight.
 */
#include "engine/ui/list.h"

#include "engine/ui/root.h"

#include <charconv>
#include <cmath>

namespace eng::ui {
constexpr std::size_t kSpares = 40;  // items kept for use again
constexpr float kAhead = 120;        // units around the view in which virtual items are made ready
constexpr int kMostSamples = 200;    // items that a layout may ask for

static float& part(Vec2& v, Axis a) { return a == Axis::X ? v.x : v.y; }

namespace {
constexpr Word<List> words[]{
    {"item", [](List& l, std::string_view v) { l.url = v; }},
    {"flow",
     [](List& l, std::string_view v) {
         // Anything else runs down, so the empty value that clearWords passes leads back to the
         // default.
         l.way = v == "right"  ? List::Way::Right
                 : v == "grid" ? List::Way::Grid
                 : v == "free" ? List::Way::Free
                               : List::Way::Down;
     }},
    {"columns", [](List& l, std::string_view v) { l.columns = parseInt(v); }},
    {"count", [](List& l, std::string_view v) { l.samples = std::clamp(parseInt(v), 0, kMostSamples); }},
    {"virtual", [](List& l, std::string_view v) { l.isVirtual = readYes(v, false); }},
    {"align", [](List& l, std::string_view v) { l.centred = v == "center"; }},
};
}

bool List::read(std::string_view word, std::string_view value) {
    return readWord(*this, words, word, value) || Component::read(word, value);
}

// Its items stay, to be used again.
void List::reset() {
    while (count()) spare(*static_cast<Component*>(at(count() - 1)));
    // The old drawing function goes before setCount, so the samples below appear just as the
    // layout made them.
    draw_ = {};
    first_ = 0;
    itemSize = {};
    itemClick.clear();
    clearWords(*this, words);
    Component::reset();
    // Only a list whose layout says nothing about scrolling gets this default, which follows the
    // direction of its items.
    if (!element() || element()->value("scroll").empty())
        Component::read("scroll", way == Way::Right ? "x" : way == Way::Free ? "no" : "y");
    setCount(samples);
}

void List::ended() {
    // Spares were taken out of the children, so the list has to destroy them itself.
    for (auto* item : spares_) item->destroy();
    Component::ended();
}

Node* List::child(std::string_view name) const {
    // A name that begins with digits is an index: "3" finds the fourth item. The index stays -1 if
    // there is no number, and the name is then looked up as usual.
    int index = -1;
    std::from_chars(name.data(), name.data() + name.size(), index);
    return index >= 0 ? item(index) : Component::child(name);
}

// ---- Items ----

Component& List::made() {
    if (!spares_.empty()) {
        auto* item = spares_.back();
        spares_.pop_back();
        return *item;
    }
    auto* item = ins<Ui>().create(url);
    // Without a usable item the list still gets an empty component, so callers need no check for
    // null.
    return item ? *item : *new Component;
}

void List::spare(Component& item) {
    // Callers loop until count() has fallen, so they rely on both ways, destroying and removing,
    // to take the item out at once.
    if (spares_.size() >= kSpares) return item.destroy();
    remove(item);
    // Reset on the way in, so that made() can hand out a spare without touching it.
    item.reset();
    spares_.push_back(&item);
}

void List::fill(Component& item, int index) {
    // The copy keeps the running function and its captures alive if setCount replaces draw_ in the
    // middle of the call. Rows given to setItems are shared between copies, so changes to a row
    // last.
    auto draw = draw_;  // it may give the list new rows
    if (draw) guarded([&] { draw(item, index); });
}

void List::setCount(int count, std::function<void(Component&, int)> draw) {
    // A negative count is an empty list.
    count_ = std::max(0, count);
    draw_ = std::move(draw);
    // Surplus items go before redraw, so that none is drawn with an index that has no row. A
    // virtual list does this in redraw, where first_ is taken into account.
    if (!isVirtual)
        while (this->count() > count_) spare(*item(this->count() - 1));
    redraw();
}

void List::redraw() {
    stale_ = true;
    // With first_ at 90, 12 items and a new count of 95, seven go and 90 to 94 stay.
    if (isVirtual)
        while (count() && first_ + count() > count_) spare(*static_cast<Component*>(at(count() - 1)));
    // Drawing may itself add or remove items. The number from before keeps added ones from being
    // drawn again here, and the second test stops the loop when items have gone.
    int before = count();
    for (int i = 0; i < before && i < count(); i++) {
        auto& item = *static_cast<Component*>(at(i));
        item.reset();
        fill(item, first_ + i);
    }
    // A virtual list gets its missing items later, from bringIntoSight.
    if (!isVirtual)
        while (count() < count_) fill(addItem(), count() - 1);
}

Component* List::item(int index) const { return static_cast<Component*>(at(index - first_)); }

Component& List::addItem() {
    auto& item = made();
    add(item);
    return item;
}

void List::returnItem(Component& item) {
    // An item returned twice is no longer a child the second time. Otherwise it would stand among
    // the spares twice and be given out for two places.
    if (item.parent() == this) spare(item);
}

void List::clicked(Touch& touch) {
    // Climbs from the node touched to the direct child of the list that holds it. A touch on the
    // list beside its items finds none and gives no signal.
    for (Node* node = touch.node; node; node = node->parent())
        if (node->parent() == this) return itemClick(first_ + node->index());
}

// ---- Places ----

static float sizeOf(Node& item, Axis a, float room) {
    // An item sized as "less than its room" depends on the list: 20 less in a room of 300 is 280.
    // While the list is still asking how large it should be, the room is infinite and such an item
    // counts as 0.
    auto& place = item.place(a);
    if (place.size != Place::Size::Less) return item.extent(a);
    return std::isinf(room) ? 0 : std::max(0.f, room - place.extent);
}

// Reads how wide the items are, and puts them side by side in as many lines as they need.
void List::layAcross(float room) {
    // A single line never breaks, so its room has no end.
    if (way == Way::Right) room = INFINITY;
    if (isVirtual) {
        // All items are taken to be as wide as the first existing one, unless itemSize tells. With
        // no item to measure, the last known width stays.
        float width = itemSize || !count() ? unit_.x : sizeOf(*at(0), Axis::X, room);
        if (!stale_ && width == unit_.x && room == room_) return;
        // New cells have no heights or line starts yet. This keeps layDown from returning early.
        stale_ = true;
        unit_.x = width;
        room_ = room;
        cells_.resize(static_cast<std::size_t>(count_));
        for (int i = 0; i < count_; i++) cells_[static_cast<std::size_t>(i)].size = itemSize ? itemSize(i) : unit_;
    } else {
        // Only shown items get a cell. layDown and arrange must skip the same ones, or cells and
        // items drift apart.
        cells_.clear();
        for (auto* item : children())
            if (item->shown()) cells_.push_back({{}, {sizeOf(*item, Axis::X, room), 0}});
    }

    std::size_t most = way == Way::Down                  ? 1
                       : way == Way::Grid && columns > 0 ? static_cast<std::size_t>(columns)
                                                         : cells_.size();
    lines_.clear();
    length_.x = 0;
    for (std::size_t first = 0, end = 0; first < cells_.size(); first = end) {
        // Starts one gap below zero, so the first item lands at 0. With a gap of 10, items of 100
        // and a room of 320 they stand at 0, 110 and 220, and the fourth would reach 430 and
        // starts a new line.
        float width = -gap.x;
        for (; end < cells_.size() && end - first < most; end++) {
            float with = width + gap.x + cells_[end].size.x;
            // The first item of a line is always taken, even if it is too wide; otherwise the
            // outer loop would never move on. Half a unit is allowed for rounding.
            if (end > first && columns == 0 && with > room + .5f) break;
            cells_[end].at.x = width + gap.x;
            width = with;
        }
        // Each line is centred for itself. A list to the right has infinite room here and is
        // centred by slack() instead.
        if (centred && width < room && !std::isinf(room))
            for (std::size_t i = first; i < end; i++) cells_[i].at.x += (room - width) / 2;
        lines_.push_back({first, end, 0, 0});
        length_.x = std::max(length_.x, width);
    }
}

// Reads how high the items are, and puts the lines one below the other.
void List::layDown(float room) {
    if (isVirtual) {
        // As with the width, the first existing item stands for all.
        float height = itemSize || !count() ? unit_.y : sizeOf(*at(0), Axis::Y, room);
        if (!stale_ && height == unit_.y) return;
        // Only now do both axes fit, and bringIntoSight may search the cells.
        stale_ = false;
        unit_.y = height;
        if (!itemSize)
            for (auto& cell : cells_) cell.size.y = height;
    } else {
        // Walks the shown items in step with the cells that layAcross made, in the same order.
        auto cell = cells_.begin();
        for (auto* item : children())
            if (item->shown() && cell != cells_.end()) (cell++)->size.y = sizeOf(*item, Axis::Y, room);
    }

    float start = 0;
    for (auto& line : lines_) {
        line.start = start;
        line.height = 0;
        for (std::size_t i = line.first; i < line.end; i++) {
            cells_[i].at.y = start;
            line.height = std::max(line.height, cells_[i].size.y);
        }
        start += line.height + gap.y;
    }
    // Takes off the gap after the last line: three lines of 40 with a gap of 5 start at 0, 45 and
    // 90 and are 130 long. Without lines the result would be negative, hence the limit.
    length_.y = std::max(0.f, start - gap.y);
}

float List::need(Axis a) {
    if (way == Way::Free) return Component::need(a);
    bool open = place(a).size == Place::Size::Auto;
    if (a == Axis::X && open) layAcross(INFINITY);
    // Uses the lines from layAcross, so the X axis must be done first.
    if (a == Axis::Y) layDown(open ? INFINITY : height - 2 * pad.y);
    return part(length_, a) + 2 * part(pad, a);
}

void List::measure(Axis a) {
    // Items must exist before the walk over X, or they would be neither measured nor placed in
    // this pass.
    if (isVirtual && a == Axis::X) bringIntoSight();
    Component::measure(a);
}

void List::arrange(Axis a) {
    if (way == Way::Free) return Component::arrange(a);
    float room = extent(a) - 2 * part(pad, a);
    if (a == Axis::X)
        layAcross(room);
    else
        layDown(room);

    // Cells of a virtual list are counted from its first item, existing or not; in other lists
    // first_ is 0.
    std::size_t next = static_cast<std::size_t>(first_);
    for (auto* item : children()) {
        // A hidden item has no cell in an ordinary list, but in a virtual one it keeps its own.
        if (!item->shown() && !isVirtual) continue;
        if (next >= cells_.size()) break;
        auto cell = cells_[next++];
        auto& place = item->place(a);
        // The list decides the place, whatever the item's layout says.
        place.at = Place::At::Start;
        place.offset = part(pad, a) + part(cell.at, a) + slack(a, cell);
        if (isVirtual && itemSize) {
            place.size = Place::Size::Fixed;
            item->give(a, part(cell.size, a));
        }
    }
    Component::arrange(a);

    // Items that came into sight only now have missed the walks so far.
    if (isVirtual && a == Axis::Y && !again_ && bringIntoSight()) {
        // The second round calls arrange for Y again; the flag limits it to one repeat.
        again_ = true;
        for (Axis each : {Axis::X, Axis::Y}) {
            measure(each);
            arrange(each);
        }
        again_ = false;
    }
}

// A list that runs to the right stands in the middle of its height, and of its width if it is centred.
float List::slack(Axis a, const Cell& cell) const {
    if (way != Way::Right) return 0;
    // An item 60 high in an inner height of 100 is moved down by 20. A higher one stays at the
    // top.
    if (a == Axis::Y) return std::max(0.f, (height - 2 * pad.y - cell.size.y) / 2);
    return centred ? std::max(0.f, (width - 2 * pad.x - length_.x) / 2) : 0;
}

// ---- Virtual lists ----

// Sees to it that exactly the items in sight exist. False: they did already.
bool List::bringIntoSight() {
    if (stale_ && count()) return false;     // those that are there are measured first
    int from = 0, to = std::min(count_, 1);  // none yet: the first one tells how large they are
    if (!stale_) {
        Rect open = inSight(*this);
        // Turns the visible part into the coordinates of the cells, which know neither scrolling
        // nor padding. If 0 to 300 is visible, shift is -500 and there is no padding, everything
        // between 380 and 920 is kept.
        Vec2 start = Vec2{open.x, open.y} - shift - pad - Vec2{kAhead, kAhead};
        Vec2 end = start + Vec2{open.width, open.height} + Vec2{2 * kAhead, 2 * kAhead};
        auto index = [](auto place, auto& list) { return static_cast<int>(place - list.begin()); };
        if (way == Way::Right) {
            // Cells of the single line and, below, the lines are in ascending order, which the
            // binary search needs. The range found runs from `from` up to but not including `to`.
            from = index(std::ranges::partition_point(cells_, [&](auto& c) { return c.at.x + c.size.x < start.x; }),
                         cells_);
            to = index(std::ranges::partition_point(cells_, [&](auto& c) { return c.at.x <= end.x; }), cells_);
        } else {
            auto first = std::ranges::partition_point(lines_, [&](auto& l) { return l.start + l.height < start.y; });
            auto last = std::ranges::partition_point(lines_, [&](auto& l) { return l.start <= end.y; });
            from = first == lines_.end() ? count_ : static_cast<int>(first->first);
            to = last == lines_.end() ? count_ : static_cast<int>(last->first);
        }
        // Nothing is in sight: an empty range at first_ removes all items.
        if (from >= to) from = to = first_;
    }
    if (from == first_ && to == first_ + count()) return false;

    // Items leave before new ones are added, so that the same nodes can serve again. Going from
    // 10-19 to 15-24, five are freed in front and put to use at the end.
    while (count() && first_ < from) {
        spare(*item(first_));
        first_++;
    }
    while (count() && first_ + count() > to) spare(*item(first_ + count() - 1));
    // The old and new ranges had nothing in common, so first_ may jump.
    if (!count()) first_ = from;
    while (first_ > from) {
        auto& item = addItem();
        // addItem appends, so the item is moved to the front, and first_ goes down before the
        // drawing, when child 0 is already the new item.
        setIndex(item, 0);
        fill(item, --first_);
    }
    while (first_ + count() < to) {
        auto& item = addItem();
        fill(item, first_ + count() - 1);
    }
    return true;
}

void List::show(int index, bool smooth, bool first) {
    settle();
    Rect place;
    if (auto* there = item(index))
        place = {there->x, there->y, there->width, there->height};
    else if (isVirtual && index >= 0 && index < count_) {
        // An item out of sight has no node, but its cell tells where it would stand once the
        // padding is added.
        auto& [at, size] = cells_[static_cast<std::size_t>(index)];
        place = {at.x + pad.x, at.y + pad.y, size.x, size.y};
    } else
        return;
    // Looks for the nearest component that can scroll, beginning with the list itself, and moves
    // only that one.
    for (Component* view = this; view; view = view->parent()) {
        if (!view->scroll || !(view->scroll->moves(Axis::X) || view->scroll->moves(Axis::Y))) continue;
        // Taking off the shift of the view gives the place within its contents, independent of how
        // far it is scrolled now.
        Vec2 at = toNode(Vec2{place.x, place.y} + shift, *view) - view->shift;
        return view->scroll->reveal({at.x, at.y, place.width, place.height}, smooth, first);
    }
}

float List::stop(Axis a, float near) const {
    // Gives the start of an item or line closest to `near`: with starts at 0, 45 and 90, 60 leads
    // to 45. Of two equally close the earlier wins, and an empty list returns `near` itself.
    float best = near, distance = INFINITY;
    auto offer = [&](float start) {
        if (std::abs(start - near) < distance) distance = std::abs((best = start) - near);
    };
    if (a == Axis::X)
        for (auto& cell : cells_) offer(cell.at.x);
    else
        for (auto& line : lines_) offer(line.start);
    return best;
}
}
