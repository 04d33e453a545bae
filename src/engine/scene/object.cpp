#include "engine/scene/physics.h"

#include <cmath>
#include <fmt/format.h>

namespace eng {
Vec3 Pose::toWorld(Vec3 local) const {
    Vec2 flat{local.x * scale.x, local.y * scale.y};
    if (turn != 0) flat = rotated(flat, turn);
    return {at.x + flat.x, at.y + flat.y, at.z + local.z};
}

Vec3 Pose::toLocal(Vec3 world) const {
    Vec2 flat{world.x - at.x, world.y - at.y};
    if (turn != 0) flat = rotated(flat, -turn);
    return {scale.x == 0 ? 0 : flat.x / scale.x, scale.y == 0 ? 0 : flat.y / scale.y, world.z - at.z};
}

// Under a mirrored parent everything turns the other way round.
Pose Pose::toWorld(const Pose& local) const {
    float way = scale.x * scale.y < 0 ? -1.f : 1.f;
    return {toWorld(local.at), {scale.x * local.scale.x, scale.y * local.scale.y}, turn + way * local.turn};
}

Pose Pose::toLocal(const Pose& world) const {
    float way = scale.x * scale.y < 0 ? -1.f : 1.f;
    Vec2 size{scale.x == 0 ? 0 : world.scale.x / scale.x, scale.y == 0 ? 0 : world.scale.y / scale.y};
    return {toLocal(world.at), size, way * (world.turn - turn)};
}

Object::Object(Scene& scene, std::string name, Object* parent)
    : name(std::move(name)), scene_(scene), age_(scene.born_++) {
    if (parent) parent->adopt(*this);
}

Object::~Object() = default;

Pose Object::pose() const {
    Pose local{at, scale, turn};
    Object* up = parent();
    return up ? up->pose().toWorld(local) : local;
}

float Object::worldTurn() const {
    float turn = std::fmod(pose().turn, 360.f);
    return turn < 0 ? turn + 360 : turn;
}

void Object::setWorldAt(Vec3 world) { at = parent() ? parent()->toLocal(world) : world; }

void Object::setWorldTurn(float degrees) {
    turn = parent() ? parent()->pose().toLocal(Pose{{}, {1, 1}, degrees}).turn : degrees;
}

Object* Object::parent() const { return parent_ == &scene_.world_ ? nullptr : parent_; }

void Object::setParent(Object* parent, Keep keep) {
    if (ended_) return;
    for (Object* up = parent; up; up = up->parent())
        if (up == this) return log(Level::Error, fmt::format("{} cannot stand below itself", name));

    Pose world = pose();
    std::vector<Object*> rest = parent_->children();
    std::erase(rest, this);
    parent_->replaceChildren(std::move(rest));
    (parent ? parent : &scene_.world_)->adopt(*this);

    Pose now = keep == Keep::Reset   ? Pose{}
               : keep == Keep::Local ? Pose{at, scale, turn}
               : parent              ? parent->pose().toLocal(world)
                                     : world;
    at = now.at, scale = now.scale, turn = now.turn;
}

// Takes a new child. What is put below a destroyed object is destroyed too.
void Object::adopt(Object& child) {
    if (ended_) {
        scene_.world_.adopt(child);
        return child.destroy();
    }
    if (children_.size() == children_.capacity()) {
        std::vector<Object*> larger;
        larger.reserve(std::max<std::size_t>(4, children_.size() * 2));
        larger = children_;
        replaceChildren(std::move(larger));
    }
    children_.push_back(&child);
    child.parent_ = this;
    child.spread();
    child.settle();
}

// The old list stays until the end of the frame: a loop over it may be running.
void Object::replaceChildren(std::vector<Object*> now) const {
    std::swap(children_, now);
    if (!now.capacity()) return;
    scene_.retired_.push_back(std::move(now));
    scene_.awaitDeletions();
}

const std::vector<Object*>& Object::children() const {
    if (stale_) {
        stale_ = false;
        std::vector<Object*> left = children_;
        std::erase_if(left, [](const Object* each) { return each->ended_; });
        replaceChildren(std::move(left));
    }
    return children_;
}

Object* Object::child(std::string_view path) const {
    std::size_t slash = path.find('/');
    for (Object* each : children())
        if (each->name == path.substr(0, slash)) {
            if (slash == path.npos) return each;
            if (Object* found = each->child(path.substr(slash + 1))) return found;
        }
    return nullptr;
}

Object* Object::find(std::string_view wanted, bool shownOnly) {
    if (shownOnly && !shown_) return nullptr;
    if (name == wanted) return this;
    for (Object* each : children())
        if (Object* found = each->find(wanted, shownOnly)) return found;
    return nullptr;
}

Object& Object::top() { return parent() ? parent()->top() : *this; }

void Object::setActive(bool active) {
    if (leaving_ || active == active_) return;
    active_ = active;
    spread();
    settle();
}

void Object::setLayerOfTree(int wanted) {
    layer = wanted;
    for (Object* each : children()) each->setLayerOfTree(wanted);
}

// Finds out for the whole tree what is shown now, before any hook runs.
void Object::spread() {
    bool shown = active_ && parent_->shown_;
    if (shown == shown_) return;
    shown_ = shown;
    for (Object* each : children()) each->spread();
}

// Tells the behaviours. Their hooks may switch, add and destroy what they like, here too.
void Object::settle() {
    for (std::size_t i = 0; i < behaviours_.size(); ++i) behaviours_[i]->settle();
    for (Object* each : children())
        if (each->active_) each->settle();
}

void Object::attach(Behaviour& made, unsigned walks) {
    made.object = this;
    made.age_ = scene_.born_++;
    behaviours_.push_back(&made);
    for (unsigned i = 0; i < scene_.walks_.size(); ++i)
        if (walks >> i & 1) scene_.walks_[i].push_back(&made);
    made.collides_ = walks >> unsigned(Walk::Colliders) & 1;
    if (made.collides_) ins<Physics>().join(static_cast<Collider&>(made));
}

void Object::tell(const std::function<void(Behaviour&)>& what) {
    for (std::size_t i = 0; i < behaviours_.size(); ++i)
        if (behaviours_[i]->on_) guarded([&] { what(*behaviours_[i]); });
}

void Object::greet(Behaviour& made) {
    if (made.ended_) return;
    guarded([&] { made.onCreate(); });
    made.created_ = true;
    if (ended_) made.end();
}

void Object::destroy() {
    if (leaving_) return;
    leaving_ = true;
    active_ = false;
    spread();
    settle();
    parent_->stale_ = true;
    end();
}

void Object::end() {
    if (ended_) return;
    ended_ = leaving_ = true;
    vanish();
    scene_.endedObjects_.push_back(this);
    scene_.awaitDeletions();
    for (std::size_t i = 0; i < behaviours_.size(); ++i) behaviours_[i]->end();
    for (Object* each : children()) each->end();
}
}
