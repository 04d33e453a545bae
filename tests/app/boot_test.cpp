#include "app/Launcher.h"
#include "data/LocalDataManager.h"
#include "data/LocalServer.h"
#include "data/Prompts.h"
#include "engine/device/device.h"
#include "engine/device/sim_sdk.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "ui/city/SimScene.h"

#include <algorithm>
#include <csignal>
#include <sys/resource.h>

using namespace Tessel;

namespace {

// What the player sees of one start of the game.
struct Start {
    std::string scene{};   // the first one; "": none within a minute
    bool loadsSave{};      // from the server
    int prompts{};         // "try again" was shown so often before it
    std::string window{};  // that keeps him from playing
    bool updateDialog{};   // of the store
    bool isFirstBattle{};  // analytics hear of its tickets
    bool operator==(const Start&) const = default;

    friend void PrintTo(const Start& start, std::ostream* out) {
        *out << '"' << start.scene << "\", loads " << start.loadsSave << ", prompts " << start.prompts << ", window "
             << start.window << ", update " << start.updateDialog << ", first battle " << start.isFirstBattle;
    }
};

// One player with several phones, and the server between them.
struct Boot : testing::Test {
    TestFolder folder;
    LocalServer server{folder.path + "/server"};
    std::string newestVersion{"3.2.0"};

    eng::Reply Answer(const eng::Request& request) {
        if (request.url.ends_with("version.txt")) return {.status = 200, .body = newestVersion};
        return server(request);
    }

    void Configure(const std::string& name, const std::string& json) { server.game.order("config", {{name, json}}); }

    eng::Setup Phone(const std::string& phone) {
        return {.data = folder.path + '/' + phone,
                .prefs = folder.path + '/' + phone + ".json",
                .scene = "",
                .utc = 1'800'000'000,
                .server = [this](const eng::Request& request) { return Answer(request); }};
    }

    // Starts the game, goes on to the city, and plays until all is saved.
    Start Play(const std::string& phone, const std::function<void()>& prepare) {
        eng::App app(Phone(phone));
        auto& settings = GameFacade::Ins().Settings;
        settings.QA.Host = "http://game";
        settings.VersionUrl = "https://game/version.txt";
        prepare();
        server.asked.clear();

        Start start;
        int prompts = 0;
        eng::make<MainGame::Launcher>();
        Prompts::Ins().ShowNetworkPrompt = [&]() -> eng::Task<> {
            co_await eng::delay(1000, eng::Clock::Real);
            if (++prompts == 2) server.gone = false;
        };
        if (app.stepUntil([] { return SceneManager::Ins().CurScene(); })) {
            start.scene = SceneManager::Ins().CurScene()->Name;
            start.prompts = prompts;
            SceneManager::Ins().LoadScene<ZavUroz::SimScene>();
        }
        start.loadsSave = std::ranges::count(server.asked, "/api/data/loadData") > 0;
        for (int frame = 0; frame < 200; frame++) app.step(0.05f);
        for (const char* name : {"VersionUpdate", "ConfirmDialog"})
            if (UIManager::Ins().GetWindowWithName(name)) start.window = name;
        for (const auto& call : eng::ins<eng::SimSdk>().calls) {
            if (call.type.ends_with("UpdateDialog")) start.updateDialog = true;
            if (call.method == "track" && call.arguments.at(0) == eng::Value("tili_consume"))
                start.isFirstBattle = true;
        }
        return start;
    }
};

void Prefer(const char* value) { eng::ins<eng::Prefs>().set("GAME_SETTING_LOAD_SERVER", std::string(value)); }

}

TEST_F(Boot, TheCityServesARequestOnceAlsoWhenThatFails) {
    Play("old", [] {});  // from now on the game begins in the city
    eng::App app(Phone("old"));
    GameFacade::Ins().Settings.QA.Host = "http://game";
    int opened = 0;
    eng::ins<ZavUroz::CommonConfig>().OpenSimState = ZavUroz::OpenSimState::Hero;
    ZavUroz::CityRequests::Ins().Open[ZavUroz::OpenSimState::Hero] = [&] {
        opened++;
        throw std::runtime_error("no such hero");
    };
    eng::make<MainGame::Launcher>();
    for (int visit = 0; visit < 2; visit++) {
        ASSERT_TRUE(app.stepUntil([&] { return opened && !SceneManager::Ins().IsSwitchScene(); }));
        EXPECT_TRUE(UIManager::Ins().GetWindowWithName("City"));
        SceneManager::Ins().LoadScene<ZavUroz::SimScene>();
        for (int frame = 0; frame < 100; frame++) app.step(0.05f);
    }
    EXPECT_EQ(opened, 1);
}

// The window says so until there is room, and ends with the game.
TEST_F(Boot, CanBeClosedWhileNothingCanBeSaved) {
    std::filesystem::create_directories(folder.path + "/full/Q7DBFILEV1/trial/taken");
    eng::App app(Phone("full"));
    eng::make<MainGame::Launcher>();
    EXPECT_TRUE(app.stepUntil([] { return UIManager::Ins().GetWindowWithName("ConfirmDialog"); }));
}

TEST_F(Boot, TellsOnceThatTheDiskIsFull) {
    Play("old", [] {});
    eng::App app(Phone("old"));
    GameFacade::Ins().Settings.QA.Host = "http://game";
    eng::make<MainGame::Launcher>();
    ASSERT_TRUE(app.stepUntil([] { return UIManager::Ins().GetWindowWithName("City"); }));
    int told = 0;
    Prompts::Ins().ShowNotice = [&](const std::string&) -> eng::Task<> {
        told++;
        co_return;
    };
    const auto play = [&](rlim_t mostBytes) {
        rlimit room{};
        getrlimit(RLIMIT_FSIZE, &room);
        const auto before = std::exchange(room.rlim_cur, mostBytes);
        setrlimit(RLIMIT_FSIZE, &room);
        for (int frame = 0; frame < 300; frame++) {
            if (frame % 100 == 0) LocalDataManager::Ins().Blocks().front()->MarkChanged();
            app.step(0.05f);
        }
        room.rlim_cur = before;
        setrlimit(RLIMIT_FSIZE, &room);
    };
    signal(SIGXFSZ, SIG_IGN);
    play(0);
    EXPECT_EQ(told, 1);
    play(RLIM_INFINITY);
    EXPECT_EQ(told, 1);
    play(0);
    EXPECT_EQ(told, 2);
}

TEST_F(Boot, KnowsWhatToLoadAndWhereToBegin) {
    const Start newPlayer{.scene = "XScene", .loadsSave = true, .isFirstBattle = true};
    const Start known{.scene = "City"}, loaded{.scene = "City", .loadsSave = true};
    const struct {
        const char* name;
        const char* phone;
        std::function<void()> prepare;
        Start expected;
    } starts[]{
        {"a new player", "old", [] {}, newPlayer},
        {"the next day", "old", [] {}, known},
        {"another phone", "new", [] {}, loaded},
        {"the old one, which learns of that while it plays",
         "old",
         [] {},
         {.scene = "City", .window = "ConfirmDialog"}},
        {"and then fetches the newer save", "old", [] {}, loaded},
        {"asked by the game", "old", [] { Prefer("true"); }, loaded},
        {"asked for something else", "old", [] { Prefer("True"); }, known},
        {"asked by the server", "old", [&] { Configure("user_data_status", "2"); }, loaded},
        {"a closed account",
         "old",
         [&] { Configure("user_data_status", "3"); },
         {.scene = "City", .window = "ConfirmDialog"}},
        {"an open one again", "old", [&] { Configure("user_data_status", "0"); }, known},
        {"known here, without a network", "old", [&] { server.gone = true; }, known},
        {"unknown here, without a network",
         "third",
         [&] { server.gone = true; },
         {.scene = "City", .loadsSave = true, .prompts = 2}},
        {"a developer without an account", "desk", [] { GameFacade::Ins().Settings.SimulationOnEditor = true; },
         newPlayer},
        {"too old for the server", "old", [&] { Configure("need_upd", "true"); }, {.window = "VersionUpdate"}},
        {"a newer version", "old", [&] { newestVersion = "3.3.0"; }, {.updateDialog = true}},
    };
    for (const auto& start : starts) EXPECT_EQ(Play(start.phone, start.prepare), start.expected) << start.name;
}
