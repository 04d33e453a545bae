#include "engine/play/test.h"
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
