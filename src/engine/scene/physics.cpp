#include "engine/scene/physics.h"

#include "engine/device/input.h"
#include "engine/draw/draw.h"
#include "engine/scene/shape.h"
#include "engine/ui/root.h"

#include <bit>
#include <cmath>
#include <tuple>

namespace eng {
BEHAVIOUR(Collider, radius, size, offset, user)

namespace {
constexpr std::size_t fewProbes = 8;  // for so many it does not pay to sort the colliders by place

// What is drawn later is greater: the outermost group decides, then the picture itself.
auto height(const Object& object) {
    const SortGroup* group = nullptr;
    for (const Object* up = &object; up; up = up->parent())
        if (auto* here = up->get<SortGroup>()) group = here;
    const Drawable* picture = object.getDown<Drawable>(true);
    Sort inner = picture ? picture->sort : Sort{}, outer = group ? group->sort : inner;
    const Object& sorted = group ? *group->object : object;
    return std::tuple(outer.layer, outer.order, -sorted.worldAt().z, inner.layer, inner.order, -object.worldAt().z);
}
}

static float left(const Shape& each) { return each.centre.x - each.reach.x; }
static float right(const Shape& each) { return each.centre.x + each.reach.x; }

int layerNamed(std::string_view name) {
    const auto& layers = ins<Project>().collision;
    auto found = std::ranges::find(layers, name);
    return found == layers.end() ? -1 : int(found - layers.begin());
}

std::uint32_t meets(int layer) {
    const auto& table = ins<Project>().meets;
    return layer >= 0 && std::size_t(layer) < table.size() ? table[layer] : 0;
}

Rect Collider::bounds() const {
    Shape shape(*this, object->pose());
    return {shape.centre.x - shape.reach.x, shape.centre.y - shape.reach.y, shape.reach.x * 2, shape.reach.y * 2};
}

Vec2 Collider::closest(Vec2 world) const { return Shape(*this, object->pose()).closest(world); }

// The colliders as they stand, and for many probes also which of them lie in each upright and each level strip of the
// world. A probe looks only at those that share a strip with it both ways.
struct Physics::Field {
    static constexpr int strips = 64;
    struct Axis {
        float from{}, perUnit{};
        std::vector<std::uint64_t> strips;  // for each strip one bit for each shape

        int strip(float at) const { return int(std::max(0.f, std::min(Field::strips - 1.f, (at - from) * perUnit))); }
    };
    struct Layer {
        std::uint32_t layer{}, meets{};
        std::span<const Shape> shapes;  // from left to right
    };
    std::vector<Shape> shapes;
    std::vector<Layer> groups;
    Axis x, y;
    std::size_t words{};

    void gather() {
        shapes.clear();
        const Object* parent = nullptr;  // of the one before: most stand side by side
        Pose around;
        for (Behaviour* each : ins<Scene>().all(Walk::Colliders)) {
            auto* collider = static_cast<Collider*>(each);
            if (!collider->on()) continue;
            const Object& object = *collider->object;
            if (object.parent() != parent) {
                parent = object.parent();
                around = parent ? parent->pose() : Pose{};
            }
            Pose own{object.at, object.scale, object.turn};
            shapes.emplace_back(*collider, parent ? around.toWorld(own) : own).collider = collider;
        }
    }

    void sortByLayer() {
        std::ranges::sort(shapes, {}, [](const Shape& each) { return std::pair(each.layer, left(each)); });
        groups.clear();
        for (std::size_t from = 0, to = 0; from < shapes.size(); from = to) {
            while (to < shapes.size() && shapes[to].layer == shapes[from].layer) to++;
            groups.push_back({shapes[from].layer, meets(shapes[from].collider->object->layer),
                              std::span(shapes).subspan(from, to - from)});
        }
    }

    void divide() {
        words = (shapes.size() + 63) / 64;
        divide(x, &Vec2::x);
        divide(y, &Vec2::y);
    }

    void divide(Axis& axis, float Vec2::*part) {
        float from = INFINITY, to = -INFINITY;
        for (const Shape& each : shapes) {
            from = std::min(from, each.centre.*part - each.reach.*part);
            to = std::max(to, each.centre.*part + each.reach.*part);
        }
        axis.from = from;
        axis.perUnit = to > from ? strips / (to - from) : 0;
        axis.strips.assign(words * strips, 0);
        for (std::size_t i = 0; i < shapes.size(); i++) {
            const Shape& each = shapes[i];
            int last = axis.strip(each.centre.*part + each.reach.*part);
            for (int strip = axis.strip(each.centre.*part - each.reach.*part); strip <= last; strip++)
                axis.strips[strip * words + i / 64] |= 1ull << i % 64;
        }
    }

    template <class Call> void near(const Probe& probe, Call call) const {
        auto range = [&](const Axis& axis, float Vec2::*part) {
            auto [low, high] = std::minmax(probe.from.*part, probe.to.*part);
            return std::pair(axis.strip(low - probe.radius), axis.strip(high + probe.radius));
        };
        auto [left, right] = range(x, &Vec2::x);
        auto [low, high] = range(y, &Vec2::y);
        for (std::size_t word = 0; word < words; word++) {
            std::uint64_t across = 0, along = 0;
            for (int strip = left; strip <= right; strip++) across |= x.strips[strip * words + word];
            for (int strip = low; strip <= high; strip++) along |= y.strips[strip * words + word];
            for (std::uint64_t both = across & along; both; both &= both - 1)
                call(shapes[word * 64 + std::countr_zero(both)]);
        }
    }
};

Physics::Physics() : field_(std::make_unique<Field>()) {}
Physics::~Physics() = default;

std::vector<Hit> Physics::hits(const Probe& probe) const {
    std::vector<Hit> found;
    hits({&probe, 1}, found);
    return found;
}

void Physics::hits(std::span<const Probe> probes, std::vector<Hit>& out) const {
    out.clear();
    field_->gather();
    bool many = probes.size() > fewProbes;
    if (many) field_->divide();
    for (std::uint32_t i = 0; i < probes.size(); i++) {
        const Probe& probe = probes[i];
        std::size_t first = out.size();
        Hit hit{.probe = i};
        auto test = [&](const Shape& shape) {
            if (shape.layer & probe.mask && shape.meet(probe, hit)) out.push_back(hit);
        };
        if (many)
            field_->near(probe, test);
        else
            std::ranges::for_each(field_->shapes, test);
        std::sort(out.begin() + std::ptrdiff_t(first), out.end(), [](const Hit& a, const Hit& b) {
            return std::tuple(a.distance, a.collider->id) < std::tuple(b.distance, b.collider->id);
        });
    }
}

std::vector<Hit> Physics::atPoint(Vec2 point, std::uint32_t mask) const {
    std::vector<Hit> found = hits(Probe{point, point, 0, mask});
    std::ranges::stable_sort(found, std::greater(), [](const Hit& each) {
        return std::tuple(height(*each.collider->object), each.collider->id);
    });
    return found;
}

// A tap was pressed and released over the same object, and no window lay between.
void Physics::taps() {
    const auto& input = ins<Input>();
    if (!input.pressed && !input.released) return;
    auto front = [&]() -> Object* {
        auto& root = ins<ui::Ui>().root();
        const ui::Node* window = root.touched(input.at);
        const Camera* camera = ins<Scene>().camera();
        if ((window && window != &root) || !camera) return nullptr;
        auto hits = atPoint(camera->toWorld(input.at).xy());
        return hits.empty() ? nullptr : hits[0].collider->object;
    };
    if (input.pressed) pressed_ = front();
    if (!input.released || !pressed_) return;
    if (pressed_.get() == front()) pressed_->tell([](Behaviour& each) { each.onTap(); });
    pressed_ = {};
}

void Physics::join(Collider& collider) { collider.id = ++lastId_; }

static auto ids(const auto& contact) { return std::pair(contact.first->id, contact.second->id); }
static bool earlier(const auto& a, const auto& b) { return ids(a) < ids(b); }

void Physics::contacts() {
    auto& shapes = field_->shapes;
    field_->gather();
    std::uint32_t present = 0;
    for (const Shape& each : shapes) present |= each.layer;
    std::erase_if(shapes, [&](const Shape& each) {
        return !each.collider->started() || !(meets(each.collider->object->layer) & present);
    });
    touching_.clear();
    field_->sortByLayer();
    const auto& groups = field_->groups;
    for (std::size_t i = 0; i < groups.size(); i++)
        for (std::size_t k = i; k < groups.size(); k++)
            if (groups[k].layer & groups[i].meets) meet(groups[i].shapes, groups[k].shapes);
    std::ranges::sort(touching_, earlier<Contact, Contact>);

    changed_.clear();
    std::ranges::set_difference(contacts_, touching_, std::back_inserter(changed_), earlier<Contact, Contact>);
    const std::size_t parted = changed_.size();
    std::ranges::set_difference(touching_, contacts_, std::back_inserter(changed_), earlier<Contact, Contact>);
    if (changed_.empty()) return;

    // The new ones join the others at once, and nobody knows of them before he is told.
    contacts_.insert(contacts_.end(), changed_.begin() + std::ptrdiff_t(parted), changed_.end());
    std::ranges::inplace_merge(contacts_, contacts_.end() - std::ptrdiff_t(changed_.size() - parted),
                               earlier<Contact, Contact>);
    for (std::size_t i = 0; i < changed_.size(); i++)
        if (changed_[i].first) i < parted ? exit(changed_[i]) : enter(changed_[i]);
    changed_.clear();
    std::erase_if(contacts_, [](const Contact& each) { return !each.firstKnows && !each.secondKnows; });
}

// Two layers side by side, each from left to right; or all pairs of one.
void Physics::meet(std::span<const Shape> some, std::span<const Shape> others) {
    auto touch = [&](const Shape& one, const Shape& other) {
        if (!one.touches(other)) return;
        auto [first, second] =
            std::minmax(one.collider, other.collider, [](auto* a, auto* b) { return a->id < b->id; });
        touching_.push_back({first, second});
    };
    // Each one meets those that begin within its width, from its own place in the other list on.
    auto sweep = [&](std::span<const Shape> from, std::span<const Shape> over, bool andEqual) {
        std::size_t next = 0;
        for (const Shape& one : from) {
            while (next < over.size() && (left(over[next]) < left(one) || (!andEqual && left(over[next]) == left(one))))
                next++;
            for (std::size_t i = next; i < over.size() && left(over[i]) <= right(one); i++) touch(one, over[i]);
        }
    };
    if (some.data() != others.data()) {
        sweep(some, others, true);
        sweep(others, some, false);
        return;
    }
    for (std::size_t i = 0; i < some.size(); i++)
        for (std::size_t k = i + 1; k < some.size() && left(some[k]) <= right(some[i]); k++) touch(some[i], some[k]);
}

Physics::Contact* Physics::find(const Contact& wanted) {
    auto found = std::ranges::lower_bound(contacts_, wanted, earlier<Contact, Contact>);
    return found != contacts_.end() && ids(*found) == ids(wanted) ? &*found : nullptr;
}

void Physics::enter(Contact contact) {
    if (Contact* now = find(contact)) {
        now->firstKnows = true;
        contact.first->object->tell([&](Behaviour& each) { each.onEnter(*contact.second); });
    }
    if (Contact* now = find(contact)) {
        now->secondKnows = true;
        contact.second->object->tell([&](Behaviour& each) { each.onEnter(*contact.first); });
    }
}

void Physics::exit(Contact contact) {
    if (Contact* now = find(contact); now && std::exchange(now->firstKnows, false))
        contact.first->object->tell([&](Behaviour& each) { each.onExit(*contact.second); });
    if (Contact* now = find(contact); now && std::exchange(now->secondKnows, false))
        contact.second->object->tell([&](Behaviour& each) { each.onExit(*contact.first); });
}

void Physics::leave(Collider& gone) {
    auto touches = [&](const Contact& each) { return each.first == &gone || each.second == &gone; };
    for (Contact& each : changed_)
        if (touches(each)) each = {};
    for (;;) {
        auto found = std::ranges::find_if(contacts_, touches);
        if (found == contacts_.end()) return;
        Contact contact = *found;
        contacts_.erase(found);
        bool isFirst = contact.first == &gone;
        Collider& other = isFirst ? *contact.second : *contact.first;
        if (isFirst ? contact.secondKnows : contact.firstKnows)
            other.object->tell([&](Behaviour& each) { each.onExit(gone); });
    }
}
}
