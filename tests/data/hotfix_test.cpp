#include "data/LocalServer.h"
#include "engine/codec.h"
#include "engine/device/device.h"

#include <zip.h>

using namespace Tessel::Scripts::Modules::HotFix;
using Tessel::Service::ServerException;

namespace {

struct HotFixTest : ServedGame {
    // Drops an archive with one table on the server.
    void offer(int version, const std::string& table) {
        const std::string hotfix = folder.path + "/server/hotfix";
        std::filesystem::create_directories(hotfix);
        zip_t* archive = zip_open((hotfix + '/' + std::to_string(version) + ".zip").c_str(), ZIP_CREATE, nullptr);
        zip_file_add(archive, "Items.csv", zip_source_buffer(archive, table.data(), table.size(), 0), 0);
        ASSERT_EQ(zip_close(archive), 0);
    }
    // What the next start finds, and whether it had to download.
    std::string start() {
        server.asked.clear();
        HotFixManager::Ins().ForgetOtherVersions();
        EXPECT_NO_THROW(wait(HotFixManager::Ins().UpdateSysInitConfigAndHotFix()));
        downloaded = server.asked.size() > 1;
        return eng::readFile(eng::dataPath("hotfix/Items.csv")).value_or("shipped");
    }
    int version() { return HotFixManager::Ins().HotFixVersion(); }

    bool downloaded{};
};

TEST_F(HotFixTest, ReplacesTablesUntilTheNextVersionOfTheApp) {
    EXPECT_EQ(start(), "shipped");
    EXPECT_FALSE(HotFixManager::Ins().IsNeedUpdate());

    offer(7, "seven");
    EXPECT_EQ(start(), "seven");
    EXPECT_TRUE(downloaded);
    EXPECT_EQ(version(), 7);
    EXPECT_EQ(start(), "seven");
    EXPECT_FALSE(downloaded);

    offer(8, "eight");
    EXPECT_EQ(start(), "eight");
    EXPECT_EQ(version(), 8);

    server.game.order("config", {{"need_upd", "true"}});
    Tessel::GameFacade::Ins().Settings.AppVer = "3.3.0";
    EXPECT_EQ(start(), "shipped");
    EXPECT_EQ(version(), 0);
    EXPECT_TRUE(HotFixManager::Ins().IsNeedUpdate());
}

TEST_F(HotFixTest, ADamagedArchiveLeavesTheShippedTables) {
    offer(7, "seven");
    start();
    offer(8, "eight");
    server.spoil = [](const std::string& path, server::Answer& answer) {
        if (path == "/hotfix/8.zip") answer.body += "and a little more";
    };
    EXPECT_EQ(start(), "shipped");
    EXPECT_EQ(version(), 0);
}

TEST_F(HotFixTest, AnArchiveOfNoUseIsLoadedOnceAndNeverLeavesOlderTables) {
    offer(7, "seven");
    EXPECT_EQ(start(), "seven");
    const std::string useless = folder.path + "/server/hotfix/8.zip";
    for (const bool isFirst : {true, false}) {
        ASSERT_TRUE(eng::writeFile(useless, "no archive"));
        EXPECT_EQ(start(), "shipped");
        EXPECT_EQ(downloaded, isFirst);
        EXPECT_EQ(version(), 0);
        std::filesystem::remove(useless);
        EXPECT_EQ(start(), "seven");
    }
}

TEST_F(HotFixTest, GoesOnWithoutAConfiguration) {
    server.gone = true;
    EXPECT_THROW(wait(HotFixManager::Ins().UpdateSysInitConfigAndHotFix()), ServerException);
    EXPECT_EQ(HotFixManager::Ins().GetUserDataStatus(), UserDataStatus::Pass);
}

}
