#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/play/test.h"
#include "engine/scene/physics.h"

#include <cmath>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <set>

using namespace eng;

namespace {
// One layer whose colliders meet each other, and one that meets nobody.
struct PhysicsTest : testing::Test {
    App app{{.scene = ""}};
    Scene& scene = ins<Scene>();
    Physics& physics = ins<Physics>();

    PhysicsTest() {
        ins<Project>().collision = {"Crowd", "Ghosts"};
        ins<Project>().meets = {1, 0};
    }
    Collider& circle(Vec2 at, float radius, Object* parent = nullptr) {
        auto& collider = scene.create("circle", parent).add<Collider>();
        collider.object->at = at;
        collider.radius = radius;
        return collider;
    }
    std::vector<Collider*> crowd(int count) {
        auto& dice = ins<Random>();
        std::vector<Collider*> all;
        for (int i = 0; i < count; i++) {
            Object& parent = scene.create("parent");
            parent.at = {dice.real(-10, 10), dice.real(-10, 10)};
            parent.turn = dice.number(0, 2) ? dice.real(0, 360) : 0;
            parent.scale = Vec2{1, 1} * dice.real(.5f, 2);
            if (dice.number(0, 3) == 0) parent.scale.x *= -1;
            auto& collider = circle({dice.real(-1, 1), 0}, dice.number(0, 2) ? dice.real(.1f, 1) : 0, &parent);
            collider.size = {dice.real(.1f, 2), dice.real(.1f, 2)};
            collider.offset = {dice.real(-1, 1), dice.real(-1, 1)};
            all.push_back(&collider);
        }
        return all;
    }
};

// The slow and plain way: a collider is a point or four corners, and some roundness.
struct Outline {
    std::vector<Vec2> corners;
    float round{};

    explicit Outline(const Collider& c) {
        if (c.radius > 0) round = c.radius * std::abs(c.object->worldScale().x);
        for (Vec2 side : {Vec2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
            Vec2 half = c.radius > 0 ? Vec2{} : Vec2{side.x * c.size.x / 2, side.y * c.size.y / 2};
            corners.push_back(c.object->toWorld(c.offset + half).xy());
        }
    }
    Outline(Vec2 a, Vec2 b) : corners{a, b} {}
};

float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
float toLine(Vec2 p, Vec2 a, Vec2 b) {
    Vec2 way = b - a, off = p - a;
    float length = way.x * way.x + way.y * way.y;
    float part = length > 0 ? std::clamp((off.x * way.x + off.y * way.y) / length, 0.f, 1.f) : 0;
    return (off - way * part).length();
}
bool inside(Vec2 p, const Outline& shape) {
    bool left = false, right = false;
    for (std::size_t i = 0; i < shape.corners.size(); i++) {
        Vec2 a = shape.corners[i], b = shape.corners[(i + 1) % shape.corners.size()];
        float side = cross(b - a, p - a);
        left |= side >= 0;
        right |= side <= 0;
    }
    return left != right;  // a point or a line has no inside
}
float gap(const Outline& one, const Outline& two) {
    if (inside(one.corners[0], two) || inside(two.corners[0], one)) return -one.round - two.round;
    float least = INFINITY;
    for (std::size_t i = 0; i < one.corners.size(); i++)
        for (std::size_t k = 0; k < two.corners.size(); k++) {
            Vec2 a = one.corners[i], b = one.corners[(i + 1) % one.corners.size()];
            Vec2 c = two.corners[k], d = two.corners[(k + 1) % two.corners.size()];
            if (cross(b - a, c - a) * cross(b - a, d - a) < 0 && cross(d - c, a - c) * cross(d - c, b - c) < 0)
                least = 0;
            least = std::min({least, toLine(a, c, d), toLine(b, c, d), toLine(c, a, b), toLine(d, a, b)});
        }
    return least - one.round - two.round;
}
constexpr float unsure = 1e-3f;  // so close to touching either answer is good
}

TEST_F(PhysicsTest, FindsEveryPairThatTouches) {
    struct Listener : Behaviour {
        std::set<std::uint32_t> touched;
        void onEnter(Collider& other) override { touched.insert(other.id); }
    };
    auto all = crowd(150);
    std::vector<Listener*> listeners;
    for (Collider* each : all) listeners.push_back(&each->object->add<Listener>());
    app.step(Time::fixedDt);
    int pairs = 0;
    for (std::size_t i = 0; i < all.size(); i++)
        for (std::size_t k = 0; k < all.size(); k++) {
            float distance = i == k ? 1 : gap(Outline(*all[i]), Outline(*all[k]));
            if (std::abs(distance) < unsure) continue;
            EXPECT_EQ(listeners[i]->touched.contains(all[k]->id), distance < 0) << i << " " << k << " " << distance;
            pairs += distance < 0;
        }
    EXPECT_GT(pairs, 100);
}

TEST_F(PhysicsTest, ProbesFindWhatLiesOnTheirWay) {
    auto all = crowd(100);
    auto& dice = ins<Random>();
    std::vector<Probe> probes;
    for (int i = 0; i < 10'000; i++) {
        Vec2 from{dice.real(-12, 12), dice.real(-12, 12)};
        Vec2 way = i % 4 ? dice.direction() * dice.real(0, i % 8 ? 1 : 15) : Vec2{};
        probes.push_back({from, from + way, i % 3 ? dice.real(0, 1) : 0});
    }
    std::vector<Hit> hits;
    physics.hits(probes, hits);
    std::size_t next = 0;
    for (std::uint32_t i = 0; i < probes.size(); i++) {
        const Probe& probe = probes[i];
        std::set<Collider*> found;
        float before = 0;
        for (; next < hits.size() && hits[next].probe == i; next++) {
            const Hit& hit = hits[next];
            found.insert(hit.collider);
            ASSERT_GE(hit.distance, before) << "nearest first";
            before = hit.distance;
            ASSERT_NEAR(hit.normal.length(), 1, 1e-3);
            ASSERT_LT((hit.collider->closest(hit.point) - hit.point).length(), unsure) << "the point belongs to it";
            if (probe.from == probe.to || hit.distance == 0) continue;
            Vec2 middle = probe.from + (probe.to - probe.from).unit() * hit.distance;
            ASSERT_NEAR((middle - hit.point).length(), probe.radius, unsure) << "it touches there, and not earlier";
        }
        Outline way(probe.from, probe.to);
        way.round = probe.radius;
        for (Collider* each : all) {
            float distance = gap(way, Outline(*each));
            if (std::abs(distance) > unsure) ASSERT_EQ(found.contains(each), distance < 0) << i << " " << distance;
        }
    }
    EXPECT_EQ(next, hits.size());
    EXPECT_GT(hits.size(), 5'000u);
}

TEST_F(PhysicsTest, WhatVanishesIsLeftAtOnceAndNewWhenItIsBack) {
    struct Listener : Behaviour {
        std::string* trace{};
        void onEnter(Collider& other) override { *trace += fmt::format("{}+{} ", object->name, other.object->name); }
        void onExit(Collider& other) override { *trace += fmt::format("{}-{} ", object->name, other.object->name); }
    };
    std::string trace;
    auto listen = [&](Collider& collider, std::string name) -> Object& {
        collider.object->name = std::move(name);
        collider.object->add<Listener>().trace = &trace;
        return *collider.object;
    };
    auto traced = [&](const std::function<void()>& call) {
        trace.clear();
        call();
        return trace;
    };
    auto step = [&] { app.step(Time::fixedDt); };
    Object& wall = listen(circle({0, 0}, 1), "wall");
    Object& slug = listen(circle({1, 0}, 1), "slug");
    Object& ghost = listen(circle({0, 1}, 1), "ghost");
    ghost.layer = 1;
    EXPECT_EQ(traced(step), "wall+slug slug+wall ");
    EXPECT_EQ(traced(step), "");
    EXPECT_EQ(traced([&] { slug.setActive(false); }), "wall-slug ");
    slug.setActive(true);
    EXPECT_EQ(traced(step), "wall+slug slug+wall ");
    EXPECT_EQ(traced([&] { slug.setActive(false), slug.setActive(true), step(); }), "wall-slug wall+slug slug+wall ");
    EXPECT_EQ(traced([&] { slug.at.x = 5, step(); }), "wall-slug slug-wall ");
    slug.at.x = 1;
    step();
    EXPECT_EQ(traced([&] { wall.destroy(), step(); }), "slug-wall ");
}

TEST_F(PhysicsTest, BeamsWithoutEndStrikeAlsoWhenThereAreMany) {
    circle({2, 0}, .5f);
    std::vector<Hit> hits;
    physics.hits(std::vector<Probe>(20, {{0, 0}, {1e10f, 0}}), hits);
    EXPECT_EQ(hits.size(), 20u);
}

TEST_F(PhysicsTest, AProbeStopsForNoLayerOutsideItsMask) {
    Collider& near = circle({2, 0}, .5f);
    Collider& far = circle({4, 0}, .5f);
    EXPECT_EQ(physics.hits({{0, 0}, {9, 0}}).size(), 2u);
    near.object->layer = 1;
    auto hits = physics.hits({{0, 0}, {9, 0}, .25f, 1});
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].collider, &far);
    EXPECT_NEAR(hits[0].distance, 3.25f, 1e-4);
    EXPECT_NEAR(hits[0].point.x, 3.5f, 1e-4);
    EXPECT_EQ(hits[0].normal, (Vec2{-1, 0}));
}

TEST_F(PhysicsTest, ATapReachesTheFrontMostObject) {
    struct Button : Behaviour {
        int taps{};
        void onTap() override { taps++; }
    };
    ins<Device>().screen = {1080, 1920};
    auto& camera = scene.create("camera").add<Camera>();
    auto button = [&](Vec3 at, int order) -> Button& {
        Object& object = circle(at.xy(), 1).object[0];
        object.at.z = at.z;
        scene.create("picture", &object).add<Sprite>().sort.order = order;
        return object.add<Button>();
    };
    Button& low = button({0, 0}, 1);
    Button& high = button({.5f, 0}, 2);
    Button& far = button({0, .5f, 3}, 2);
    auto& input = ins<Input>();
    auto tap = [&](Vec2 from, Vec2 to) {
        input.press(camera.toScreen(from));
        app.step();
        input.move(camera.toScreen(to));
        input.release();
        app.step();
        app.step();
    };
    tap({0, 0}, {.1f, 0});
    EXPECT_EQ(high.taps, 1);
    tap({-.8f, 0}, {-.8f, 0});
    EXPECT_EQ(far.taps, 1);
    tap({0, -.9f}, {0, 0});  // pressed on another one
    tap({0, 0}, {5, 5});
    EXPECT_EQ(std::tuple(low.taps, high.taps, far.taps), std::tuple(0, 1, 1));
}

TEST(Physics, EqualSeedsGiveEqualRuns) {
    struct Bumper : Behaviour {
        std::string* trace{};
        Vec2 speed = ins<Random>().direction() * 3;
        void onFixedStep(float dt) override {
            object->at = object->at + speed * dt;
            if (object->at.length() > 5) speed = object->at.xy().unit() * -3;
        }
        void onEnter(Collider& other) override {
            *trace += fmt::format("{}+{} ", object->get<Collider>()->id, other.id);
            speed = ins<Random>().direction() * 3;
            if (ins<Random>().number(0, 10) == 0) other.object->setActive(false);
        }
    };
    auto run = [](std::uint64_t seed) {
        std::string trace;
        App app({.scene = "", .seed = seed});
        ins<Project>().meets = {1};
        for (int i = 0; i < 100; i++) {
            Object& object = ins<Scene>().create("bumper");
            object.at = ins<Random>().inDisc() * 5;
            object.add<Collider>().radius = .2f;
            object.add<Bumper>().trace = &trace;
        }
        for (int i = 0; i < 300; i++) app.step();
        return trace;
    };
    std::string first = run(7);
    EXPECT_GT(first.size(), 500u);
    EXPECT_EQ(first, run(7));
    EXPECT_NE(first, run(8));
}
