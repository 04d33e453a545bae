#include "engine/ui/root.h"

namespace eng::ui {
namespace {
void readAt(Node& node, Axis axis, std::string_view value) {
    auto& place = node.place(axis);
    place.readAt(value);
    place.givenAt = NAN;
    if (place.at == Place::At::Start || place.at == Place::At::Unsaid) node.start(axis) = place.givenAt = place.offset;
}

void readSize(Node& node, Axis axis, std::string_view value) {
    auto& place = node.place(axis);
    place.size = value.empty() || value.starts_with("auto") ? Place::Size::Auto
                 : value == "safe"                          ? Place::Size::Safe
                 : value.front() == '-'                     ? Place::Size::Less
                                                            : Place::Size::Fixed;
    if (value.starts_with("auto:")) value.remove_prefix(5);
    place.extent = std::abs(readNumber(value, 0));
    place.givenExtent = NAN;
    if (place.size == Place::Size::Fixed) node.give(axis, place.extent);
}

void readBoth(Node& node, std::string_view value, void (*read)(Node&, Axis, std::string_view)) {
    const auto comma = value.find(',');
    read(node, Axis::X, value.substr(0, comma));
    read(node, Axis::Y, comma == value.npos ? std::string_view{} : value.substr(comma + 1));
}

constexpr Word<Node> words[]{
    {"at", [](Node& n, std::string_view v) { readBoth(n, v, readAt); }},
    {"size", [](Node& n, std::string_view v) { readBoth(n, v, readSize); }},
    {"pivot", [](Node& n, std::string_view v) { n.pivot = readPair(v, {}); }},
    {"anchored", [](Node& n, std::string_view v) { n.anchored = readYes(v, false); }},
    {"scale",
     [](Node& n, std::string_view v) {
         n.largestFit = v.starts_with("fit:") ? readNumber(v.substr(4), 1) : 0;
         const auto scale = n.largestFit > 0 ? Vec2{1, 1} : readPair(v, {1, 1});
         n.scaleX = scale.x;
         n.scaleY = scale.y;
     }},
    {"turn", [](Node& n, std::string_view v) { n.turn = readNumber(v, 0); }},
    {"alpha", [](Node& n, std::string_view v) { n.alpha = readNumber(v, 1); }},
    {"show", [](Node& n, std::string_view v) { n.visible = readYes(v, true); }},
    {"touch", [](Node& n, std::string_view v) { n.touchable = readYes(v, true); }},
    {"grey", [](Node& n, std::string_view v) { n.grey = readYes(v, false); }},
    {"close", [](Node& n, std::string_view v) { n.closes = readYes(v, false); }},
    {"price", [](Node& n, std::string_view v) { n.isPrice = readYes(v, false); }},
};
}

void Place::readAt(std::string_view value) {
    const char first = value.empty() ? ' ' : value.front();
    at = value.empty() ? At::Unsaid : first == 'c' ? At::Centre : first == 'r' || first == 'b' ? At::End : At::Start;
    if (at == At::Centre || at == At::End) value.remove_prefix(1);
    offset = readNumber(value, 0);
}

float Place::pointIn(float room) const {
    return at == At::Centre ? room / 2 + offset : at == At::End ? room - offset : offset;
}

Node::~Node() {
    if (parent_) std::erase(parent_->children_, this);
}

// Handlers may destroy any node on the way, or have it used again for something else: that one has not been touched.
void Node::rise(Touch& touch, Signal<Touch&> Node::*handlers, void (Node::*own)(Touch&), void (Node::*before)()) {
    struct Station {
        Ref<Node> node;
        int life;
        Node* same() const { return node && node->life_ == life ? node.get() : nullptr; }
    };
    std::vector<Station> way;
    for (Node* node = this; node; node = node->parent()) way.push_back({*node, node->life_});
    for (auto& station : way) {
        if (auto* node = station.same(); node && before) (node->*before)();
        if (auto* node = station.same()) (node->*handlers)(touch);
        if (!way.front().same()) touch.node = nullptr;
        if (auto* node = station.same()) (node->*own)(touch);
        if (touch.stopped) return;
    }
}

void Node::fireClick() {
    Touch touch{toRoot({width / 2, height / 2}), this};
    rise(touch, &Node::click, &Node::clicked, &Node::clickBegins);
}

int Node::index() const {
    if (!parent_) return -1;
    return static_cast<int>(std::ranges::find(parent_->children_, this) - parent_->children_.begin());
}

bool Node::inside(const Node& outer) const {
    const Node* node = this;
    while (node && node != &outer) node = node->parent_;
    return node;
}

void Node::settleAround() const {
    auto* top = const_cast<Node*>(this);
    while (top->parent_ && top->parent_ != &ins<Ui>().root()) top = top->parent_;
    if (auto* component = dynamic_cast<Component*>(top)) component->settle();
}

Vec2 Node::toRoot(Vec2 local) const {
    settleAround();
    return toTop()(local);
}

Vec2 Node::fromRoot(Vec2 point) const {
    settleAround();
    return toTop().inverse()(point);
}

Vec2 Node::toNode(Vec2 local, const Node& other) const { return other.fromRoot(toRoot(local)); }

void Node::centrePivot() {
    const Vec2 before = corner();
    pivot = {.5f, .5f};
    if (anchored) x = before.x + width / 2, y = before.y + height / 2;
}

void Node::destroy() {
    if (vanished()) return;
    if (parent_) parent_->remove(*this);
    ended();
    ins<Ui>().bury(*this);
}

void Node::ended() {
    stopTweens(*this);
    vanish();
}

bool Node::read(std::string_view word, std::string_view value) { return readWord(*this, words, word, value); }

void Node::reset() {
    life_++;
    stopTweens(*this);
    click.clear();
    touchBegin.clear();
    clearWords(*this, words);
    if (!element_) return;

    name = element_->name;
    for (auto& [word, value] : element_->attributes)
        if (!read(word, value)) ins<Ui>().complain(*element_, "unknown word", word);
    changesOn_.assign(element_->changes.size(), false);
    pagesTurned();
}

void Node::whileSeen(std::function<void()> renew) {
    constexpr float anyTime = 1;
    seen_.stop();
    seen_ = tween(*this, anyTime, [this, renew = std::move(renew)](float) {
        const Node* top = parent_;
        while (top && top->shown() && top->parent_) top = top->parent_;
        if (top == &ins<Ui>().root()) renew();
    });
    seen_.repeat(-1);
}

void Node::display(const Shown& shown) { visible = shown.value != 0; }

Pages* Node::pagesAround(std::string_view name, bool orOwn) const {
    const Component* own = orOwn ? dynamic_cast<const Component*>(this) : nullptr;
    for (auto* around = own ? own : parent_; around; around = around->parent_)
        for (auto& pages : around->pages_)
            if (pages->name == name) return pages.get();
    return nullptr;
}

// A component's looks may hang on its own pages; whether it is there at all only on those around it.
bool Node::holds(const std::vector<Condition>& conditions, bool isLook) const {
    return std::ranges::all_of(conditions, [&](const Condition& condition) {
        auto* pages = pagesAround(condition.pages, isLook);
        return pages ? condition.holds(pages->page()) : !isLook;
    });
}

std::string_view Node::written(std::string_view word) const {
    for (std::size_t i = changesOn_.size(); i-- > 0;)
        if (changesOn_[i])
            for (auto& attribute : element_->changes[i].attributes)
                if (attribute.word == word) return attribute.value;
    return element_->value(word);
}

void Node::pagesTurned() {
    if (!element_) return;
    onPage_ = holds(element_->when, false);
    for (std::size_t i = 0; i < changesOn_.size(); i++) {
        auto& change = element_->changes[i];
        const bool on = holds(change.when, true);
        if (on == changesOn_[i]) continue;
        changesOn_[i] = on;
        for (auto& attribute : change.attributes) read(attribute.word, written(attribute.word));
    }
}

void Node::check() const {
    if (!element_) return;
    auto look = [this](const std::vector<Condition>& conditions, bool isLook) {
        for (auto& condition : conditions)
            if (!pagesAround(condition.pages, isLook))
                ins<Ui>().complain(*element_, "no pages around it are called", condition.pages);
    };
    look(element_->when, false);
    for (auto& change : element_->changes) look(change.when, true);
}

// ---- Layout ----

void Node::give(Axis axis, float extent) {
    auto& place = this->place(axis);
    if (place.givenExtent == extent) return;
    place.givenExtent = this->extent(axis) = extent;
}

void Node::measure(Axis axis) {
    auto& place = this->place(axis);
    if (place.size != Place::Size::Auto) return;
    const float needed = need(axis);
    give(axis, place.extent > 0 ? std::min(needed, place.extent) : needed);
}

void Node::fitInto(Vec2 room) {
    if (largestFit <= 0 || width <= 0 || height <= 0) return;
    constexpr float smallest = .5f;  // below that he would only look lost
    const float scale = std::min({room.x / width, room.y / height, largestFit});
    scaleX = scaleY = scale < smallest ? 0 : scale;
}

Vec2 Node::corner() const { return anchored ? Vec2{x - pivot.x * width, y - pivot.y * height} : Vec2{x, y}; }

Transform Node::toParent() const {
    const Vec2 at = corner();
    if (scaleX == 1 && scaleY == 1 && turn == 0) return Transform::move(at);
    const Vec2 centre{pivot.x * width, pivot.y * height};
    return Transform::move(at + centre) * Transform::turn(turn) * Transform::scale({scaleX, scaleY}) *
           Transform::move(centre * -1);
}

Transform Node::toTop() const {
    if (!parent_) return {};
    return parent_->toTop() * Transform::move(parent_->shift) * toParent();
}

// ---- Drawing and touches ----

void Node::paint(Painter& painter) {
    if (!shown() || alpha <= 0) return;
    const auto before = painter.state;
    painter.state.transform = before.transform * toParent();
    painter.state.alpha *= alpha;
    painter.state.grey |= grey;
    draw(painter);
    painter.state = before;
}

Node* Node::hit(Vec2 local) { return Rect{0, 0, width, height}.has(local) ? this : nullptr; }

Window* Node::window() {
    for (Node* node = this; node; node = node->parent_)
        if (auto* window = dynamic_cast<Window*>(node)) return window;
    return nullptr;
}

bool Node::hears() const { return closes || !click.empty(); }

void Node::clicked(Touch&) {
    if (!closes) return;
    if (auto* around = window()) around->onCloseTap();
}

bool Node::takesDrag(Vec2) { return false; }
void Node::dragged(Vec2) {}
bool Node::wheel(float) { return false; }
}
