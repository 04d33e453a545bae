#include "engine/device/input.h"
#include "engine/ui/root.h"

namespace eng::ui {
// ---- Window ----

Window::Window() { opaque = false; }

void Window::show() {
    auto& root = ins<Ui>().root();
    root.add(*this);
    if (state_ == State::Shown) return;

    tasks.cancel();  // of a hide that this overtakes
    state_ = State::Shown;
    cover({root.width, root.height});
    if (!loaded_) {
        guarded([&] { loaded_ = load(); });
        if (!loaded_) return;
        if (content && content->parent() != this) add(*content);
        cover({root.width, root.height});
        guarded([&] { onInit(); });
    }
    if (state_ == State::Shown) guarded([&] { playShow(); });
}

void Window::hide() {
    if (state_ != State::Shown) return;
    state_ = State::Hiding;
    tasks.cancel();
    guarded([&] { playHide(); });
}

void Window::close() {
    if (state_ == State::Closed) return;
    state_ = State::Closed;
    tasks.cancel();
    if (parent()) parent()->remove(*this);
    guarded([&] { onHidden(); });
}

void Window::cover(Vec2 size) {
    width = size.x;
    height = size.y;
    if (!content) return;
    for (auto axis : {Axis::X, Axis::Y}) {
        content->place(axis).size = Place::Size::Fixed;
        content->give(axis, axis == Axis::X ? size.x : size.y);
    }
}

Node* Window::child(std::string_view name) const { return content ? content->child(name) : nullptr; }

Node* Window::hit(Vec2 local) { return state_ == State::Shown ? Component::hit(local) : nullptr; }

void Window::ended() {
    state_ = State::Closed;
    tasks.cancel();
    Component::ended();
}

// ---- Root ----

Root::Root() {
    opaque = false;
    width = 1080;
    height = 1920;
}

void Root::fit(Int2 pixels, Rect safe) {
    pixels_ = {static_cast<float>(std::max(pixels.x, 1)), static_cast<float>(std::max(pixels.y, 1))};
    const bool isCoveredElsewhere = std::exchange(safe_, safe) != safe;
    scale_ = std::min(pixels_.x / 1080, pixels_.y / 1920);
    const Vec2 size = pixels_ * (1 / scale_);
    const bool changed = size != Vec2{width, height} || isCoveredElsewhere;
    width = size.x;
    height = size.y;
    for (auto* child : children())
        if (auto* window = dynamic_cast<Window*>(child)) window->cover(size);
    if (changed) resized();
}

Node* Root::touched(Vec2 screen) const { return const_cast<Root*>(this)->hit(fromScreen(screen)); }

Node* Root::touched() const {
    auto& input = ins<Input>();
    if (auto* node = touched(input.at)) return node;
    for (auto& touch : input.touches)
        if (auto* node = touched(touch.at)) return node;
    return nullptr;
}

float Root::safeTop() const { return safe_.height > 0 ? (pixels_.y - safe_.y - safe_.height) / scale_ : 0; }
float Root::safeBottom() const { return safe_.height > 0 ? safe_.y / scale_ : 0; }

Vec2 Root::fromScreen(Vec2 at) const { return {at.x / scale_, (pixels_.y - at.y) / scale_}; }
Vec2 Root::toScreen(Vec2 at) const { return {at.x * scale_, pixels_.y - at.y * scale_}; }

Vec2 Root::fromWorld(Vec3 at) const {
    auto* camera = ins<Scene>().camera();
    return camera ? fromScreen(camera->toScreen(at)) : Vec2{};
}

Vec3 Root::toWorld(Vec2 at) const {
    auto* camera = ins<Scene>().camera();
    return camera ? camera->toWorld(toScreen(at)) : Vec3{};
}
}
