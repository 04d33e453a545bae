#pragma once

#include "engine/scene/scene.h"

namespace eng {
class Painter;
struct Transform;

// What lies in front of what: the layer decides (in the order of project.xml), then the order, then the place's z
// (greater = further back), then age (newer in front).
struct Sort {
    int layer{}, order{};
};
int sortLayer(std::string_view name);
bool setSort(void* sort, std::string_view text);  // "Combat,3"
std::string sortText(const void* sort);
template <> inline constexpr Type typeFor<Sort>{.kind = Type::Own, .setText = setSort, .getText = sortText};

// A picture in memory, without anything of the screen in it.
struct Image {
    Int2 size;
    std::vector<std::uint32_t> argb;

    bool save(const std::string& png) const;
    PicturePtr picture(std::string name) const;
};

// Where the world is seen from. The first drawing camera of a scene is the main one; others only convert.
class Camera : public Behaviour {
public:
    float half{9.6f};  // half the height of the view, in units
    float apart{1};    // how many times more of the world narrow screens show
    bool draws{true};

    Vec2 toScreen(Vec3 world) const;
    Vec3 toWorld(Vec2 screen) const;         // z = 0
    Rect view() const;                       // what it sees of the world, from the lower left corner
    void shake(float units, float seconds);  // moves the picture, not the object; a weaker one changes nothing
    Image capture(Int2 pixels);              // renders the view once; works without a display

    Transform onto(Int2 pixels) const;  // from the world to the pixels of a picture
    Vec2 shaken() const;                // how far it is off its place just now

private:
    float reach() const { return half * apart; }
    float shakeLeft() const;  // of its strength
    float shakeUnits_{}, shakeSeconds_{};
    double shakeStart_{-1e9};
};

// Base of all that is seen in the world.
class Drawable : public Behaviour {
public:
    Sort sort;
    Colour colour;
    float flash{}, glow{};  // 0..1: white laid over the picture, light added to it; texts have neither
    bool shown{true};       // false hides only the picture; the object stays active

    virtual Rect bounds() const;  // world
    virtual void draw(Painter&, const Transform& world) const = 0;
};

// Everything below it sorts as one.
class SortGroup : public Behaviour {
public:
    Sort sort;
};

class Sprite : public Drawable {
public:
    PicturePtr picture;
    Vec2 size;      // 0 = the picture's own
    bool stands{};  // at the bottom of its place, whatever its shape

    Rect bounds() const override;
    void draw(Painter&, const Transform& world) const override;
};

// Text in the world, its middle at the object's place.
class Label : public Drawable {
public:
    std::string text, font;  // font "" = the standard one
    float height{.5f};
    Colour outline{0, 0, 0, 1};
    float outlineWidth{};

    Rect bounds() const override;
    void draw(Painter&, const Transform& world) const override;
};

// A beam, a chain or a bolt through points of the world. Its picture repeats along the way.
class Line : public Drawable {
public:
    std::vector<Vec3> points;
    float width{.1f};
    PicturePtr picture;
    float jag{};   // how far lightning leaves the straight way, in units
    float life{};  // seconds until it hides itself; 0 = stays

    Rect bounds() const override;
    void onEnable() override;
    void onMotion(float dt) override;
    void draw(Painter&, const Transform& world) const override;

private:
    float age_{};
};

// Sparks, dust, leaves: small pictures that fly out of the object's place. They only exist while somebody looks.
class Particles : public Drawable {
public:
    PicturePtr picture;
    bool on{true}, loop{}, autoPlay{true};
    float duration{1}, rate{10}, delay{}, life{1}, size{.3f}, speed{1}, spread{360}, gravity{}, angle{}, tempo{1};
    int burst{};           // so many at once when it begins; seconds, units, degrees
    Vec2 area;             // in which they begin, around the place
    float drag{};          // how soon they slow down: at 1 they have lost two thirds of their speed after a second
    float sway{};          // units to each side, as a leaf falls
    float spin{}, flip{};  // degrees a second, at most: in the plane, and like a coin; without both they face their way
    Curve sizeOverLife{{{0, 1}, {1, 0}}}, alphaOverLife{{{0, 1}}};

    void play();                          // from the start
    void stop();                          // those that fly, fly on
    float time() const { return time_; }  // since play

    Rect bounds() const override;
    void onEnable() override;
    void onMotion(float dt) override;
    void draw(Painter&, const Transform& world) const override;

private:
    struct Spark {
        Vec2 from, speed;
        float born, own;  // -1..1: no two are alike
    };
    void emit() const;
    Pose poseOf(const Spark&, float scale) const;

    mutable std::vector<Spark> sparks_;
    mutable float emitted_{};  // up to this time
    float time_{};
    bool playing_{};
};

enum class Motion { None, Breathe, Bob, Lunge, Shake, Pop, Fall, Spin, Open };
NAMES(Motion, None, Breathe, Bob, Lunge, Shake, Pop, Fall, Spin, Open)

struct Clip {
    std::string name;
    float seconds{1};
    Motion motion{};
    std::vector<PicturePtr> frames;
};
FIELDS(Clip, name, seconds, motion, frames)

// Moves the pictures of its own object: stands for skeletons, state animators and frame players. No rule waits for it.
class Clips : public Behaviour {
public:
    std::vector<Clip> clips;
    std::string start{"idle"};
    float tempo{1};

    bool has(std::string_view) const;
    float length(std::string_view) const;               // 0 when absent
    void loop(std::string_view name, float tempo = 1);  // the base clip: "idle", "walk"
    // Once, then back to the base clip; hold = stay at its end. The speed is for this one.
    void play(std::string_view name, bool hold = false, float tempo = 1);
    const std::string& current() const;

    void onEnable() override;
    void onMotion(float dt) override;
    Transform pose(Vec2 size) const;  // what it does to a picture of this size just now, about the middle of its foot
    const Picture* frame() const;     // none: the sprite's own

private:
    const Clip* find(std::string_view) const;
    float part() const;

    std::string base_, once_;
    float time_{}, baseTempo_{1}, onceTempo_{1};
    bool hold_{};
};

// ---- The fast path: thousands of alike things without objects ----

struct Blit {
    const Picture* picture{};
    Vec2 at, size;
    float turn{}, z{};
    Colour colour{};
    float glow{}, flash{};
};
struct Print {
    std::string_view text;
    Vec2 at;
    float height{.5f}, turn{}, z{};
    Colour colour{}, outline{0, 0, 0, 1};
    float outlineWidth{};
    std::optional<Colour> bottom{};  // the letters fade to it
    std::string_view font{};         // a constant; "" = the standard one
};

// Takes what a module wants to have drawn in this frame; given to Module::draw. Everything is copied.
class Canvas {
public:
    void pictures(Sort, std::span<const Blit>);
    void texts(Sort, std::span<const Print>);
    void line(Vec2 from, Vec2 to, Colour, float width = .03f);  // above everything else

private:
    friend class Stage;
    struct Key {
        std::uint64_t place{};  // layer, order and z, the nearer the greater
        std::uint32_t group{};  // what sorts as one and stands in the same place
        std::uint64_t inner{};  // the place within that group
        std::uint32_t number{};
        auto operator<=>(const Key&) const = default;
    };
    struct Item {
        Key key;
        enum Kind { Thing, Pictures, Text, Stroke } kind{};
        std::uint32_t first{}, count{1};
        const Drawable* thing{};
    };
    struct Written {
        Print print;
        std::size_t from{};  // its text in letters_
    };
    struct Drawn {
        Vec2 from, to;
        Colour colour;
        float width{};
    };
    static std::uint64_t place(Sort, float z);
    std::uint32_t nextNumber() const { return static_cast<std::uint32_t>(items_.size()) + 1; }
    void add(Key, Item::Kind, std::size_t first, std::size_t count = 1, const Drawable* = nullptr);
    void draw(const Item&, Painter&, const Transform& world) const;
    void clear();

    std::vector<Item> items_;
    std::vector<Blit> blits_;
    std::vector<Written> prints_;
    std::vector<Drawn> lines_;
    std::string letters_;
};

// An object that a window shows, with all below it. One unit of the object is one of the painter's, y up.
void drawHosted(Object&, Painter&);

// For drawables: the plane in which something stands upright at its place, y down, and what it draws there.
Transform standing(const Pose&, const Transform& world);
Rect placeOf(const Picture&, Vec2 size);  // its pivot at 0, 0; size 0 = its own
void drawCentred(Painter&, std::string_view text, const struct TextStyle&);
}
