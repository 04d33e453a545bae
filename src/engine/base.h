#pragma once

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace eng {

// ---- Numbers ----

struct Vec2 {
    float x{}, y{};

    Vec2 operator+(Vec2 b) const { return {x + b.x, y + b.y}; }
    Vec2 operator-(Vec2 b) const { return {x - b.x, y - b.y}; }
    Vec2 operator*(float f) const { return {x * f, y * f}; }
    bool operator==(const Vec2&) const = default;
    float length() const;
    Vec2 unit() const;  // of zero: zero
};

struct Vec3 {
    float x{}, y{}, z{};

    Vec3() = default;
    Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    Vec3(Vec2 p, float z = 0) : x(p.x), y(p.y), z(z) {}
    Vec3 operator+(Vec3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    Vec3 operator-(Vec3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
    bool operator==(const Vec3&) const = default;
    float length() const;
    Vec2 xy() const { return {x, y}; }
};

struct Int2 {
    int x{}, y{};
    bool operator==(const Int2&) const = default;
};

struct Int3 {
    int x{}, y{}, z{};
    bool operator==(const Int3&) const = default;
};

struct Rect {
    float x{}, y{}, width{}, height{};
    bool operator==(const Rect&) const = default;
    bool has(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
};

struct Colour {
    float r{1}, g{1}, b{1}, a{1};
    bool operator==(const Colour&) const = default;
    static Colour of(std::string_view hex);  // "#RRGGBB", "#RRGGBBAA"; anything else is white and logged
};

// Straight between its keys, level outside them.
struct Curve {
    std::vector<Vec2> keys;
    float at(float t) const;
};

// Angles are degrees, counter-clockwise from +x.
float angleOf(Vec2);
Vec2 heading(float degrees);
Vec2 rotated(Vec2, float degrees);
Colour mixed(Colour from, Colour to, float part);
float turnTowards(float from, float to, float part);  // the shorter way; part is clamped to 0..1

int toInt(double);     // cuts towards zero; outside the range and not-a-number give the smallest int
int clampInt(double);  // cuts towards zero; outside the range gives the nearest int, not-a-number gives 0

// ---- References ----

// What can vanish under its users. They keep a Ref to it, never a pointer, across a frame, a wait or a callback.
class Tracked {
public:
    Tracked();
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;
    virtual ~Tracked();

    void vanish();  // from now on every Ref to it reads null; destroy() of objects and nodes begins with this
    bool vanished() const { return vanished_; }

private:
    template <class T> friend class Ref;
    struct Watch {
        Tracked* target;
        unsigned refs;
    };
    Watch* watch();
    static void release(Watch*);

    Watch* watch_{};  // made for the first Ref
    bool vanished_{};
};

// Reads null from the moment its target is destroyed. Two references are equal when they read the same.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(T* target) : watch_(target ? const_cast<std::remove_const_t<T>*>(target)->watch() : nullptr) {}
    Ref(T& target) : Ref(&target) {}
    template <class Derived> Ref(const Ref<Derived>& other) : Ref(other.get()) {}
    Ref(const Ref& other) : watch_(other.watch_) {
        if (watch_) watch_->refs++;
    }
    Ref(Ref&& other) noexcept : watch_(std::exchange(other.watch_, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(watch_, other.watch_);
        return *this;
    }
    ~Ref() { Tracked::release(watch_); }

    T* get() const { return watch_ ? static_cast<T*>(watch_->target) : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get(); }
    bool operator==(const Ref& other) const { return get() == other.get(); }

private:
    Tracked::Watch* watch_{};
};

// ---- Log ----

enum class Level { Error, Assert, Warning, Log, Exception };
void log(Level, std::string_view text);  // from any thread
void logFailure(std::exception_ptr);     // an exception that ends here, as Level::Exception
std::string typeName(const std::type_info&);

// Runs a callback whose failure must not reach its caller: it is logged, and the frame goes on.
template <class F> void guarded(F&& callback) {
    try {
        callback();
    } catch (...) {
        logFailure(std::current_exception());
    }
}

// Held as long as a subscription or a pause shall last.
class [[nodiscard]] Sub {
public:
    // The served side, shared with whoever serves it. `on` ends with off(), `kept` with the Sub itself.
    struct Held {
        virtual ~Held() = default;
        std::atomic<bool> on{true}, kept{true};
    };

    Sub() = default;
    explicit Sub(std::shared_ptr<Held>);
    Sub(Sub&&) noexcept = default;
    Sub& operator=(Sub&&) noexcept;
    ~Sub();
    void off();

private:
    std::shared_ptr<Held> held_;
};

using LogListener = std::function<void(Level, std::string_view text, std::string_view stack)>;
Sub onLog(LogListener, bool anyThread = false);  // false: always called on the main thread

// ---- Handlers kept on one object: click, changed ----

template <class... A> class Signal {
public:
    // The handler takes A... or nothing.
    template <class F> void add(F handler) { keep(std::move(handler), nullptr); }
    // Heard as long as the Sub is held: for whoever may go before the signal does.
    template <class F> Sub on(F handler) {
        auto held = std::make_shared<Sub::Held>();
        keep(std::move(handler), held);
        return Sub(std::move(held));
    }
    // Replaces all earlier handlers: the rule for pooled list items.
    template <class F> void set(F handler) {
        clear();
        add(std::move(handler));
    }
    void clear() { handlers_ = nullptr; }
    bool empty() const { return !handlers_; }

    // Handlers may change the list or destroy the signal: what runs is the list as it was.
    void operator()(A... arguments) const {
        if (!handlers_) return;
        auto running = handlers_;
        for (auto& handler : *running)
            if (!handler.held || handler.held->on) guarded([&] { handler.call(arguments...); });
    }

private:
    struct Handler {
        std::function<void(A...)> call;
        std::shared_ptr<Sub::Held> held;  // none: it stays
    };
    using List = std::vector<Handler>;

    template <class F> void keep(F handler, std::shared_ptr<Sub::Held> held) {
        auto list = handlers_ ? std::make_shared<List>(*handlers_) : std::make_shared<List>();
        std::erase_if(*list, [](const Handler& old) { return old.held && !old.held->on; });
        if constexpr (std::is_invocable_v<F&, A...>)
            list->push_back({std::move(handler), std::move(held)});
        else
            list->push_back({[handler = std::move(handler)](A...) mutable { handler(); }, std::move(held)});
        handlers_ = std::move(list);
    }

    std::shared_ptr<const List> handlers_;
};

// ---- A map in order of insertion ----

// A new key takes the place that was freed last, else the end. Players see this order, in memory and in saves.
// Records move when the map grows: remember the key, not the address.
template <class K, class V> class OrderedMap {
public:
    struct Entry {
        K key;
        V value;
    };

    V* find(const K& key) {
        auto found = index_.find(key);
        return found == index_.end() ? nullptr : &places_[found->second]->value;
    }
    const V* find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    bool has(const K& key) const { return index_.contains(key); }

    V& operator[](const K& key) {
        auto [found, isNew] = index_.try_emplace(key, places_.size());
        if (!isNew) return places_[found->second]->value;
        if (free_.empty()) return places_.emplace_back(Entry{key, V{}})->value;
        found->second = free_.back();
        free_.pop_back();
        return places_[found->second].emplace(Entry{key, V{}}).value;
    }

    bool erase(const K& key) {
        auto found = index_.find(key);
        if (found == index_.end()) return false;
        places_[found->second].reset();
        free_.push_back(found->second);
        index_.erase(found);
        return true;
    }

    void clear() { *this = {}; }
    std::size_t size() const { return index_.size(); }
    bool empty() const { return index_.empty(); }

    template <class Place> struct Iterator {  // passes over freed places
        using value_type = Entry;
        using difference_type = std::ptrdiff_t;

        Place *at{}, *end{};
        auto& operator*() const { return **at; }
        auto* operator->() const { return &**at; }
        Iterator& operator++() {
            ++at;
            return skip();
        }
        Iterator operator++(int) {
            auto old = *this;
            ++*this;
            return old;
        }
        Iterator& skip() {
            while (at != end && !*at) ++at;
            return *this;
        }
        bool operator==(const Iterator& other) const { return at == other.at; }
    };
    auto begin() { return first(places_); }
    auto begin() const { return first(places_); }
    auto end() { return last(places_); }
    auto end() const { return last(places_); }

private:
    static auto last(auto& places) { return Iterator{places.data() + places.size(), places.data() + places.size()}; }
    static auto first(auto& places) { return Iterator{places.data(), places.data() + places.size()}.skip(); }

    std::vector<std::optional<Entry>> places_;
    std::vector<std::size_t> free_;
    std::unordered_map<K, std::size_t> index_;
};

// ---- Chance ----

// Whatever decides something draws from ins<Random>(); equal seeds give equal runs.
class Random {
public:
    Random() { seed(1); }
    void seed(std::uint64_t);
    void script(std::vector<double> shares);  // tests: the next draws, as shares 0..1 of the range

    int number(int from, int below);   // an empty range gives from
    float real(float from, float to);  // both ends possible
    Vec2 inDisc();                     // uniform in the unit disc
    Vec2 direction();                  // unit length
    template <class T> void shuffle(std::vector<T>& list) {
        for (int i = static_cast<int>(list.size()); i > 1; i--) std::swap(list[i - 1], list[number(0, i)]);
    }

private:
    std::uint64_t next();
    double share();  // 0..1, both ends possible

    std::uint64_t state_{};
    std::vector<double> script_;  // the next one last
};

// For what is only seen (sparks, jitter): it never shifts the draws of the rules.
struct LookRandom : Random {};
}
