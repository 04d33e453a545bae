#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace eng {
struct Vec2 { float x{}, y{};
  Vec2 operator+(Vec2) const; Vec2 operator-(Vec2) const; Vec2 operator*(float) const; bool operator==(const Vec2&) const = default;
  float length() const; Vec2 unit() const; };                 // unit of zero is zero
struct Vec3 { float x{}, y{}, z{};
  Vec3() = default; Vec3(float x, float y, float z = 0); Vec3(Vec2 p, float z = 0);
  Vec3 operator+(Vec3) const; Vec3 operator-(Vec3) const; Vec3 operator*(float) const; bool operator==(const Vec3&) const = default;
  float length() const; Vec2 xy() const; };
struct Int2 { int x{}, y{}; }; struct Int3 { int x{}, y{}, z{}; };
struct Rect { float x{}, y{}, width{}, height{}; bool has(Vec2) const; };
struct Colour { float r{1}, g{1}, b{1}, a{1}; static Colour of(std::string_view hex); };   // "#RRGGBB", "#RRGGBBAA"
struct Curve { std::vector<Vec2> keys; float at(float t) const; };    // straight between keys, level outside them

float angleOf(Vec2);  Vec2 heading(float degrees);                    // 0 = +x
float turnTowards(float from, float to, float part);                  // the shorter way; part is clamped to 0..1
Vec2  rotated(Vec2, float degrees);
int   toInt(double);                    // cuts towards zero; outside the range and not-a-number give the smallest int
int   clampInt(double);                 // cuts towards zero; outside the range gives the nearest int, not-a-number gives 0

class Tracked { public: Tracked(); Tracked(const Tracked&) = delete; virtual ~Tracked(); };
template<class T> class Ref {           // 8 bytes; reads null from the moment of destroy()
 public: Ref() = default; Ref(T*); Ref(T&); T* get() const; T* operator->() const; T& operator*() const; explicit operator bool() const;
  bool operator==(const Ref&) const; };

template<class... A> class Signal {     // handlers kept on one object (click, changed); runs over a copy of the list
 public: template<class F> void add(F f);                             // f takes A... or nothing
  template<class F> void set(F f);      // replaces all earlier handlers: the rule for pooled list items
  void clear(); void operator()(A...) const; };

template<class K, class V> class OrderedMap {   // iterates in order of insertion; a new key takes the place freed last
 public: struct Entry { K key; V value; };
  V* find(const K&);  const V* find(const K&) const;  V& operator[](const K&);  bool erase(const K&);  std::size_t size() const;
  Entry* begin();  Entry* end();  const Entry* begin() const;  const Entry* end() const; };

enum class Level { Error, Assert, Warning, Log, Exception };
void log(Level, std::string_view text);
class Sub { public: Sub() = default; Sub(Sub&&) noexcept; Sub& operator=(Sub&&) noexcept; ~Sub(); void off(); };   // held as long as a subscription (4.6) or a pause (4.5) shall last
[[nodiscard]] Sub onLog(std::function<void(Level, std::string_view text, std::string_view stack)>, bool anyThread = false);   // uncaught failures too

class Random {                          // ins<Random>(): whatever decides something draws from it
 public: void seed(std::uint64_t);  void script(std::vector<double> shares);   // tests: the next draws, as shares 0..1 of the range
  int   number(int from, int below);    // below is excluded; an empty range gives from
  float real(float from, float to);     // both ends possible
  Vec2  inDisc();  Vec2 direction();    // uniform in the unit disc; unit length
  template<class T> void shuffle(std::vector<T>&); };
struct LookRandom : Random {};          // for what is only seen (sparks, jitter): it never shifts the draws of the rules
}
