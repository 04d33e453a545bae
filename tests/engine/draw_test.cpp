#include "engine/device/device.h"
#include "engine/draw/draw.h"
#include "engine/draw/paint.h"
#include "engine/play/test.h"

#include <gtest/gtest.h>

using namespace eng;

namespace {

constexpr std::uint32_t red = 0xFFFF0000, green = 0xFF00FF00, blue = 0xFF0000FF, black = 0xFF000000;

PicturePtr plain(std::uint32_t colour) {
    return Image{{8, 8}, std::vector<std::uint32_t>(64, colour)}.picture("plain");
}

// A world 10 units high and 6 wide in a picture of 60 x 100 pixels.
struct DrawTest : testing::Test {
    App app{{.scene = ""}};
    Scene& scene = ins<Scene>();
    Camera& camera = scene.create("camera").add<Camera>();

    DrawTest() {
        camera.half = 5;
        ins<Device>().screen = {60, 100};
    }
    Sprite& sprite(std::uint32_t colour, Vec3 at, Vec2 size, Object* parent = nullptr) {
        Object& object = scene.create("sprite", parent);
        object.at = at;
        auto& added = object.add<Sprite>();
        added.picture = plain(colour);
        added.size = size;
        return added;
    }
    std::uint32_t at(Vec2 world) {
        const Image image = camera.capture({60, 100});
        const Vec2 screen = camera.toScreen(world);
        return image
            .argb[static_cast<std::size_t>((99 - static_cast<int>(screen.y)) * 60 + static_cast<int>(screen.x))];
    }
};

TEST_F(DrawTest, ThingsAreSeenWhereTheyStand) {
    camera.object->at = {1, 1};
    Object& parent = scene.create("parent");
    parent.at = {2, 2};
    parent.turn = 90;
    sprite(red, {1, 0}, {2, .5f}, &parent);  // in the world at (2, 3), upright
    EXPECT_EQ(at({2, 3.8f}), red);
    EXPECT_EQ(at({2, 2.2f}), red);
    EXPECT_EQ(at({2.6f, 3}), black);

    parent.setActive(false);
    EXPECT_EQ(at({2, 3}), black);
}

TEST_F(DrawTest, ScreenAndWorldAgree) {
    camera.object->at = {3, -2};
    const Vec3 world = camera.toWorld(camera.toScreen({1.5f, 2.5f}));
    EXPECT_NEAR(world.x, 1.5f, 1e-4);
    EXPECT_NEAR(world.y, 2.5f, 1e-4);
    EXPECT_EQ(camera.toScreen({3, -2}), (Vec2{30, 50}));
    EXPECT_EQ(camera.toScreen({0, -7}), (Vec2{0, 0}));
    EXPECT_NEAR(camera.view().width, 6, 1e-4);
}

TEST_F(DrawTest, SortDecidesWhatIsInFront) {
    auto& first = sprite(red, {}, {1, 1});
    auto& second = sprite(green, {}, {1, 1});
    EXPECT_EQ(at({}), green);  // the newer one
    first.object->at.z = -1;
    EXPECT_EQ(at({}), red);  // the nearer one
    second.sort.order = 1;
    EXPECT_EQ(at({}), green);
    first.sort.layer = 1;
    EXPECT_EQ(at({}), red);

    // As one group both lie behind what lies behind the red one alone.
    Object& group = scene.create("group");
    group.add<SortGroup>();
    first.object->setParent(&group);
    second.object->setParent(&group);
    EXPECT_EQ(at({}), red);
    sprite(blue, {}, {1, 1}).sort = {0, 1};
    EXPECT_EQ(at({}), blue);
}

struct Shots : Module {
    PicturePtr picture = plain(blue);
    std::vector<Blit> blits{{.picture = picture.get(), .at = {1, 0}, .size = {2, .4f}, .turn = 90}};
    void draw(Canvas& canvas) override { canvas.pictures({0, 5}, blits); }
};

TEST_F(DrawTest, ModulesDrawAmongTheObjects) {
    make<Shots>();
    EXPECT_EQ(at({1, .9f}), blue);
    EXPECT_EQ(at({1.5f, 0}), black);
    sprite(red, {1, 0}, {1, 1}).sort.order = 6;
    EXPECT_EQ(at({1, 0}), red);
    EXPECT_EQ(at({1, .9f}), blue);
}

TEST_F(DrawTest, ClipsFollowTheGameClock) {
    auto& shown = sprite(red, {}, {1, 1});
    auto& clips = shown.object->add<Clips>();
    clips.clips = {{"idle", 1, Motion::None, {}}, {"hit", .5f, Motion::None, {plain(green), plain(blue)}}};
    clips.play("hit");
    EXPECT_EQ(at({}), green);
    app.stepUntil([] { return ins<Time>().now > .3; });
    EXPECT_EQ(at({}), blue);
    app.stepUntil([] { return ins<Time>().now > .6; });
    EXPECT_EQ(clips.current(), "idle");
    EXPECT_EQ(at({}), red);
    EXPECT_EQ(clips.length("hit"), .5f);
    EXPECT_EQ(clips.length("absent"), 0);
}

TEST_F(DrawTest, ParticlesFlyAsIfSomebodyHadAlwaysLooked) {
    Object& object = scene.create("sparks");
    auto& sparks = object.add<Particles>();
    sparks.picture = plain(red);
    sparks.rate = 0, sparks.burst = 1, sparks.spread = 0, sparks.speed = 0, sparks.size = 1, sparks.life = 2;
    sparks.sizeOverLife = {{{0, 1}}};
    app.stepUntil([] { return ins<Time>().now > 1; });
    EXPECT_EQ(at({}), red);
    app.stepUntil([] { return ins<Time>().now > 2.1; });
    EXPECT_EQ(at({}), black);
}

// A window shows an object in its own units; the world does without it.
TEST_F(DrawTest, AHostedObjectIsDrawnWhereItsHostIs) {
    Sprite& hero = sprite(red, {10, 10}, {10, 10});
    hero.object->hosted = true;
    EXPECT_EQ(at({}), black);
    const Image image = ins<Painter>().draw({60, 100}, [&] {
        ins<Painter>().state.transform = Transform::move({20, 50});
        drawHosted(*hero.object, ins<Painter>());
    });
    EXPECT_EQ(image.argb[40 * 60 + 30], red);
    EXPECT_EQ(image.argb[60 * 60 + 30], 0u);
}

}
