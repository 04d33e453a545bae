#include "engine/scene/scene.h"

#include "engine/draw/draw.h"
#include "engine/scene/physics.h"

namespace eng {
namespace {
// A chain of start hooks that keeps making new behaviours may not hold up a frame for ever.
constexpr int maxStartRounds = 8;
}

void Behaviour::setEnabled(bool enabled) {
    if (ended_) return;
    enabled_ = enabled;
    settle();
}

void Behaviour::destroy() {
    if (ended_) return;
    setEnabled(false);
    end();
}

// Brings it in line with what has been switched, by itself, its object or a parent.
void Behaviour::settle() {
    bool on = created_ && enabled_ && !ended_ && object->shown_;
    if (on == on_) return;
    on_ = on;
    if (!on) {
        guarded([&] { onDisable(); });
        if (collides_) ins<Physics>().leave(static_cast<Collider&>(*this));
        return;
    }
    if (!started_ && !waiting_) {
        waiting_ = true;
        object->scene_.waiting_.push_back(this);
    }
    guarded([&] { onEnable(); });
}

void Behaviour::end() {
    if (ended_) return;
    ended_ = true;
    on_ = false;
    vanish();
    object->scene_.ended_.push_back(this);
    object->scene_.awaitDeletions();
    tasks.cancel();
}

Scene::Scene() : world_(*this, "", nullptr) { world_.shown_ = true; }

Scene::~Scene() {
    deletionsWait_ = true;  // nobody will come for them
    endAll();
    runDeletions();
}

void Scene::begin() {
    const std::string& first = App::current().setup().scene;
    if (!first.empty() && !loading_) enter(first, eng::load<Template>(first));
}

void Scene::endAll() {
    tasks_.cancel();
    for (Object* each : world_.children()) each->destroy();
}

Object& Scene::create(std::string name, Object* parent) {
    return *new Object(*this, std::move(name), parent ? parent : &world_);
}

Object* Scene::find(std::string_view nameOrPath) const {
    if (Object* found = world_.child(nameOrPath)) return found;
    for (Object* each : world_.children())
        if (Object* found = each->find(nameOrPath)) return found;
    return nullptr;
}

Object& Scene::findOrCreate(std::string_view name, Object* parent) {
    Object* found = find(name);
    if (!found) return create(std::string(name), parent);
    if (parent) found->setParent(parent, Keep::Reset);
    return *found;
}

std::vector<Object*> Scene::tagged(std::string_view tag) const {
    std::vector<Object*> found;
    auto look = [&](auto& self, const Object& at) -> void {
        for (Object* each : at.children()) {
            if (!each->active_) continue;
            if (each->tag == tag) found.push_back(each);
            self(self, *each);
        }
    };
    look(look, world_);
    std::ranges::sort(found, {}, &Object::age_);
    return found;
}

std::span<Behaviour* const> Scene::all(Walk walk) const { return walks_[unsigned(walk)]; }

void Scene::keep(Object& object) {
    object.setParent(nullptr);
    object.kept_ = true;
}

Camera* Scene::camera() const {
    Camera* kept = nullptr;
    for (Behaviour* each : all(Walk::Cameras)) {
        auto* camera = static_cast<Camera*>(each);
        if (!camera->on() || !camera->draws) continue;
        if (!camera->object->top().kept_) return camera;
        if (!kept) kept = camera;
    }
    return kept;
}

void Scene::startHooks() {
    for (int round = 0; round < maxStartRounds && !waiting_.empty(); ++round) {
        starting_.clear();
        starting_.swap(waiting_);
        std::ranges::sort(starting_, {}, &Behaviour::age_);
        for (Behaviour* each : starting_) {
            each->waiting_ = false;
            if (!each->on_) continue;
            each->started_ = true;
            guarded([&] { each->onStart(); });
        }
    }
}

template <class Step> void Scene::run(Walk walk, Step step) {
    auto& behaviours = walks_[unsigned(walk)];
    for (std::size_t i = 0, count = behaviours.size(); i < count; ++i) {
        Behaviour& each = *behaviours[i];
        if (each.on_ && each.started_) guarded([&] { step(each); });
    }
}

void Scene::fixedBehaviours(float dt) {
    run(Walk::FixedStep, [&](Behaviour& each) { each.onFixedStep(dt); });
}
void Scene::updateBehaviours(float dt) {
    run(Walk::Update, [&](Behaviour& each) { each.onUpdate(dt); });
}
void Scene::motion(float game, float real) {
    run(Walk::Motion, [&](Behaviour& each) { each.onMotion(each.object->top().hosted ? real : game); });
}
void Scene::lateBehaviours(float dt) {
    run(Walk::LateUpdate, [&](Behaviour& each) { each.onLateUpdate(dt); });
}

void Scene::destroyHooks() {
    for (; farewells_ < ended_.size(); ++farewells_) {
        Behaviour& each = *ended_[farewells_];
        if (each.created_) guarded([&] { each.onDestroy(); });
    }
}

void Scene::awaitDeletions() {
    if (!std::exchange(deletionsWait_, true)) App::current().atFrameEnd([this] { runDeletions(); });
}

void Scene::runDeletions() {
    destroyHooks();
    farewells_ = 0;
    deletionsWait_ = false;
    auto behaviours = std::exchange(ended_, {});
    auto objects = std::exchange(endedObjects_, {});
    if (!behaviours.empty()) {
        auto ended = [](const Behaviour* each) { return each->ended_; };
        for (auto& walk : walks_) std::erase_if(walk, ended);
        std::erase_if(waiting_, ended);
    }
    for (Object* each : objects) each->parent_->children();  // forgets the destroyed ones
    for (Behaviour* each : behaviours) {
        if (!each->object->ended_) std::erase(each->object->behaviours_, each);
        delete each;
    }
    for (Object* each : objects) delete each;
    retired_.clear();
}

std::shared_ptr<Loading> Scene::load(std::string location) {
    next_ = std::move(location);
    if (loading_) return loading_;  // the later one takes the place of one that is still on its way
    auto loading = loading_ = std::make_shared<Loading>();
    tasks_.start(change());
    return loading;
}

Task<> Scene::change() {
    std::string location;
    TemplatePtr file;
    do {
        location = next_;
        file = location.empty() ? nullptr : co_await loadLater<Template>(location);
        loading_->progress = .5f;
        co_await nextFrame();
    } while (location != next_);
    enter(location, file);
}

// All hooks of the old scene have run before the first one of the new.
void Scene::enter(std::string_view location, const TemplatePtr& file) {
    for (Object* each : world_.children())
        if (!each->kept_) each->destroy();
    destroyHooks();
    name_ = location.substr(location.rfind('/') + 1);
    if (file) build(*file);
    App::current().atFrameEnd(unloadUnused);
    if (loading_) *std::exchange(loading_, nullptr) = {.done = true, .progress = 1};
}
}
