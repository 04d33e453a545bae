#include "engine/ui/scroll.h"

#include "engine/ui/root.h"

#include <cmath>

namespace eng::ui {
constexpr float kWheelStep = 1500;  // units for a whole turn of 1; a notch is a tenth

static float part(Vec2 v, Axis a) { return a == Axis::X ? v.x : v.y; }

Scroll::Scroll(Component& view) : view_(view) {}

bool Scroll::read(std::string_view word, std::string_view value) {
    if (word == "scroll") {
        view_.clips = true;
        x_.on = value == "x" || value == "both";
        y_.on = value == "y" || value == "both";
        return true;
    }
    if (word != "snap") return false;
    snap_ = value == "page" ? Snap::Page : value == "item" ? Snap::Item : Snap::None;
    return true;
}

void Scroll::reset() {
    running_.stop();
    moved.clear();
    x_.glide.put(0);
    y_.glide.put(0);
    placed();
}

void Scroll::arrange(Axis a) {
    auto& glide = way(a).glide;
    glide.resize(view_.extent(a), way(a).on ? view_.need(a) : 0);
    (a == Axis::X ? view_.shift.x : view_.shift.y) = -glide.at;
}

// ---- Where it stands ----

Vec2 Scroll::at() const { return {x_.glide.at, y_.glide.at}; }

Vec2 Scroll::view() const {
    view_.settle();
    return {view_.width, view_.height};
}

Vec2 Scroll::content() const {
    view_.settle();
    return {view_.need(Axis::X), view_.need(Axis::Y)};
}

bool Scroll::atEnd() const {
    auto& glide = way(main()).glide;
    return glide.at >= glide.end - 1;
}

int Scroll::page() const {
    auto& glide = way(main()).glide;
    return glide.view > 0 ? toInt(std::lround(glide.target() / glide.view)) : 0;
}

// ---- Moving it ----

void Scroll::moveTo(Vec2 to, bool smooth) {
    led_ = true;
    view_.settle();
    for (Axis a : {Axis::X, Axis::Y}) {
        auto& glide = way(a).glide;
        if (smooth)
            glide.moveTo(part(to, a));
        else
            glide.put(part(to, a));
    }
    if (smooth)
        run();
    else
        placed();
}

void Scroll::setPage(int page, bool smooth) {
    view_.settle();
    Vec2 to = at();
    (main() == Axis::X ? to.x : to.y) = static_cast<float>(page) * way(main()).glide.view;
    moveTo(to, smooth);
}

void Scroll::show(const Node& node, bool smooth) { moveTo(node.toNode({}, view_) - view_.shift, smooth); }

void Scroll::reveal(Rect what, bool smooth, bool first) {
    auto nearest = [first](const Glide& glide, float start, float size) {
        if (first || start < glide.at || size > glide.view) return start;
        return std::max(glide.at, start + size - glide.view);
    };
    moveTo({nearest(x_.glide, what.x, what.width), nearest(y_.glide, what.y, what.height)}, smooth);
}

void Scroll::run() {
    if (running_.running()) return;
    running_ = tween(*this, 3600, [this](float) {
        float seconds = ins<Time>().realDt;
        x_.glide.step(seconds);
        y_.glide.step(seconds);
        bool rests = !x_.glide.moving() && !y_.glide.moving() && !dragging_;
        if (rests) running_.stop();
        placed();
    });
    running_.clock(Clock::Real).repeat(-1);
}

void Scroll::placed() {
    view_.shift = at() * -1;
    if (at() == told_) return;
    told_ = at();
    moved();
}

// ---- Fingers ----

bool Scroll::outerMoves(Axis a, float by) const {
    for (auto* outer = view_.parent(); outer; outer = outer->parent()) {
        if (!outer->scroll || !outer->scroll->moves(a)) continue;
        auto& glide = outer->scroll->way(a).glide;
        if (by > 0 ? glide.at < glide.end : glide.at > 0) return true;
    }
    return false;
}

// A finger that stops what glides does nothing else: it doesn't press the button that happens to be there. But nobody
// means to stop what has all but arrived.
void Scroll::pressed(Touch& touch) {
    if (x_.glide.isThere() && y_.glide.isThere()) return;
    ins<Ui>().takePress(view_);
    dragged(touch.at);
}

// The content goes with the finger, so it scrolls against its way.
bool Scroll::takesDrag(Vec2 finger) {
    Axis a = std::abs(finger.x) > std::abs(finger.y) ? Axis::X : Axis::Y;
    if (!moves(a)) return false;
    float by = -part(finger, a);
    auto& glide = way(a).glide;
    return (by > 0 ? glide.at < glide.end : glide.at > 0) || !outerMoves(a, by);
}

void Scroll::dragged(Vec2 at) {
    Vec2 finger = view_.fromRoot(at);
    for (Axis a : {Axis::X, Axis::Y}) {
        if (!moves(a)) continue;
        auto& [glide, on, pageBefore] = way(a);
        if (dragging_)
            glide.pull(part(finger_, a) - part(finger, a));
        else {
            pageBefore = std::round(glide.at / glide.view);
            glide.hold();
        }
    }
    finger_ = finger;
    dragging_ = true;
    led_ = false;
    run();
    placed();
}

void Scroll::dropped() {
    dragging_ = false;
    letGo(Axis::X);
    letGo(Axis::Y);
    run();
}

void Scroll::letGo(Axis a) {
    auto& [glide, on, pageBefore] = way(a);
    if (!glide.held()) return;
    if (snap_ == Snap::Page)
        glide.moveTo(std::clamp(std::round(glide.landing() / glide.view), pageBefore - 1, pageBefore + 1) * glide.view);
    else if (snap_ == Snap::Item)
        glide.letGo(view_.stop(a, glide.landing()));
    else
        glide.letGo();
}

bool Scroll::wheel(float turn) {
    Axis a = main();
    auto& glide = way(a).glide;
    float to = std::clamp(glide.target() - turn * kWheelStep, 0.f, glide.end);
    if (!moves(a) || (to == glide.target() && outerMoves(a, -turn))) return false;
    glide.moveTo(to);
    led_ = false;
    run();
    return true;
}

// ---- What is in sight ----

static Rect overlap(Rect a, Rect b) {
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.x + a.width, b.x + b.width) - x),
            std::max(0.f, std::min(a.y + a.height, b.y + b.height) - y)};
}

// What a node's surroundings leave open, in the node's own units. One that is turned sees more than it has.
static Rect openAround(const Node& node) {
    auto* around = node.parent();
    if (!around) return {0, 0, node.width, node.height};
    Rect open = openAround(*around);
    if (around->clips) open = overlap(open, around->opening());
    auto inside = node.toParent().inverse();
    Vec2 a = inside(Vec2{open.x, open.y} - around->shift);
    Vec2 b = inside(Vec2{open.x + open.width, open.y + open.height} - around->shift);
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

Rect inSight(const Node& node) { return overlap(openAround(node), {0, 0, node.width, node.height}); }

void scrollTo(const Node& node) {
    for (auto* around = node.parent(); around; around = around->parent()) {
        if (!around->scroll) continue;
        Vec2 at = node.toNode({}, *around) - around->shift;
        around->scroll->reveal({at.x, at.y, node.width, node.height}, false, false);
    }
}
}
