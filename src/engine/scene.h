#pragma once

#include "engine/assets.h"
#include "engine/fields.h"

namespace eng {
class Behaviour; class Camera; class Collider;
enum class Keep { World, Local, Reset };        // what a change of parent leaves alone; Reset = place 0, no turn, scale 1

class Object : public Tracked {
 public:
  std::string name, tag;  int layer{};          // layer of the collision table
  Vec3 at;  Vec2 scale{1, 1};  float turn{};    // local; write them freely. A negative scale mirrors
  Vec3 worldAt() const;  Vec2 worldScale() const;  float worldTurn() const;       // worldTurn in 0..360
  void setWorldAt(Vec3), setWorldTurn(float);
  Vec3 toWorld(Vec3 local) const, toLocal(Vec3 world) const;

  Object* parent() const;  void setParent(Object*, Keep = Keep::World);
  const std::vector<Object*>& children() const; // in order
  Object* child(std::string_view path) const;   // direct levels, "a/b"; hidden ones too; null when absent
  Object* find(std::string_view name, bool shownOnly = false);   // depth first, itself included
  Object& top();                                // of its own tree
  bool active() const, activeInTree() const;  void setActive(bool);   // hidden (also by a parent): no hooks, no contacts, not drawn
  void setLayerOfTree(int);

  template<class T> T* get() const;             // first one here; a subclass counts
  template<class T> T* getUp() const;           // here or on the nearest ancestor
  template<class T> T* getDown(bool shownOnly = false) const;    // here or first below
  template<class T> std::vector<T*> all(bool below = true) const;   // here and, unless below is false, in everything under it
  template<class T> T& add();                   // onCreate() has run when it returns
  template<class T> T& getOrAdd();
  void destroy(); };                            // with everything below it

class Behaviour : public Tracked {              // whatever hangs on an object: pictures, colliders, game code
 public:
  Object* object{};  Scope tasks;               // cancelled when it is destroyed
  bool enabled() const;  void setEnabled(bool);  void destroy();
  // Hooks are public. Only overridden ones are ever called: an object without hooks costs nothing per frame.
  virtual void onCreate() {}                    // once, inside add() or spawn(), also on hidden objects; fields of the file are set
  virtual void onEnable() {}  virtual void onDisable() {}   // inside setActive / setEnabled; first onEnable comes before onStart
  virtual void onStart() {}                     // once, before the first fixed step, update or late update
  virtual void onFixedStep(float) {}  virtual void onUpdate(float) {}  virtual void onLateUpdate(float) {}
  virtual void onEnter(Collider&) {}  virtual void onExit(Collider&) {}           // the other side; see 4.12
  virtual void onTap() {}                       // pressed and released over this object's collider, no window between; front-most object only
  virtual void onDestroy() {} };

struct Loading { bool done{}; float progress{}; };   // 0..1
class Scene : public Module {
 public:
  Object& create(std::string name, Object* parent = nullptr);
  Object& spawn(const TemplatePtr&, Object* parent = nullptr);   // named name + "(Clone)", with the file's own place and active flag; null: empty, logged
  Object* find(std::string_view nameOrPath) const;    // "XRoot/Canvas" from the top objects, else a name anywhere; hidden ones too
  Object& findOrCreate(std::string_view name, Object* parent = nullptr);   // with a parent: moved there with Keep::Reset, found or new
  std::vector<Object*> tagged(std::string_view tag) const;       // shown ones, in order of creation
  void keep(Object&);                                 // survives scene changes
  std::shared_ptr<Loading> load(std::string location);   // replaces everything not kept
  const std::string& name() const;                    // "City" for "Scenes/City"
  Camera* camera() const; };                          // the main camera of the loaded scene
}
#define BEHAVIOUR(T, ...) /* FIELDS(T, ...) and makes <T …/> usable in object files */
