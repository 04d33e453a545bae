#include "engine/ui_root.h"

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

void Button::clicked(Touch& touch) {
    auto& ui = ins<Ui>();
    ui.playClick(sound);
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

// The icon stands left of the title, both together in the middle.
void Button::arrangePlain() {
    auto* icon = find<Pic>("icon");
    auto* title = find<Text>("title");
    if (!icon || !title) return;
    title->fontSize = height * .38f;
    const float side = icon->url.empty() ? 0 : std::min(width, height) * (title->text.empty() ? .7f : .56f);
    const float gap = side > 0 && !title->text.empty() ? height * .1f : 0;
    const float letters = std::min(title->text.empty() ? 0 : title->need(Axis::X), width - side - gap - height * .3f);
    const float left = (width - side - gap - letters) / 2;
    icon->x = left;
    icon->y = (height - side) / 2;
    icon->width = icon->height = side;
    title->x = left + side + gap;
    title->y = 0;
    title->width = letters;
    title->height = height;
}

void Button::draw(Painter& painter) {
    const Box written = box;
    if (element() && element()->plain && box.fill.a > 0) {  // one colour is enough to make it round and full
        if (!box.bottom) box.bottom = shaded(box.fill, .74f);
        if (box.line.a == 0) box.line = shaded(*box.bottom, .66f), box.lineWidth = 4;
        if (box.radius == 0) box.radius = height * .3f;
    }
    if (!findPages("button") && (down_ || chosen())) {
        const float light = down_ ? .88f : 1.15f;
        box.fill = shaded(box.fill, light);
        if (box.bottom) box.bottom = shaded(*box.bottom, light);
        if (down_) {  // it gives way a little
            const Vec2 middle{width / 2, height / 2};
            painter.state.transform = painter.state.transform * Transform::move(middle) *
                                      Transform::scale({.95f, .95f}) * Transform::move(middle * -1);
        }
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
        up_ = text == "up";
    else
        return Component::read(word, text);
    return true;
}

void Progress::reset() {
    value = 0;
    max = 100;
    up_ = false;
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

void Progress::arrange(Axis axis) {
    Component::arrange(axis);
    auto* bar = child("bar");
    if (!bar || axis != (up_ ? Axis::Y : Axis::X)) return;
    const float share = max > 0 ? static_cast<float>(std::clamp(value / max, 0., 1.)) : 0;
    const float full = bar->place(axis).givenExtent;
    bar->extent(axis) = full * share;
    if (up_) bar->y = bar->place(axis).givenAt + full * (1 - share);
    bar->arrange(axis);
}
}
