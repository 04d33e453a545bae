#pragma once

#include "engine/assets.h"
#include "engine/fields.h"

#include <array>
#include <span>

namespace eng {
class Behaviour;
class Camera;
class Collider;
class Drawable;
class Object;
class Scene;
class SortGroup;

// What a change of parent leaves alone. Reset: place 0, no turn, scale 1.
enum class Keep { World, Local, Reset };

// What the engine itself walks over, in order of creation.
enum class Walk : unsigned { FixedStep, Update, Motion, LateUpdate, Drawables, Colliders, Cameras, SortGroups, Count };

// Where something stands, how large it is and which way it is turned.
struct Pose {
    Vec3 at;
    Vec2 scale{1, 1};
    float turn{};

    Vec3 toWorld(Vec3 local) const;
    Vec3 toLocal(Vec3 world) const;
    Pose toWorld(const Pose& local) const;
    Pose toLocal(const Pose& world) const;
};

// Whatever hangs on an object: pictures, colliders, the game's own code. Only those hooks are ever called that a class
// overrides, so never overload the name of one.
class Behaviour : public Tracked {
public:
    Object* object{};
    Scope tasks;  // cancelled when it is destroyed

    bool enabled() const { return enabled_; }
    bool on() const { return on_; }  // enabled, on a shown object, not destroyed
    bool started() const { return started_; }
    void setEnabled(bool);
    void destroy();

    virtual void onCreate() {}   // once, inside add() or spawn(), also on hidden objects; fields of the file are set
    virtual void onEnable() {}   // inside setActive and setEnabled; the first one comes before onStart
    virtual void onDisable() {}  // the same, and inside destroy
    virtual void onStart() {}    // once, before the first fixed step, update or late update
    virtual void onFixedStep(float) {}
    virtual void onUpdate(float) {}
    virtual void onMotion(float) {}  // with the tweens: for what only looks alive. By the real clock on a hosted object
    virtual void onLateUpdate(float) {}
    virtual void onEnter(Collider&) {}  // the other one's, which has begun to touch this object's collider
    virtual void onExit(Collider&) {}   // the same when they part, or when the other one vanishes
    virtual void onTap() {}             // pressed and released over its collider, with nothing and no window in front
    virtual void onDestroy() {}

private:
    friend class Object;
    friend class Scene;
    void settle();
    void end();

    std::uint64_t age_{};
    bool enabled_{true}, on_{}, created_{}, started_{}, waiting_{}, collides_{}, ended_{};
};

// A thing of the scene: a name, a place, and the behaviours that hang on it. Its parent owns it.
class Object : public Tracked {
public:
    std::string name, tag;
    int layer{};    // of the collision table
    bool hosted{};  // on a top object: a window shows the whole tree, and no camera does

    // The place relative to the parent; write it freely. A negative scale mirrors.
    Vec3 at;
    Vec2 scale{1, 1};
    float turn{};

    // The place in the world.
    Pose pose() const;
    Vec3 worldAt() const { return pose().at; }
    Vec2 worldScale() const { return pose().scale; }
    float worldTurn() const;  // 0..360
    void setWorldAt(Vec3);
    void setWorldTurn(float);
    Vec3 toWorld(Vec3 local) const { return pose().toWorld(local); }
    Vec3 toLocal(Vec3 world) const { return pose().toLocal(world); }

    // The tree. A loop over children() is safe whatever becomes of them meanwhile.
    Object* parent() const;
    void setParent(Object*, Keep = Keep::World);
    const std::vector<Object*>& children() const;  // in order
    Object* child(std::string_view path) const;    // direct levels, "a/b"; hidden ones too; null when absent
    Object* find(std::string_view name, bool shownOnly = false);  // depth first, itself included
    Object& top();                                                // of its own tree

    // Hidden, also by a parent: no hooks, no contacts, not drawn.
    bool active() const { return active_; }
    bool activeInTree() const { return shown_; }
    void setActive(bool);
    void setLayerOfTree(int);

    // The behaviours. Where a T is asked for, a subclass counts.
    template <class T> T* get() const;                                // first one here
    template <class T> T* getUp() const;                              // here or on the nearest ancestor
    template <class T> T* getDown(bool shownOnly = false) const;      // here or first below
    template <class T> std::vector<T*> all(bool below = true) const;  // here and, unless below is false, under it
    template <class T> T& add();                                      // onCreate() has run when it returns
    template <class T> T& getOrAdd();

    void destroy();                                     // with everything below it
    void tell(const std::function<void(Behaviour&)>&);  // all behaviours here that are on()

private:
    friend class Behaviour;
    friend class Scene;
    friend struct Builder;

    Object(Scene&, std::string name, Object* parent);
    ~Object() override;
    void attach(Behaviour&, unsigned walks);
    void greet(Behaviour&);  // its onCreate
    void adopt(Object&);
    void replaceChildren(std::vector<Object*>) const;
    void spread();
    void settle();
    void end();

    Scene& scene_;
    Object* parent_{};
    mutable std::vector<Object*> children_;
    std::vector<Behaviour*> behaviours_;
    std::uint64_t age_{};
    bool active_{true}, shown_{}, kept_{}, leaving_{}, ended_{};
    mutable bool stale_{};  // children_ still names destroyed ones
};

// How far a new scene has come: 0..1.
struct Loading {
    bool done{};
    float progress{};
};

// All that stands in the world, and the change from one scene file to the next.
class Scene : public EngineModule {
public:
    Scene();
    ~Scene() override;

    Object& create(std::string name, Object* parent = nullptr);
    Object& spawn(const TemplatePtr&, Object* parent = nullptr);  // named name + "(Clone)"; null: empty, logged

    Object* find(std::string_view nameOrPath) const;  // "XRoot/Canvas" from the top, else a name anywhere; also hidden
    Object& findOrCreate(std::string_view name, Object* parent = nullptr);  // a parent takes it over with Keep::Reset
    std::vector<Object*> tagged(std::string_view tag) const;                // shown ones, in order of creation
    std::span<Behaviour* const> all(Walk) const;                            // some may not be on()

    std::shared_ptr<Loading> load(std::string location);  // replaces everything not kept; "" = an empty one
    void keep(Object&);                                   // survives scene changes; becomes a top object
    const std::string& name() const { return name_; }     // "City" for "Scenes/City"
    Camera* camera() const;                               // the main camera of the loaded scene

    void begin() override;
    void endAll() override;
    void startHooks() override;
    void fixedBehaviours(float) override;
    void updateBehaviours(float) override;
    void motion(float game, float real) override;
    void lateBehaviours(float) override;

private:
    friend class Behaviour;
    friend class Object;
    friend struct Builder;

    template <class Step> void run(Walk, Step step);
    void destroyHooks();
    void awaitDeletions();
    void runDeletions();
    void build(const Template&);  // the objects of a scene file
    Task<> change();
    void enter(std::string_view location, const TemplatePtr&);

    std::array<std::vector<Behaviour*>, unsigned(Walk::Count)> walks_;
    std::vector<Behaviour*> waiting_, starting_;  // for their start hook
    std::vector<Behaviour*> ended_;               // destroyed in this frame, the first ones already without onDestroy
    std::vector<Object*> endedObjects_;
    std::size_t farewells_{};                    // so many of ended_ have had their onDestroy
    std::vector<std::vector<Object*>> retired_;  // former lists of children, which somebody may still be reading
    std::uint64_t born_{};
    bool deletionsWait_{};

    std::string name_, next_;  // next_: the location of the scene that is being loaded
    std::shared_ptr<Loading> loading_;
    Scope tasks_;
    Object world_;  // the parent of the top objects
};

// A class of behaviours that object files can name. BEHAVIOUR makes one, and all are linked when the program starts.
struct BehaviourKind {
    struct Made {
        Behaviour* behaviour;
        void* fields;  // where the places of its fields count from
    };
    std::string_view name;
    Made (*make)();
    unsigned walks;
    std::span<const Field> (*fields)();
    const BehaviourKind* next;
    inline static const BehaviourKind* first{};

    template <class T> static BehaviourKind of(std::string_view name);
    static const BehaviourKind* named(std::string_view);

private:
    BehaviourKind(std::string_view name, Made (*make)(), unsigned walks, std::span<const Field> (*fields)())
        : name(name), make(make), walks(walks), fields(fields), next(std::exchange(first, this)) {}
};

template <class T> T* Object::get() const {
    for (Behaviour* each : behaviours_)
        if (!each->ended_)
            if (auto* found = dynamic_cast<T*>(each)) return found;
    return nullptr;
}

template <class T> T* Object::getUp() const {
    for (const Object* here = this; here; here = here->parent())
        if (auto* found = here->get<T>()) return found;
    return nullptr;
}

template <class T> T* Object::getDown(bool shownOnly) const {
    if (shownOnly && !shown_) return nullptr;
    if (auto* found = get<T>()) return found;
    for (Object* each : children())
        if (auto* found = each->getDown<T>(shownOnly)) return found;
    return nullptr;
}

template <class T> std::vector<T*> Object::all(bool below) const {
    std::vector<T*> found;
    for (Behaviour* each : behaviours_)
        if (!each->ended_)
            if (auto* one = dynamic_cast<T*>(each)) found.push_back(one);
    if (below)
        for (Object* each : children())
            for (T* one : each->all<T>()) found.push_back(one);
    return found;
}

// The lists in which a class belongs: one for each hook that it overrides, and those of its engine base.
template <class T> constexpr unsigned walksOf() {
    using Hook = void (Behaviour::*)(float);
    auto in = [](Walk walk, bool yes) { return yes ? 1u << unsigned(walk) : 0u; };
    return in(Walk::FixedStep, !std::is_same_v<decltype(&T::onFixedStep), Hook>) |
           in(Walk::Update, !std::is_same_v<decltype(&T::onUpdate), Hook>) |
           in(Walk::Motion, !std::is_same_v<decltype(&T::onMotion), Hook>) |
           in(Walk::LateUpdate, !std::is_same_v<decltype(&T::onLateUpdate), Hook>) |
           in(Walk::Drawables, std::is_base_of_v<Drawable, T>) | in(Walk::Colliders, std::is_base_of_v<Collider, T>) |
           in(Walk::Cameras, std::is_base_of_v<Camera, T>) | in(Walk::SortGroups, std::is_base_of_v<SortGroup, T>);
}

template <class T> T& Object::add() {
    T* made = new T;
    attach(*made, walksOf<T>());
    greet(*made);
    made->settle();
    return *made;
}

template <class T> T& Object::getOrAdd() {
    T* found = get<T>();
    return found ? *found : add<T>();
}

template <class T> BehaviourKind BehaviourKind::of(std::string_view name) {
    auto make = [] {
        T* made = new T;
        return Made{made, made};
    };
    return {name, make, walksOf<T>(), fieldsOf<T>};
}

// In object files, pictures and other object files are named by their locations, and objects by their paths in the
// file.
bool setPicture(void* member, std::string_view location);
bool setTemplate(void* member, std::string_view location);
template <> inline constexpr Type typeFor<PicturePtr>{.kind = Type::Asset, .setText = setPicture};
template <> inline constexpr Type typeFor<TemplatePtr>{.kind = Type::Asset, .setText = setTemplate};
template <> inline constexpr Type typeFor<Ref<Object>>{.kind = Type::Object};
}

// In the source file of a behaviour: BEHAVIOUR(HitFlash, targets, seconds) lists the fields that object files may set,
// inherited ones too, and lets them say <HitFlash …/>. In a header, every file that includes it would compile it anew.
#define BEHAVIOUR(T, ...)                                                                                              \
    FIELDS(T __VA_OPT__(, ) __VA_ARGS__)                                                                               \
    [[maybe_unused]] static const ::eng::BehaviourKind behaviourKind##T = ::eng::BehaviourKind::of<T>(#T);
