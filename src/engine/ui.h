#pragma once

#include "engine/draw.h"
#include "engine/tween.h"
#include "engine/text.h"

namespace eng::ui {
class Component; class Ui;
struct Touch { Vec2 at; void stop(); };         // at: root units; stop: parents do not hear it and nothing scrolls
class Node : public Tracked {
 public: std::string name;
  float x{}, y{}, width{}, height{}, scaleX{1}, scaleY{1}, turn{}, alpha{1};
  Vec2 pivot;  bool anchored{};                 // pivot 0..1: centre of scale and turn; anchored: x, y are the pivot's place
  bool visible{true}, touchable{true}, grey{};  // touchable=false lets touches through to what lies below; grey is only a look
  Signal<Touch&> click, touchBegin;             // each rises to every parent unless stopped
  void fireClick();                             // runs the handlers as a tap would: tutorial, tests
  Component* parent() const;  int index() const;  bool inside(const Node&) const;
  Vec2 toRoot(Vec2 local = {}) const, fromRoot(Vec2) const, toNode(Vec2 local, const Node&) const;
  void centrePivot();                           // for scaling in place; the node does not move
  void destroy(); };                            // with all that is in it, its tweens and hosted objects

class Text : public Node {
 public: std::string text, font;  float fontSize{36};  Colour colour, stroke{0, 0, 0, 0};  bool markup{};
  void var(std::string_view name, std::string value); };   // fills {NAME=default} in the text
class TextInput : public Text { public: std::string prompt; int maxLength{}; Signal<> changed; };   // length in UTF-16 units, 0 = any
class Pic : public Node { public: std::string url; Colour colour; float amount{1}; };   // amount: share shown, 0..1
class Graph : public Node {                     // a drawn box, or the place of one scene object drawn in UI order
 public: Colour colour{0, 0, 0, 0}, line{0, 0, 0, 0};  float radius{};
  void host(Object&);  Object* hosted() const;  void clear(); };   // hosted: 1 unit = 1 UI unit, y up, from this node's origin; clear destroys it

struct Pages { int count{1}; int page() const; void set(int); Signal<int> changed; };   // a "controller"; a page out of range is clamped and logged
struct Transition {
  void play(std::function<void()> done = {});
  void play(int times, std::function<void()> done = {}, float from = 0);   // −1 times = for ever; from: seconds left out at first
  void stop();  void finish();                  // both jump to the end state; only finish runs done
  Wait finished();                              // ends with the play, for whatever reason
  bool playing() const;  float seconds() const;  Clock clock{Clock::Real}; };
struct Scroll {                                 // in UI units
  Vec2 at() const, view() const, content() const;  void moveTo(Vec2, bool smooth = false);
  void show(const Node&, bool smooth = false);  // brings its upper left corner to the view's, as far as the content reaches
  int page() const;  void setPage(int, bool smooth = false);
  bool atEnd() const;  Signal<> moved; };       // atEnd: also true when all fits; known from the first layout on

struct Shown { template<class T> Shown(const T&); };       // a text, a number, yes or no, an enumeration member
struct Setting { std::string_view path; Shown value; };
class Component : public Node {
 public: bool opaque{true};                     // false: empty places let touches through
  template<class T = Node> T* find(std::string_view path) const;   // "ActMain/btn_close", "list/2/icon"; null when absent: for optional children
  template<class T = Node> T& get(std::string_view path);          // absent: logged once, an inert T
  void set(std::string_view path, Shown);  void set(std::initializer_list<Setting>);   // what children show, see below
  Pages& pages(std::string_view path);          // absent: logged once, an inert one
  Transition& transition(std::string_view path);   // absent: an inert one that is done at once
  void settle();                                // places and measures all that is in it now, not only in stage 12
  int count() const;  Node* at(int) const;  void add(Node&), remove(Node&), setIndex(Node&, int);   // later = on top; index is clamped
  Scroll* scroll{}; };                          // null unless the layout gives it one
class Button : public Component { public: bool selected{}; std::string sound; };
class Progress : public Component { public: double value{}, max{100}; Tween to(double value, float seconds); };

class List : public Component {                 // uses its items again; each is as new before it is drawn
 public: template<class Row, class F> void setItems(std::vector<Row>, F draw);   // one item a row: draw(item, row) or draw(item, row, index)
  void setCount(int, std::function<void(Component& item, int index)> draw = {});
  void redraw();                                // every item once more; virtual: the visible ones
  int itemCount() const;  Component* item(int index) const;            // null while a virtual one is out of sight
  std::function<Vec2(int index)> itemSize;      // only for virtual lists whose items differ in size
  Component& addItem();  void returnItem(Component&);                  // one at a time: flying icons, tips
  void show(int index, bool smooth = false, bool first = false);       // first: becomes the first one seen
  Signal<int> itemClick; };

class Window : public Component {               // base of the game's windows
 public: void show();                           // to the top of the root; that is all when it is shown. First time: load(), onInit(); each time: playShow()
  void hide();                                  // takes no touches from now on; playHide() must end in close()
  void close();  bool shown() const;            // close: leaves the root now; shown: from show() to hide()
  Component* content{};                         // always as large as the root
  Scope tasks;                                  // one showing's work: hide() and close() cancel it, and a show() that overtakes a hide()
  virtual bool load() = 0;                      // fills content; false = it stays empty, without onInit and playShow
  virtual void onInit() {}  virtual void playShow() {}  virtual void playHide() { close(); }  virtual void onHidden() {}  virtual void onUpdate(float) {}
  virtual void onCloseTap() { hide(); } };      // a node with close="yes" was clicked

class Root : public Component {
 public: Signal<> resized;  Node* touched() const, *touched(Vec2 screen) const;   // under the pointer or a touch: null or the root = no window there
  float safeTop() const, safeBottom() const;    // height of the unsafe strips, UI units
  Vec2 fromScreen(Vec2) const, toScreen(Vec2) const, fromWorld(Vec3) const;  Vec3 toWorld(Vec2) const; };   // main camera, z = 0
class Ui : public Module {
 public: Root& root();
  bool loadPackage(std::string_view name, std::string_view folder = {});   // at once; counted: each load needs its remove
  void removePackage(std::string_view), removeAllPackages();
  Component* create(std::string_view url);      // "ui://Package/Item"; null when absent
  PicturePtr picture(std::string_view url);     // a package picture for sprites of the scene
  std::function<std::string(std::string_view key)> translate;   // gives "@Key" texts; a language change rebuilds windows
  bool sounds{true};  std::string clickSound; };
}
