#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/play/play.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace eng;

// A window of the test package with a few rows to buy, and a game that remembers some things and stores others.
struct StallWindow : ui::Window {
    StallWindow() { name = "Stall"; }
    bool load() override {
        ins<ui::Ui>().loadPackage("Lists");
        return (content = ins<ui::Ui>().create("ui://Lists/Stall")) != nullptr;
    }
    void onInit() override {
        content->get<ui::List>("list").setCount(30, [](ui::Component& row, int index) {
            row.set("title", fill("Row {0}", index));
            row.get("buy").click.add([&row] { row.set("title", "sold"); });
        });
        content->get("end").click.add([this] { hide(); });
    }
};

static void openStall() {
    struct Memory {
        std::string text;
    };
    auto& play = ins<Play>();
    play.action("remember", [](const Play::Words& words) { ins<Memory>().text = words.at(0); });
    play.value("memory", [](const Play::Words&) { return ins<Memory>().text; });
    play.action("store", [](const Play::Words& words) { writeFile(dataPath("word"), words.at(0)); });
    play.value("stored", [](const Play::Words&) { return readFile(dataPath("word")).value_or(""); });
    play.value("time", [](const Play::Words&) { return dateText(toDate(ins<Time>().utc()), "yyyy-MM-dd HH:mm"); });
    play.action("complain", [](const Play::Words&) { log(Level::Error, "the well is dry"); });
    (new StallWindow)->show();
}

// What the script prints, and its code.
static std::pair<int, std::string> played(const std::string& script) {
    auto folder = std::filesystem::temp_directory_path() / ("play" + std::to_string(getpid()));
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    auto file = folder / "script.txt";
    writeFile(file, script);
    testing::internal::CaptureStderr();
    Setup setup{.width = 270, .height = 480, .assets = "tests/engine/res", .scene = ""};
    int code = play(setup, {.script = file, .shots = folder}, folder / "device", openStall);
    auto printed = testing::internal::GetCapturedStderr();
    EXPECT_EQ(std::filesystem::exists(folder / "failed.png"), code == 1);
    std::filesystem::remove_all(folder);
    return {code, printed};
}

TEST(PlayScript, drivesTheGameLikeAPerson) {
    auto [code, printed] = played(R"(
        # taps, drags, looks
        wait Stall 5
        expect Stall/list[2]/title "Row 2"
        tap Stall/list[2]/buy
        expect Stall/list[2]/title ~"sol"
        drag 500,900 500,300 0.1
        run 3
        expect Stall/list/2 hidden
        tap Stall/list/29/buy        # scrolls there first
        expect Stall/list/29/title "sold"
        tap 540,1850
        gone Stall
    )");
    EXPECT_EQ(code, 0) << printed;
}

TEST(PlayScript, aKilledGameStartsAgainOnTheSameDevice) {
    auto [code, printed] = played(R"(
        clock 2027-02-01 10:00
        do remember rose
        do store thistle
        check memory = rose
        kill
        check memory = ""
        check stored = thistle
        check time = "2027-02-01 10:00"
        clock +1d
        kill
        check time = "2027-02-02 10:00"
        wait Stall
        quit
        check time = never
    )");
    EXPECT_EQ(code, 0) << printed;
}

TEST(PlayScript, saysWhatFailsAndWhere) {
    const std::pair<std::string, std::string> cases[] = {
        {"wait Shop 1", "Shop is not open"},
        {"gone Stall 1", "Stall is still open"},
        {"tap Stall/nothing", "there is no Stall/nothing"},
        {"tap Stall/covered", "can't be touched: Stall/cover lies there"},
        {"tap Stall/hidden", "hidden"},
        {"expect Stall/list[0]/title \"Row 1\"", "it shows \"Row 0\""},
        {"expect Stall/end hidden", "it is shown"},
        {"expect Stall/nothing hidden", "there is no Stall/nothing"},
        {"check time >= 3000", "it is 2027"},
        {"do nothing", "no feature knows nothing"},
        {"do complain", "the well is dry"},
        {"tab Stall/end", "no such command"},
        {"clock 2020-01-01", "that time has passed"},
    };
    for (auto& [line, reason] : cases) {
        auto [code, printed] = played("run 1\n" + line + "\nquit\n");
        EXPECT_EQ(code, 1) << line;
        EXPECT_NE(printed.find("script.txt:2: " + line), printed.npos) << printed;
        EXPECT_NE(printed.find(reason), printed.npos) << printed;
    }
}
