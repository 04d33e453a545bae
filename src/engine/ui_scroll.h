#pragma once

#include "engine/ui_component.h"

namespace eng::ui {
// Lets a finger move the content of a component that is smaller than it. In UI units.
class Scroll {
public:
    Signal<> moved;

    explicit Scroll(Component& view) : view_(view) {}

    Vec2 at() const;
    Vec2 view() const;
    Vec2 content() const;
    void moveTo(Vec2, bool smooth = false);
    void show(const Node&,
              bool smooth = false);  // brings its upper left corner to the view's, as far as the content reaches
    int page() const;
    void setPage(int, bool smooth = false);
    bool atEnd() const;  // also true when all fits; known from the first layout on

    // Its component hands these over.
    bool read(std::string_view word, std::string_view value);  // scroll, snap
    void reset();
    void arrange(Axis);  // the component has placed its children
    void pressed(Touch&);
    bool takesDrag(Vec2 way);
    void dragged(Vec2 at);
    void dropped();
    bool wheel(float);

private:
    Component& view_;
};
}
