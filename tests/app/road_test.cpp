#include "app/Commands.h"
#include "app/Launcher.h"
#include "data/LocalServer.h"
#include "engine/play/play.h"

#include <zip.h>

namespace {

void Open() {
    Tessel::GameFacade::Ins().Settings.QA.Host = "http://game";
    eng::make<MainGame::Launcher>();
    RegisterCommands();
}

}

TEST(Road, BeginsBeforeAScriptReadsTheSave) {
    TestFolder folder;
    LocalServer server(folder.path + "/server");
    const eng::Setup setup{.scene = "", .server = [&](const eng::Request& request) { return server(request); }};
    for (const char* line : {"do demo Shop", "do open Hero", "do item 100001 5", "check level = 1"}) {
        folder.Write("script.txt", line);
        const eng::Play::Start start{.script = folder.path + "/script.txt", .shots = folder.path};
        EXPECT_EQ(eng::play(setup, start, folder.path + "/phone", Open), 1) << line;
    }
}

// An archive of tables on the server holds from the first table that this start reads, and what is paid for arrives
// once, also after the game has died.
TEST(Road, FromNewPricesToPaidGoods) {
    TestFolder folder;
    std::filesystem::create_directories(folder.path + "/server/hotfix");
    zip_t* archive = zip_open((folder.path + "/server/hotfix/12.zip").c_str(), ZIP_CREATE, nullptr);
    const auto add = [&](const char* name, std::string_view table) {
        zip_file_add(archive, name, zip_source_buffer(archive, table.data(), table.size(), 0), 0);
    };
    add("MoneyTemplate.csv", "ID^Name^ForPart^GoogleID^Price\n^^^^\n1^Diamonds^5^diamonds_499^4.99\n");
    add("Language.csv", "ID^Key^English\n^^\n1^Fight_Main_08^Home\n");
    ASSERT_EQ(zip_close(archive), 0);
    folder.Write("script.txt", R"(
        wait XMain
        wait Bag
        expect Bag/StartBtn/title "Home"
        do city
        wait City
        do buy 1
        check item 100002 = 220
        do pay late
        do buy 1
        check item 100002 = 220
        check orders = 1
        kill

        wait City
        run 1
        check item 100002 = 280
        check orders = 0
        kill

        wait City
        run 1
        check item 100002 = 280
    )");
    LocalServer server(folder.path + "/server");
    server.spoil = [](const std::string& path, server::Answer& answer) {  // the player reads why he waits
        if (path.starts_with("/hotfix/")) answer.delay = 5;
    };
    const eng::Setup setup{.scene = "", .server = [&](const eng::Request& request) { return server(request); }};
    EXPECT_EQ(
        eng::play(setup, {.script = folder.path + "/script.txt", .shots = folder.path}, folder.path + "/phone", Open),
        0);
}
