#include "engine/ui/root.h"

#include <cmath>
#include <numbers>

namespace eng::ui {
namespace {
constexpr int upPage = 0, pressedPage = 1, chosenPage = 2;  // of the pages named "button"

Colour shaded(Colour c, float by) { return {c.r * by, c.g * by, c.b * by, c.a}; }
}

// ---- Button ----

bool Button::read(std::string_view word, std::string_view value) {
    if (word == "sound")
        sound = value;
    else if (word == "radio") {
        auto conditions = Condition::read(value);
        radio_ = conditions.empty() ? Condition{} : conditions.front();
    } else
        return Component::read(word, value);
    return true;
}

void Button::reset() {
    selected = down_ = false;
    sound.clear();
    radio_ = {};
    Component::reset();
}

bool Button::chosen() const {
    if (selected) return true;
    auto* pages = radio_.on.empty() ? nullptr : pagesAround(radio_.pages);
    return pages && radio_.holds(pages->page());
}

void Button::clickBegins() {
    ins<Ui>().playClick(sound);
    ins<Ui>().tapped = *this;
}

void Button::shake() { noAt_ = ins<Time>().realNow; }

float Button::shaken() const {
    constexpr float lasts = .4f, swings = 4, widest = 14;  // seconds, times, units
    const float part = static_cast<float>(ins<Time>().realNow - noAt_) / lasts;
    return part < 1 ? widest * (1 - part) * std::sin(part * swings * 2 * std::numbers::pi_v<float>) : 0;
}

void Button::clicked(Touch& touch) {
    if (grey) shake();
    if (!radio_.on.empty())
        if (auto* pages = pagesAround(radio_.pages)) pages->set(radio_.on.front());
    Component::clicked(touch);
}

void Button::check() const {
    Component::check();
    if (!radio_.pages.empty() && !pagesAround(radio_.pages))
        ins<Ui>().complain(*element(), "no pages around it are called", radio_.pages);
}

void Button::measure(Axis axis) {
    if (auto* pages = findPages("button"); pages && axis == Axis::X)
        pages->set(std::min(down_ ? pressedPage : chosen() ? chosenPage : upPage, pages->count - 1));
    Component::measure(axis);
}

float Button::need(Axis axis) {
    if (!element() || !element()->plain) return Component::need(axis);
    constexpr float high = 96;
    auto* title = find<Text>("title");
    return axis == Axis::Y ? high : std::max((title ? title->need(Axis::X) : 0) + high * .8f, high);
}

void Button::arrange(Axis axis) {
    if (element() && element()->plain) return axis == Axis::Y ? arrangePlain() : void();
    Component::arrange(axis);
}

// The icon stands left of the title, both together in the middle; on a button as high as wide it stands above.
void Button::arrangePlain() {
    auto* icon = find<Pic>("icon");
    auto* title = find<Text>("title");
    if (!icon || !title) return;
    const auto put = [](Node& node, Rect place) {
        node.x = place.x, node.y = place.y, node.width = place.width, node.height = place.height;
    };
    const bool hasIcon = !icon->url.empty(), hasTitle = !title->text.empty();
    const float margin = height * .15f;
    title->fontSize = height * .38f;
    if (hasIcon && hasTitle && width < 1.5f * height) {
        const float side = height * .56f;
        title->fontSize = height * .26f;
        put(*icon, {(width - side) / 2, height * .08f, side, side});
        put(*title, {margin / 2, height * .64f, width - margin, height * .32f});
        return;
    }
    const float side = hasIcon ? std::min(width, height) * (hasTitle ? .56f : .7f) : 0;
    const float gap = hasIcon && hasTitle ? height * .1f : 0;
    const float letters = hasTitle ? std::min(title->need(Axis::X), width - side - gap - 2 * margin) : 0;
    const float left = (width - side - gap - letters) / 2;
    put(*icon, {left, (height - side) / 2, side, side});
    put(*title, {left + side + gap, 0, letters, height});
}

// Its own look, which one colour is enough to make round and full.
Box Button::plainBox() const {
    Box look = box;
    if (look.fill.a == 0) return look;
    if (!look.bottom) look.bottom = shaded(look.fill, .74f);
    if (look.line.a == 0) look.line = shaded(*look.bottom, .66f), look.lineWidth = 4;
    if (look.radius == 0) look.radius = height * .3f;
    if (chosen()) look.line = {1, 1, 1, 1};
    return look;
}

void Button::held(bool on) {
    if (down_ && !on) upAt_ = ins<Time>().realNow;
    down_ = on;
}

// What fills the screen is the shade behind a window: sunk, it would leave a bright frame around itself.
float Button::sunk() const {
    if (ins<Ui>().root().isFilledBy(*this)) return 0;
    if (down_) return 1;
    constexpr float springs = .18f;  // seconds
    const float part = static_cast<float>(ins<Time>().realNow - upAt_) / springs;
    if (part >= 1) return 0;
    return part < .4f ? 1 - part / .4f * 1.8f : -.8f * (1 - part) / .6f;
}

void Button::draw(Painter& painter) {
    const Box written = box;
    if (element() && element()->plain) box = plainBox();
    if (!findPages("button") && (down_ || chosen())) {
        const float light = down_ ? .94f : 1.15f;
        box.fill = shaded(box.fill, light);
        if (box.bottom) box.bottom = shaded(*box.bottom, light);
    }
    if (const float away = shaken(); away != 0)
        painter.state.transform = painter.state.transform * Transform::move({away, 0});
    if (const float sunk = this->sunk(); sunk != 0) {
        const Vec2 middle{width / 2, height / 2};
        const float size = 1 - .05f * sunk, lip = box.lip.a > 0 ? box.lipHeight : 0;
        painter.state.transform = painter.state.transform * Transform::move(middle + Vec2{0, lip * sunk * .8f}) *
                                  Transform::scale({size, size}) * Transform::move(middle * -1);
        box.lipHeight *= std::max(0.f, 1 - sunk * .8f);
    }
    Component::draw(painter);
    box = written;
}

// ---- Progress ----

bool Progress::read(std::string_view word, std::string_view text) {
    if (word == "value")
        value = readNumber(text, 0);
    else if (word == "max")
        max = readNumber(text, 100);
    else if (word == "way")
        up_ = text == "up", round_ = text == "round";
    else
        return Component::read(word, text);
    return true;
}

void Progress::reset() {
    value = 0;
    max = 100;
    up_ = round_ = false;
    Component::reset();
}

void Progress::display(const Shown& shown) {
    if (shown.isBool)
        visible = shown.value != 0;
    else
        value = shown.isText ? parseReal(shown.text) : shown.value;
}

Tween Progress::to(double target, float seconds) {
    return tween(*this, seconds, [this, from = value, target](float part) { value = from + (target - from) * part; });
}

// A round one is a ring of lamps that light up one after the other.
void Progress::draw(Painter& painter) {
    Component::draw(painter);
    if (!round_) return;
    constexpr int lamps = 24;
    constexpr Colour lit{1, .84f, .32f, 1}, dark{.1f, .06f, .03f, .75f};
    const int on = max > 0 ? static_cast<int>(std::clamp(value / max, 0., 1.) * lamps + 1e-6) : 0;
    const float length = height * .085f, broad = height * .07f, radius = height * .48f;
    const auto before = painter.state;
    for (int i = 0; i < lamps; i++) {
        painter.state.transform = before.transform * Transform::move({width / 2, height / 2}) *
                                  Transform::turn((static_cast<float>(i) + .5f) * 360 / lamps);
        painter.box({-broad / 2, -radius, broad, length}, {.fill = i < on ? lit : dark, .radius = broad * .3f});
    }
    painter.state = before;
}

void Progress::arrange(Axis axis) {
    Component::arrange(axis);
    auto* bar = child("bar");
    if (bar && round_) bar->visible = false;
    if (!bar || round_ || axis != (up_ ? Axis::Y : Axis::X)) return;
    const float share = max > 0 ? static_cast<float>(std::clamp(value / max, 0., 1.)) : 0;
    const float full = bar->place(axis).givenExtent;
    float length = full * share;
    if (element() && element()->plain && share > 0)  // its round ends need room
        length = std::max(length, std::min(full, bar->extent(up_ ? Axis::X : Axis::Y)));
    bar->extent(axis) = length;
    if (up_) bar->y = bar->place(axis).givenAt + full - length;
    bar->arrange(axis);
}
}
