#include "app/GameManager.h"
#include "app/Launcher.h"
#include "data/LocalServer.h"
#include "framework/Calls.h"
#include "framework/GameFacade.h"
#include "framework/SceneManager.h"
#include "ui/city/SimScene.h"

#include <sstream>

using namespace Tessel;

namespace {

struct Order : testing::Test {
    TestFolder folder;
    LocalServer server{folder.path + "/server"};
    eng::App app{{.data = folder.path + "/data", .scene = "", .utc = 1'800'000'000, .server = std::ref(server)}};
    std::string text;

    void Play(int frames) {
        while (frames--) app.step();
    }
    void Write(const char* title, int frames) {
        Calls::Ins().Start();
        Play(frames);
        text += title + Calls::Ins().Stop() + "\n\n";
    }
    // The managers, once by their names and from then on as one word.
    void Shorten() {
        std::string managers;
        for (auto* manager : eng::ins<MainGame::GameManager>().Managers()) managers += " " + manager->Name();
        for (std::size_t at; (at = text.find(managers)) != std::string::npos;)
            text.replace(at, managers.size(), " managers");
        text = "managers:" + managers + "\n\n" + text;
    }
};

}

// The running game, from its first battle to its city. Who changes the order on purpose changes the text too.
TEST_F(Order, OfCallsIsTheWrittenOne) {
    GameFacade::Ins().Settings.QA.Host = "http://game";
    eng::make<MainGame::Launcher>();
    const auto& scenes = SceneManager::Ins();
    const auto isThere = [&] { return scenes.CurScene() && !scenes.IsSwitchScene(); };
    ASSERT_TRUE(app.stepUntil(isThere));
    Play(120);
    Write("A battle", 1);

    Calls::Ins().Start(false);
    SceneManager::Ins().LoadScene<ZavUroz::SimScene>();
    ASSERT_TRUE(app.stepUntil(isThere));
    Play(120);
    text += "From the battle to the city" + Calls::Ins().Stop() + "\n\n";

    Write("The city", 3);
    eng::ins<eng::Time>().scale = 1.8f;
    Write("At speed 1.8", 3);
    const auto pause = eng::ins<eng::Time>().pause();
    Write("In a pause", 2);
    Shorten();

    std::stringstream written;
    written << std::ifstream("tests/app/order.txt").rdbuf();
    const auto now = testing::TempDir() + "order.txt";
    if (text != written.str()) std::ofstream(now) << text;
    EXPECT_EQ(text, written.str()) << "If that is meant: cp " << now << " tests/app/order.txt";
}
