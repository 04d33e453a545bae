#include "framework/ObjectPool.h"

#include "engine/app.h"

#include <gtest/gtest.h>

using namespace Tessel;

namespace {

struct Slug : Pooled {
    int hurt{};
    eng::Task<> Burn(int ms) {
        co_await eng::delay(ms);
        hurt++;
    }
    void OnGet() override { hurt = 0; }
};

struct Pools : testing::Test {
    eng::App app{{.scene = ""}};
    MultiPlePool<Slug> slugs{[](const std::string&) { return std::make_unique<Slug>(); }, 2};
};

}

TEST_F(Pools, nothingOfOneLifeReachesTheNext) {
    eng::Random& random = eng::ins<eng::Random>();
    std::vector<Handle<Slug>> alive;
    for (int i = 0; i < 1000; i++) {
        Slug& slug = *slugs.Get("slug");
        EXPECT_EQ(slug.hurt, 0);
        slug.Tasks.start(slug.Burn(random.number(1, 300)));
        Handle<Slug> handle(slug);
        app.step();
        int hurt = slug.hurt;
        slugs.Release(slug);
        slugs.Release(slug);  // a second one does nothing
        ASSERT_TRUE(handle);  // the dead can be read until they are used again
        app.step(0.4f);
        EXPECT_EQ(handle->hurt, hurt);
        alive.push_back(handle);
    }
    EXPECT_EQ(slugs.AllCount(), 1u);
    slugs.Get("slug");
    for (auto& old : alive) EXPECT_FALSE(old);
}

TEST_F(Pools, theKeyedPoolGivesTheOldestAndThePlainOneTheNewest) {
    Slug *a = slugs.Get("slug"), *b = slugs.Get("slug");
    slugs.Release(*a);
    slugs.Release(*b);
    EXPECT_EQ(slugs.Get("slug"), a);

    ObjectPool<Slug> coins([] { return std::make_unique<Slug>(); });
    Slug *c = coins.GetObject(), *d = coins.GetObject();
    coins.Recycle(*c);
    coins.Recycle(*d);
    EXPECT_EQ(coins.GetObject(), d);
    EXPECT_TRUE(coins.CheckObject(*c));
    EXPECT_FALSE(coins.CheckObject(*d));
}

TEST_F(Pools, theCapacityCountsAllKeysTogether) {
    Slug *a = slugs.Get("slug"), *b = slugs.Get("snail"), *c = slugs.Get("slug");
    eng::Ref<Slug> last(*c);
    slugs.Release(*a);
    slugs.Release(*b);
    slugs.Release(*c);
    EXPECT_EQ(slugs.AllCount(), 2u);
    EXPECT_TRUE(last);  // it may still be in the middle of a call
    app.step();
    EXPECT_FALSE(last);
}
