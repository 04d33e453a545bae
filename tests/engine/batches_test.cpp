#include "engine/app.h"
#include "engine/device/batches.h"
#include "engine/draw/paint.h"

#include <gtest/gtest.h>
#include <SDL.h>

namespace eng {
namespace {

// A window's frames without a window: the system draws them into memory.
struct BatchesTest : testing::Test {
    BatchesTest() { batches.isLive = false; }  // all of it is there in the first frame
    ~BatchesTest() override {
        ins<Atlas>().tidy(0);  // textures go before who made them
        SDL_DestroyRenderer(renderer);
        SDL_FreeSurface(surface);
    }
    bool show() {
        painter.drawTo(batches, [this] {
            painter.box(hidden, {.fill = {0, 0, 1, 1}});
            painter.text(below, {0, 0}, {.size = 200});
            painter.box({0, 0, 200, 300}, {.fill = {0, .5f, 0, 1}});
            painter.box(place, {.fill = {1, 0, 0, 1}, .radius = 20});
            painter.text(word, {20, 200}, {.size = 40});
        });
        return batches.finish();
    }
    std::vector<std::uint32_t> pixels() const {
        const auto* first = static_cast<const std::uint32_t*>(surface->pixels);
        return {first, first + 200 * 300};
    }

    App app{{.scene = ""}};
    Painter& painter = ins<Painter>();
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 200, 300, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    Batches batches{{200, 300}, renderer};
    Rect hidden{50, 50, 100, 100}, place{10, 10, 90, 90};
    std::string word{"Leek"}, below;
};

TEST_F(BatchesTest, LeavesOutFramesInWhichNothingHasChanged) {
    EXPECT_TRUE(show());
    EXPECT_FALSE(show());
    hidden.x += 20;
    EXPECT_FALSE(show()) << "nobody sees what moves below";
    below = "W";
    EXPECT_FALSE(show()) << "nor what is new there";

    const std::pair<const char*, std::function<void()>> changes[]{
        {"a box moves", [this] { place.x += 1; }},
        {"a word changes", [this] { word = "Keel"; }},
        {"it has new letters", [this] { word = "Plum"; }},
        {"pictures move on their sheet", [] { ins<Atlas>().tidy(10'000); }},
    };
    for (const auto& [what, change] : changes) {
        const auto before = pixels();
        change();
        show();
        const auto shown = pixels();
        EXPECT_FALSE(show()) << what;
        batches.forget();
        EXPECT_TRUE(show()) << what;
        EXPECT_EQ(pixels(), shown) << what;
        EXPECT_EQ(shown != before, what != changes[3].first) << what;
    }
}

}
}
