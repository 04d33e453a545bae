#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/play/test.h"
#include "TestFolder.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace eng;
namespace fs = std::filesystem;

namespace {
struct Phone : testing::Test {
    TestFolder place;
    fs::path folder = place.path;
    eng::Setup setup{.data = folder / "data", .prefs = folder / "prefs.json", .scene = ""};
};
}

TEST_F(Phone, keepsItsIdAndPreferences) {
    std::string id;
    {
        App app(setup);
        id = ins<Device>().id;
        ins<Prefs>().set("volume", 7);
        ins<Prefs>().set("name", "Ädel \"one\"");
        ins<Prefs>().set("gone", 1);
        app.step();
        EXPECT_TRUE(fs::exists(setup.prefs));
        ins<Prefs>().remove("gone");
    }
    App app(setup);
    EXPECT_EQ(ins<Device>().id, id);
    EXPECT_EQ(ins<Prefs>().number("volume"), 7);
    EXPECT_EQ(ins<Prefs>().text("name"), "Ädel \"one\"");
    EXPECT_EQ(ins<Prefs>().number("gone", -1), -1);
}

TEST_F(Phone, noFrameWaitsForANote) {
    App app(setup);
    app.step();
    fs::remove(setup.prefs);
    ins<Prefs>().note("seconds", 3);
    app.step();
    EXPECT_FALSE(fs::exists(setup.prefs));
    app.changeFocus(false);
    EXPECT_TRUE(readFile(setup.prefs).value_or("").find("seconds") != std::string::npos);
}

TEST_F(Phone, beginsAnewWithBrokenPreferences) {
    writeFile(setup.prefs, "{\"volume\":");
    App app(setup);
    EXPECT_EQ(ins<Prefs>().number("volume", 5), 5);
    EXPECT_EQ(logged(Level::Warning), std::vector{"unreadable preferences: " + setup.prefs});
}

TEST_F(Phone, wipesOnlyWhatTheGameWroteInItsFolder) {
    App app(setup);
    writeFile(dataPath("save/a"), "1");
    writeFile(folder / "data/diary.txt", "mine");
    writeFile(folder / "elsewhere/b", "1");
    fs::create_directory_symlink(folder / "elsewhere", dataPath("link"));
    dataPath("../elsewhere");
    EXPECT_TRUE(wipeData());
    EXPECT_FALSE(fs::exists(folder / "data/save"));
    EXPECT_FALSE(fs::exists(fs::symlink_status(folder / "data/link")));
    EXPECT_TRUE(fs::exists(folder / "data/diary.txt"));
    EXPECT_TRUE(fs::exists(folder / "elsewhere/b"));
}

TEST_F(Phone, opensOnlyLinksOfTheWebAndTheStore) {
    App app(setup);
    Device& device = ins<Device>();
    EXPECT_TRUE(device.openUrl("https://bramble.example/news"));
    EXPECT_FALSE(device.openUrl("file:///etc/passwd"));
    EXPECT_FALSE(device.openUrl("-h"));
}

TEST(Device, wipesNoFolderThatCannotBeTheGames) {
    for (const auto folder : {"", "/", "/tmp/..", "//"}) {
        App app({.data = folder, .scene = ""});
        EXPECT_FALSE(wipeData()) << folder;
    }
}
