#include "engine/scene/physics.h"

#include "engine/device/input.h"
#include "engine/draw/draw.h"
#include "engine/scene/shape.h"
#include "engine/ui/root.h"

#include <bit>
#include <cmath>
#include <tuple>

namespace eng {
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
    std::vector<Shape> shapes;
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
    auto left = [](const Shape& each) { return each.centre.x - each.reach.x; };
    std::ranges::sort(shapes, {}, left);
    touching_.clear();
    for (std::size_t i = 0; i < shapes.size(); i++) {
        const Shape& one = shapes[i];
        std::uint32_t others = meets(one.collider->object->layer);
        float right = one.centre.x + one.reach.x;
        for (std::size_t k = i + 1; k < shapes.size() && left(shapes[k]) <= right; k++) {
            if (!(shapes[k].layer & others) || !one.touches(shapes[k])) continue;
            auto [first, second] =
                std::minmax(one.collider, shapes[k].collider, [](auto* a, auto* b) { return a->id < b->id; });
            touching_.push_back({first, second});
        }
    }
    std::ranges::sort(touching_, earlier<Contact, Contact>);

    changed_.clear();
    std::ranges::set_difference(contacts_, touching_, std::back_inserter(changed_), earlier<Contact, Contact>);
    std::size_t parted = changed_.size();
    std::ranges::set_difference(touching_, contacts_, std::back_inserter(changed_), earlier<Contact, Contact>);
    for (std::size_t i = 0; i < changed_.size(); i++)
        if (changed_[i].first) i < parted ? exit(changed_[i]) : enter(changed_[i]);
    changed_.clear();
}

Physics::Contact* Physics::find(const Contact& wanted) {
    auto found = std::ranges::lower_bound(contacts_, wanted, earlier<Contact, Contact>);
    return found != contacts_.end() && ids(*found) == ids(wanted) ? &*found : nullptr;
}

void Physics::enter(Contact contact) {
    contacts_.insert(std::ranges::lower_bound(contacts_, contact, earlier<Contact, Contact>), contact);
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
    if (Contact* now = find(contact)) contacts_.erase(contacts_.begin() + (now - contacts_.data()));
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
