#include "engine/ui/component.h"

#include "engine/ui/root.h"
#include "engine/ui/scroll.h"

#include <charconv>

namespace eng::ui {
namespace {
constexpr float reach = 60;  // of shadows and badges over their nodes

// A title or an icon written for a component is its child's; without a value the child shows its own again.
void readInto(Component& component, std::string_view part, std::string_view word, std::string_view value) {
    Node* child = component.child(part);
    if (child && dynamic_cast<Component*>(child)) word = part;  // a header has a title of its own
    if (child) child->read(word, value.empty() ? child->written(word) : value);
}

constexpr Word<Component> words[]{
    {"opaque", [](Component& c, std::string_view v) { c.opaque = readYes(v, true); }},
    {"clip", [](Component& c, std::string_view v) { c.clips = readYes(v, false); }},
    {"tip",
     [](Component& c, std::string_view v) {
         const auto comma = std::min(v.find(','), v.size());
         c.tip[0].readAt(v.substr(0, comma));
         c.tip[1].readAt(v.substr(std::min(comma + 1, v.size())));
     }},
    {"flow",
     [](Component& c, std::string_view v) {
         c.flow = v == "down" ? Component::Flow::Down : v == "right" ? Component::Flow::Right : Component::Flow::None;
     }},
    {"gap", [](Component& c, std::string_view v) { c.gap = readPair(v, {}); }},
    {"pad", [](Component& c, std::string_view v) { c.pad = readPair(v, {}); }},
    {"title", [](Component& c, std::string_view v) { readInto(c, "title", "text", v); }},
    {"icon", [](Component& c, std::string_view v) { readInto(c, "icon", "src", v); }},
};

template <class T> T* named(const std::vector<std::unique_ptr<T>>& all, std::string_view name) {
    for (auto& one : all)
        if (one->name == name) return one.get();
    return nullptr;
}

// "ActMain/body/title": "ActMain/body" and "title".
std::pair<std::string_view, std::string_view> lastPart(std::string_view path) {
    const auto slash = path.rfind('/');
    if (slash == path.npos) return {{}, path};
    return {path.substr(0, slash), path.substr(slash + 1)};
}

bool isGroup(const Node& node) { return node.element() && node.element()->kind == "group"; }
}

void Pages::set(int wanted) {
    const int page = std::clamp(wanted, 0, std::max(count - 1, 0));
    if (page != wanted) log(Level::Warning, fill("pages \"{0}\" have no page {1}", name, wanted));
    if (page == page_) return;
    page_ = page;
    if (owner_) owner_->turned();
    changed(page);
}

Component::Component() = default;

Component::~Component() {
    for (auto* child : std::exchange(children_, {})) {
        child->parent_ = nullptr;
        delete child;
    }
}

// ---- What is in it ----

Node* Component::child(std::string_view name) const {
    for (auto* child : children_) {
        if (child->name == name) return child;
        if (!isGroup(*child)) continue;
        if (auto* found = static_cast<Component*>(child)->child(name)) return found;
    }
    int index = -1;
    std::from_chars(name.data(), name.data() + name.size(), index);
    return at(index);
}

Node* Component::findNode(std::string_view path) const {
    const Node* node = this;
    while (node && !path.empty()) {
        const auto slash = std::min(path.find('/'), path.size());
        auto* component = dynamic_cast<const Component*>(node);
        node = component ? component->child(path.substr(0, slash)) : nullptr;
        path.remove_prefix(std::min(slash + 1, path.size()));
    }
    return const_cast<Node*>(node);
}

Pages* Component::findPages(std::string_view path) const {
    const auto [way, name] = lastPart(path);
    auto* component = find<Component>(way);
    return component ? named(component->pages_, name) : nullptr;
}

void Component::missing(std::string_view what, std::string_view path) {
    if (isInert_) return;  // its own absence has been logged
    ins<Ui>().complain(
        fill("{0}: no {1} \"{2}\"", element_ ? element_->place : name, std::string(what), std::string(path)));
}

Node& Component::inert(std::string_view path, Node* (*fitting)(Node* known)) {
    for (auto& [absent, node] : inert_)
        if (auto* known = absent == path ? fitting(node.get()) : nullptr) return *known;
    missing("node", path);
    Node& node = *inert_.emplace_back(path, fitting(nullptr)).second;
    if (auto* component = dynamic_cast<Component*>(&node)) component->isInert_ = true;
    return node;
}

Pages& Component::pages(std::string_view path) {
    if (auto* found = findPages(path)) return *found;
    missing("pages", path);
    if (!inertPages_) inertPages_ = std::make_unique<Pages>();
    inertPages_->count = std::numeric_limits<int>::max();
    return *inertPages_;
}

Transition& Component::transition(std::string_view path) {
    const auto [way, name] = lastPart(path);
    if (auto* component = find<Component>(way))
        if (auto* found = named(component->transitions_, name)) return *found;
    if (!inertTransition_) inertTransition_ = std::make_unique<Transition>();
    return *inertTransition_;
}

void Component::set(std::string_view path, const Shown& shown) {
    if (auto* pages = findPages(path))
        pages->set(clampInt(shown.value));
    else if (auto* node = findNode(path))
        node->display(shown);
    else
        get<Node>(path);
}

void Component::set(std::initializer_list<Setting> settings) {
    for (auto& setting : settings) set(setting.path, setting.value);
}

void Component::display(const Shown& shown) {
    if (shown.isBool)
        Node::display(shown);
    else if (auto* title = child("title"))
        title->display(shown);
    else
        missing("node", "title");
}

Node* Component::at(int index) const { return index >= 0 && index < count() ? children_[index] : nullptr; }

void Component::add(Node& child) {
    if (child.vanished() || inside(child))
        return log(Level::Error, "a node cannot be added to itself or after its end");
    if (child.parent_) std::erase(child.parent_->children_, &child);
    child.loose_.leave();
    child.parent_ = this;
    children_.push_back(&child);
    child.pagesTurned();
    if (auto* component = dynamic_cast<Component*>(&child)) component->turned();
}

void Component::remove(Node& child) {
    if (child.parent_ != this) return;
    std::erase(children_, &child);
    child.parent_ = nullptr;
    ins<Ui>().keep(child);
}

void Component::setIndex(Node& child, int index) {
    if (child.parent_ != this) return;
    std::erase(children_, &child);
    children_.insert(children_.begin() + std::clamp(index, 0, count()), &child);
}

void Component::turned() {
    pagesTurned();
    for (auto* child : children_) {
        child->pagesTurned();
        if (auto* component = dynamic_cast<Component*>(child)) component->turned();
    }
}

void Component::ended() {
    Node::ended();
    for (std::size_t i = 0; i < children_.size(); i++) children_[i]->ended();
    const auto ending = std::exchange(transitions_, {});  // whoever waits for one may ask for another
}

void Component::check() const {
    Node::check();
    for (auto& transition : transitions_) transition->seconds();
    for (auto* child : children_) child->check();
}

// ---- What the layout made of it ----

bool Component::read(std::string_view word, std::string_view value) {
    if (word == "set") return true;  // read before the children were made
    if (word == "scroll" || word == "snap") {
        if (value.empty() || value == "no") return true;
        if (!scroll_) scroll = (scroll_ = std::make_unique<Scroll>(*this)).get();
        return scroll_->read(word, value);
    }
    return readWord(*this, words, word, value) || readBox(box, word, value) || Node::read(word, value);
}

void Component::reset() {
    if (element_) resetChildren();
    if (scroll_) scroll_->reset();
    box = {};
    clearWords(*this, words);
    Node::reset();
}

// Pages first: what a child looks like hangs on them.
void Component::resetChildren() {
    for (std::size_t i = 0; i < element_->pages.size(); i++) {
        auto& element = *element_->pages[i];
        if (i == pages_.size()) pages_.push_back(std::make_unique<Pages>());
        auto& pages = *pages_[i];
        pages.owner_ = this;
        pages.name = element.name;
        pages.count = parseInt(element.value("count"), 1);
        pages.page_ = std::clamp(parseInt(element.value("start")), 0, std::max(pages.count - 1, 0));
        pages.changed.clear();
    }
    for (auto& start : Condition::read(element_->value("set"))) {
        auto* pages = named(pages_, start.pages);
        if (pages && !start.on.empty())
            pages->page_ = std::clamp(start.on.front(), 0, std::max(pages->count - 1, 0));
        else
            ins<Ui>().complain(*element_, "no pages to set:", start.pages);
    }

    const auto ending = std::exchange(transitions_, {});
    for (auto& element : element_->transitions) transitions_.push_back(std::make_unique<Transition>(*this, element));

    auto before = std::exchange(children_, {});
    for (auto& element : element_->children) {
        const auto same = std::ranges::find(before, element, &Node::element_);
        if (same == before.end()) {
            children_.push_back(ins<Ui>().make(element, this));
        } else {
            children_.push_back(*same);
            before.erase(same);
            children_.back()->reset();
        }
    }
    for (auto* child : before) {
        child->parent_ = nullptr;
        child->destroy();
    }
}

// ---- Layout ----

void Component::settle() {
    for (auto axis : {Axis::X, Axis::Y}) {
        measure(axis);
        if (parent_ && !parent_->flowsAlong(axis)) parent_->place(*this, axis);
        arrange(axis);
    }
}

// A scroll may tell its listeners that it has moved, and they may change what is in here: hence by index.
void Component::measure(Axis axis) {
    for (std::size_t i = 0; i < children_.size(); i++) children_[i]->measure(axis);
    Node::measure(axis);
}

float Component::need(Axis axis) {
    const float padding = axis == Axis::X ? pad.x : pad.y;
    const float between = axis == Axis::X ? gap.x : gap.y;
    float sum = 0, most = 0;
    for (auto* child : children_) {
        auto& place = child->place(axis);
        if (!child->shown() || place.size == Place::Size::Less) continue;
        const float extent = child->extent(axis);
        sum += (sum > 0 ? between : 0) + extent;
        if (place.at == Place::At::Centre)
            most = std::max(most, extent + 2 * std::abs(place.offset));
        else if (place.at == Place::At::End)
            most = std::max(most, extent + place.offset);
        else
            most = std::max(most, (axis == Axis::X ? child->corner().x : child->corner().y) + extent);
    }
    if (flowsAlong(axis)) return sum + 2 * padding;
    return most + (flow == Flow::None ? padding : 2 * padding);
}

void Component::place(Node& child, Axis axis) {
    auto& place = child.place(axis);
    const float room = extent(axis);
    if (place.size == Place::Size::Less) child.give(axis, std::max(room - place.extent, 0.f));

    float at = place.offset;
    if (place.size == Place::Size::Safe && axis == Axis::Y) {
        const auto& root = ins<Ui>().root();
        child.give(axis, std::max(room - root.safeTop() - root.safeBottom(), 0.f));
        at += root.safeTop();
    }

    // From the size that the layout gave it: one that code has changed does not move it.
    const float size = std::isnan(place.givenExtent) ? child.extent(axis) : place.givenExtent;
    const float before = size * (axis == Axis::X ? child.pivot.x : child.pivot.y);  // from its corner to its pivot
    if (place.at == Place::At::Centre || (place.at == Place::At::Unsaid && flow != Flow::None))
        at += (room - size) / 2 + (child.anchored ? before : 0);
    else if (place.at == Place::At::End)
        at = room - place.offset - (child.anchored ? 0 : size);
    if (at != place.givenAt) child.start(axis) = place.givenAt = at;
}

void Component::arrange(Axis axis) {
    const bool along = flowsAlong(axis);
    float next = axis == Axis::X ? pad.x : pad.y;
    for (std::size_t i = 0; i < children_.size(); i++) {
        auto* child = children_[i];
        auto& place = child->place(axis);
        if (!along || place.size == Place::Size::Less) {  // what is as large as the flow is its ground
            this->place(*child, axis);
        } else if (child->shown()) {
            const float pivot = axis == Axis::X ? child->pivot.x : child->pivot.y;
            const float at = next + (child->anchored ? pivot * child->extent(axis) : 0);
            if (at != place.givenAt) child->start(axis) = place.givenAt = at;
            next += child->extent(axis) + (axis == Axis::X ? gap.x : gap.y);
        }
        child->arrange(axis);
        if (axis == Axis::Y) child->fitInto({width, height});
    }
    if (scroll_) scroll_->arrange(axis);
    if (axis == Axis::X) return;
    if (tip[1].at != Place::At::Unsaid) box.tip = {tip[0].pointIn(width), tip[1].pointIn(height)};
    if (!shown()) return;
    for (auto& transition : transitions_)
        if (transition->isEndless() && !transition->playing()) transition->play(-1);
}

// ---- Drawing and touches ----

// One that scrolls cuts off only what leaves it on its way, not the badges that reach out to the sides.
Rect Component::opening() const {
    const float x = scroll && !scroll->moves(Axis::X) ? reach : 0;
    const float y = scroll && !scroll->moves(Axis::Y) ? reach : 0;
    return {-x, -y, width + 2 * x, height + 2 * y};
}

void Component::draw(Painter& painter) {
    painter.box({0, 0, width, height}, box);
    if (children_.empty()) return;
    const auto before = painter.state;
    const float line = box.line.a > 0 ? box.lineWidth : 0;
    if (clips && scroll) painter.clip(opening());
    if (clips && !scroll) painter.clip({line / 2, line / 2, width - line, height - line}, box.radius - line / 2);
    painter.state.transform = painter.state.transform * Transform::move(shift);
    for (auto* child : children_) {
        const Vec2 at = child->corner() + shift;
        const bool upright = child->turn == 0 && child->scaleX == 1 && child->scaleY == 1;
        const bool outside = at.x > width + reach || at.y > height + reach || at.x + child->width < -reach ||
                             at.y + child->height < -reach;
        if (!clips || !upright || !outside) child->paint(painter);
    }
    painter.state = before;
    // The outline once more, above what reaches under it.
    if (clips && !scroll && line > 0)
        painter.box({0, 0, width, height}, {.radius = box.radius, .line = box.line, .lineWidth = line});
}

Node* Component::hit(Vec2 local) {
    const bool inside = Rect{0, 0, width, height}.has(local);
    if (clips && !opening().has(local)) return nullptr;
    for (auto i = children_.size(); i-- > 0;) {
        auto& child = *children_[i];
        if (!child.shown() || !child.touchable || child.scaleX == 0 || child.scaleY == 0) continue;
        if (auto* found = child.hit(child.toParent().inverse()(local - shift))) return found;
    }
    const bool scrolls = scroll_ && (scroll_->moves(Axis::X) || scroll_->moves(Axis::Y));
    return inside && (opaque || scrolls) ? this : nullptr;
}

void Component::pressed(Touch& touch) {
    if (scroll_) scroll_->pressed(touch);
}
bool Component::takesDrag(Vec2 way) { return scroll_ && scroll_->takesDrag(way); }
void Component::dragged(Vec2 at) {
    if (scroll_) scroll_->dragged(at);
}
void Component::dropped() {
    if (scroll_) scroll_->dropped();
}
bool Component::wheel(float way) { return scroll_ && scroll_->wheel(way); }
}
