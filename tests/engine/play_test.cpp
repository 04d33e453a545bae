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
        content->get("shade").click.add([this] {
            content->set("covered", "Beside");
            ins<ui::Ui>().dropEcho();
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
    play.value("screen", [](const Play::Words&) {
        const auto& root = ins<ui::Ui>().root();
        return fill("{0:F0}x{1:F0} {2:F0}", root.width, root.height, root.safeTop());
    });
    play.action("give KIND NUMBER [fly]", [](const Play::Words& words) { (void)std::stoi(words[1]); });
    play.action("complain", [](const Play::Words&) { log(Level::Error, "the well is dry"); });
    play.action("leave", [](const Play::Words&) { App::current().quit(); });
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
    const bool isLeft = printed.find("the game ended") != printed.npos;  // nobody was there to see it
    EXPECT_EQ(std::filesystem::exists(folder / "failed.png"), code == 1 && !isLeft);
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
        tap Stall/shade              # where nothing lies on it
        expect Stall/covered "Beside"
        tap ./end
        gone Stall
    )");
    EXPECT_EQ(code, 0) << printed;
}

TEST(PlayScript, aFingerStaysWhileOtherLinesArePlayed) {
    auto [code, printed] = played(R"(
        wait Stall
        press 500,900
        move 500,300 0.1
        run 1
        expect Stall/list/1 hidden
        move 500,900
        release
        expect Stall/list/1 shown
    )");
    EXPECT_EQ(code, 0) << printed;
}

TEST(PlayScript, theScreenChangesAndStaysAfterAKill) {
    auto [code, printed] = played(R"(
        check screen = "1080x1920 0"
        size 540x1200 unsafe 45,30
        run 0.1
        check screen = "1080x2400 90"
        tap Stall/end
        kill
        run 0.1
        check screen = "1080x2400 90"
        size 768x1024
        run 0.1
        check screen = "1440x1920 0"
    )");
    EXPECT_EQ(code, 0) << printed;
}

TEST(PlayScript, aKilledGameStartsAgainOnTheSameDevice) {
    setenv("TZ", "Asia/Shanghai", true);  // a script plays alike everywhere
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

TEST(PlayScript, linesAreRepeatedAlsoAcrossAKillAndTakenFromOtherFiles) {
    const auto other = std::filesystem::temp_directory_path() / (std::to_string(getpid()) + "_other.txt");
    writeFile(other, "clock +1d\nkill\n");
    auto [code, printed] = played("clock 2027-02-01 10:00\nrepeat 2\nrepeat 3\nplay \"" + other.string() +
                                  "\"\nend\nclock +1h\nend\ncheck time = \"2027-02-07 12:00\"");
    EXPECT_EQ(code, 0) << printed;
    writeFile(other, "\ncheck time = never\n");
    std::tie(code, printed) = played("repeat 2\nplay \"" + other.string() + "\"\nend");
    EXPECT_NE(printed.find("_other.txt:2: check time"), printed.npos) << printed;
    std::filesystem::remove(other);
}

TEST(PlayScript, theGameMayEndOnlyWhereTheScriptSaysSo) {
    const auto [code, printed] = played("run 1\ndo leave\nrun 1\nexpect Stall/end hidden\n");
    EXPECT_EQ(code, 1);
    EXPECT_NE(printed.find("the game ended before the script"), printed.npos) << printed;
    EXPECT_EQ(played("run 1\ndo leave\nover\n").first, 0);
}

TEST(PlayScript, endsWhereTheGameIgnoresATapAtAButton) {
    const auto [code, printed] = played("run 1\ntap Stall/shade\ntap Stall/shade\n");
    EXPECT_EQ(code, 1);
    EXPECT_NE(printed.find("script.txt:3: tap Stall/shade: the game ignores it"), printed.npos) << printed;
    EXPECT_EQ(played("run 1\ntap Stall/shade\npress Stall/shade\nrelease\n").first, 0);  // he only tries
}

TEST(PlayScript, saysWhatFailsAndWhere) {
    const std::pair<std::string, std::string> cases[] = {
        {"wait Shop 1", "Shop is not open"},
        {"gone Stall 1", "Stall is still open"},
        {"tap Stall/ende", "there is no Stall/ende; there is end"},
        {"tap Stall/edn", "there is no Stall/edn; there is end"},  // two letters changed places
        {"tap ./list[3]/by", "there is no ./list[3]/by; there is buy"},
        {"tap Stall/list[99]", "only 30 are shown"},
        {"tap Stall/covered", "can't be touched: Stall/cover lies there"},
        {"tap Stall/hidden", "hidden"},
        {"expect Stall/list[0]/title \"Row 1\"", "it shows \"Row 0\""},
        {"expect Stall/end hidden", "it is shown"},
        {"expect Stall/nothing hidden", "there is no Stall/nothing"},
        {"check time >= 3000", "it is 2027"},
        {"do compain", "there is no compain; there is complain"},
        {"do complain", "the well is dry"},
        {"do give gold", "it is used so: give KIND NUMBER [fly]"},
        {"do give gold much", "it is used so: give KIND NUMBER [fly]"},
        {"do give gold 5 fly away", "it is used so: give KIND NUMBER [fly]"},
        {"check memry = x", "there is no memry; there is memory"},
        {"tab Stall/end", "there is no tab; there is tap"},
        {"clock 2020-01-01", "that time has passed"},
        {"over 1", "the game goes on after 1 seconds"},
        {"end", "nothing is repeated here"},
        {"play nothing.txt", "can't be read"},
    };
    for (auto& [line, reason] : cases) {
        auto [code, printed] = played("run 1\n" + line + "\nquit\n");
        EXPECT_EQ(code, 1) << line;
        EXPECT_NE(printed.find("script.txt:2: " + line), printed.npos) << printed;
        EXPECT_NE(printed.find(reason), printed.npos) << printed;
    }
}
