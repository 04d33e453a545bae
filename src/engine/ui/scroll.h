#pragma once

#include "engine/ui/component.h"
#include "engine/ui/glide.h"

namespace eng::ui {
// Lets a finger move the content of a component that is smaller than it. In UI units.
class Scroll : public Tracked {
public:
    Signal<> moved;

    explicit Scroll(Component& view);

    Vec2 at() const;
    Vec2 view() const;
    Vec2 content() const;
    void moveTo(Vec2, bool smooth = false);
    // Brings its upper left corner to the view's, as far as the content reaches.
    void show(const Node&, bool smooth = false);
    int page() const;
    void setPage(int, bool smooth = false);
    bool atEnd() const;                  // also true when all fits; known from the first layout on
    bool isLed() const { return led_; }  // moveTo has brought it where it is, and no finger has moved it since

    // Its component hands these over.
    bool read(std::string_view word, std::string_view value);  // scroll, snap
    void reset();
    void arrange(Axis);  // the component has placed its children
    void pressed(Touch&);
    bool takesDrag(Vec2 way);
    void dragged(Vec2 at);
    void dropped();
    bool wheel(float);

    // For lists. A part of the content comes into sight; it moves no further than it must, unless it shall come first.
    void reveal(Rect, bool smooth, bool first);
    bool moves(Axis a) const { return way(a).on && way(a).glide.end > 0; }

private:
    struct Way {
        Glide glide;
        bool on{};
        float pageBefore{};  // a drag turns one page at most
    };
    const Way& way(Axis a) const { return a == Axis::X ? x_ : y_; }
    Way& way(Axis a) { return a == Axis::X ? x_ : y_; }
    Axis main() const { return y_.on || !x_.on ? Axis::Y : Axis::X; }
    bool outerMoves(Axis, float by) const;  // a view around this one could go on where this one has ended
    void letGo(Axis);
    void run();  // glides frame by frame until both ways rest
    void placed();

    Component& view_;
    Way x_, y_;
    enum class Snap { None, Page, Item } snap_{};
    Vec2 finger_, told_;
    bool dragging_{}, led_{};
    Tween running_;
};

Rect inSight(const Node&);   // the part of it that lies on the screen and is not cut off, in its own units
void scrollTo(const Node&);  // moves whatever scrolls around it until it is in sight
}
