#include "data/LocalDataManager.h"
#include "data/ServerDataManager.h"
#include "engine/device/device.h"
#include "LocalServer.h"

using namespace Tessel;

namespace {

class ShelfData : public DataBlock {
public:
    ShelfData() : DataBlock("Shelf_DB") {}
    Prop<eng::OrderedMap<int, int>> Pots{this, "Pots"};
};

// One player with several phones, and the server between them.
struct Phones : testing::Test {
    TestFolder folder;
    LocalServer server{folder.path + "/server"};

    // Starts the game on a phone, plays, and ends it. What the phone was told to do at its next start comes back.
    std::string Play(const std::string& phone, const std::function<void(ShelfData&)>& play) {
        eng::App app({.data = folder.path + '/' + phone,
                      .prefs = folder.path + '/' + phone + ".json",
                      .scene = "",
                      .utc = 1'800'000'000,
                      .server = [&](const eng::Request& request) { return server(request); }});
        auto& saves = eng::make<LocalDataManager>();
        auto& cloud = eng::make<ServerDataManager>();
        GameFacade::Ins().UID = "ada";
        GameFacade::Ins().DevID = phone;
        cloud.SetServerUrl("https://game", LocalServer::cipherKey);
        saves.SetEnabled(true);

        auto& prefs = eng::ins<eng::Prefs>();
        if (saves.NeedsCloudCopy() || prefs.text("GAME_SETTING_LOAD_SERVER") == "true") {
            bool isLoaded = false;
            app.tasks.start([](auto& cloud, bool& isLoaded) -> eng::Task<> {
                isLoaded = (co_await cloud.LoadData()).ok;
            }(cloud, isLoaded));
            EXPECT_TRUE(app.stepUntil([&] { return isLoaded; }));
        }
        play(saves.GetData<ShelfData>());
        for (int frame = 0; frame < 160; frame++) app.step(0.05f);
        return prefs.text("GAME_SETTING_LOAD_SERVER");
    }
};

TEST_F(Phones, FindTheNewestSaveAndItsOrder) {
    Play("old", [](ShelfData& shelf) {
        shelf.Pots.Edit()[9] = 1;
        shelf.Pots.Edit()[2] = 5;
    });
    Play("new", [](ShelfData& shelf) {
        ASSERT_EQ(shelf.Pots->size(), 2u);
        EXPECT_EQ(shelf.Pots->begin()->key, 9);
        shelf.Pots.Edit()[2] = 6;
    });
    const auto next = Play("old", [](ShelfData& shelf) { shelf.Pots.Edit()[2] = 100; });
    EXPECT_EQ(next, "true") << "the save belongs to the new phone";
    Play("old", [](ShelfData& shelf) { EXPECT_EQ(*shelf.Pots->find(2), 6); });
}

}
