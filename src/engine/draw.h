#pragma once

#include "engine/scene.h"

namespace eng {
struct Sort { int layer{}, order{}; };  int sortLayer(std::string_view name);   // layers in drawing order: see 6.2
struct Image { Int2 size; std::vector<std::uint32_t> argb; bool save(const std::string& png) const; PicturePtr picture(std::string name) const; };

class Camera : public Behaviour {
 public: float half{9.6f};                      // half the height of the view, in units
  bool draws{true};                             // the first drawing camera of a scene is the main one; others only convert
  Vec2 toScreen(Vec3 world) const;  Vec3 toWorld(Vec2 screen) const;      // z = 0
  Rect view() const;                            // what it sees of the world, from the lower left corner
  void shake(float units, float seconds);       // moves the picture, not the object
  Image capture(Int2 pixels); };                // renders the view once; works without a display

class Drawable : public Behaviour {             // base of all that is seen in the world
 public: Sort sort;  Colour colour;  float flash{}, glow{};               // 0..1: white laid over the picture, light added to it
  bool shown{true};                             // false hides only the picture; the object stays active
  virtual Rect bounds() const; };               // world

class SortGroup : public Behaviour { public: Sort sort; };   // everything below it sorts as one
class Sprite : public Drawable { public: PicturePtr picture;  Vec2 size; };            // size 0 = the picture's own
class Label : public Drawable {                 // text in the world
 public: std::string text, font;  float height{.5f};  Colour outline{0, 0, 0, 1};  float outlineWidth{}; };   // font "" = the default one
class Line : public Drawable {                  // beam, chain, bolt
 public: std::vector<Vec3> points;  float width{.1f};  PicturePtr picture;     // world points; the picture repeats along the line
  float jag{}, life{}; };                       // jag = lightning, units; life = seconds until it hides itself, 0 = stays

class Particles : public Drawable {             // plain numbers, no curves but one
 public: PicturePtr picture;  bool on{true}, loop{}, autoPlay{true};
  float duration{1}, rate{10}, delay{}, life{1}, size{.3f}, speed{1}, spread{360}, gravity{}, angle{}, tempo{1};   // seconds, units, degrees
  int burst{};  Curve sizeOverLife{{{0, 1}, {1, 0}}};
  void play(), stop();  float time() const; };  // play restarts; time since play

enum class Motion { None, Breathe, Bob, Lunge, Shake, Pop, Fall, Spin, Open };
struct Clip { std::string name; float seconds{1}; Motion motion{}; std::vector<PicturePtr> frames; };
class Clips : public Behaviour {                // stands for skeletons, state animators and frame players
 public: std::vector<Clip> clips;  std::string start{"idle"};  float tempo{1};
  bool has(std::string_view) const;  float length(std::string_view) const;     // 0 when absent
  void loop(std::string_view name);             // the base clip: "idle", "walk"
  void play(std::string_view name, bool hold = false);   // once, then back to the base clip; hold = stay at its end
  const std::string& current() const; };

struct Blit  { const Picture* picture{}; Vec2 at, size; float turn{}, z{}; Colour colour{}; float glow{}; };
struct Print { std::string_view text; Vec2 at; float height{.5f}, turn{}, z{}; Colour colour{}, outline{0, 0, 0, 1}; float outlineWidth{}; };
class Canvas {                                  // given to Module::draw
 public: void pictures(Sort, std::span<const Blit>);  void texts(Sort, std::span<const Print>);
  void line(Vec2 from, Vec2 to, Colour, float width = .03f); };
}
