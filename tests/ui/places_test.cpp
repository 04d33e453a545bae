#include "engine/draw/draw.h"
#include "engine/play/test.h"
#include "garden/Bee.h"
#include "garden/Flowerpot.h"
#include "garden/GardenGamePlay.h"
#include "meta/Begin.h"
#include "meta/garden/GardenManager.h"
#include "TestFolder.h"

using namespace ZavUroz;

// How many of twenty places of a garden with so many pots are seen
static int PlacesSeen(eng::App& app, int pots) {
    auto& plants = GardenManager::Ins().Data.Plants.Edit();
    for (int pot = int(plants.size()); pot < pots; pot++) plants[pot] = {.ID = pot};
    auto& scene = eng::ins<eng::Scene>();
    auto& elements = scene.create("Elements");
    auto& places = scene.create("Flowerpots", &elements);
    for (int place = 0; place < 20; place++) scene.create("Ground", &scene.create(std::to_string(place), &places));
    elements.add<garden::GardenGamePlay>();
    app.step();
    const auto seen =
        std::ranges::count_if(places.children(), [](auto* place) { return place->child("Ground")->active(); });
    elements.destroy();
    app.step();
    return int(seen);
}

TEST(Places, OfFlowerpotsAreSeenAFewAtATime) {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = "", .utc = 1'800'000'000}};
    BeginRules<GardenManager>();
    std::vector<int> seen;
    for (const int pots : {1, 6, 7, 11, 12}) seen.push_back(PlacesSeen(app, pots));
    EXPECT_EQ(seen, (std::vector{7, 7, 12, 12, 20}));
}

TEST(Places, ARipePlantWhoseRowIsLostHasNoFace) {
    TestFolder folder;
    folder.Write("hotfix/HeroFight.csv", "ID\n\n2\n");
    eng::App app{{.data = folder.path, .scene = "", .utc = 1'800'000'000}};
    BeginRules<GardenManager>();
    GardenManager::Ins().Data.Plants.Edit()[0] = {.PlantID = 1, .Period = int(EPlantState::Ripe), .Quality = 1};
    EXPECT_EQ(PlacesSeen(app, 1), 7);
}

TEST(Places, BeesAreSeenWhileTheirPlantNeedsThem) {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = ""}};
    auto& place = eng::ins<eng::Scene>().create("Elements");
    place.setActive(false);
    auto& bee = eng::ins<eng::Scene>().create("Bee").add<garden::Bee>();
    bee.Garden = &place.add<garden::GardenGamePlay>();
    constexpr int unknown = 9;
    const std::pair<int, bool> moments[]{{0, true}, {3, false}, {unknown, false}, {1, true}, {unknown, true}};
    for (const auto& [period, isSeen] : moments) {
        bee.Work(EPlantState(period));
        for (int frame = 0; frame < 3; frame++) app.step();
        EXPECT_EQ(bee.object->active(), isSeen) << period;
    }
}

TEST(Places, BubblesOfFlowerpotsStayOnTheScreen) {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = ""}};
    auto& scene = eng::ins<eng::Scene>();
    const eng::Rect view = scene.create("Camera").add<eng::Camera>().view();
    const float left = view.x, right = view.x + view.width;
    auto& pot = scene.create("Pot");
    auto& bubble = scene.create("Bubble", &pot);
    bubble.add<garden::GardenBubble>();
    const std::pair<float, float> places[]{
        {0, 0}, {right - .1f, right - .3f}, {right + 9, right - .3f}, {left + .1f, left + .2f}, {left - 9, left + .2f}};
    for (const auto& [at, seenAt] : places) {
        pot.at.x = at;
        app.step();
        EXPECT_FLOAT_EQ(bubble.worldAt().x, seenAt) << at;
    }
}
