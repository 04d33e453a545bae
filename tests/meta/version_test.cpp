#include "data/Prompts.h"
#include "engine/http.h"
#include "engine/play/test.h"
#include "framework/GameFacade.h"
#include "meta/settings/VersionManager.h"

#include <gtest/gtest.h>

using namespace eng;

// Only an answer ends the question whether there is a newer version. Everything else asks the player to try again.
TEST(Version, IsComparedOnceThereIsAnAnswer) {
    struct Case {
        std::vector<Reply> replies;
        bool isNewest;
        int prompts;
    };
    const Case cases[] = {
        {{{.status = 200, .body = "3.2.0"}}, true, 0},
        {{{.status = 200, .body = "3.3.0"}}, false, 0},
        {{{.status = 200, .body = "3.2.0\n"}}, false, 0},
        {{{.error = NetError::Timeout}, {.status = 404, .body = "3.2.0"}, {.status = 200, .body = "3.2.0"}}, true, 2},
        {{{.status = 200, .body = "<html>3.2.0</html>"}}, false, 0},
    };
    for (const auto& [replies, isNewest, prompts] : cases) {
        std::size_t asked = 0;
        App app({.scene = "", .server = [&](const Request& request) {
                     EXPECT_EQ(request.url, "https://garden.example/version.txt");
                     return replies.at(asked++);
                 }});
        auto& settings = Tessel::GameFacade::Ins().Settings;
        settings.AppVer = "3.2.0";
        settings.VersionUrl = "https://garden.example/version.txt";
        int prompted = 0;
        Tessel::Prompts::Ins().ShowNetworkPrompt = [&]() -> Task<> {
            prompted++;
            co_return;
        };
        std::optional<bool> answer;
        app.tasks.start([](std::optional<bool>* answer) -> Task<> {
            *answer = co_await MainGame::VersionManager::CheckVersion();
        }(&answer));
        EXPECT_TRUE(app.stepUntil([&] { return answer.has_value(); }, 30));
        EXPECT_EQ(answer, isNewest);
        EXPECT_EQ(prompted, prompts);
        EXPECT_EQ(asked, replies.size());
    }
}
