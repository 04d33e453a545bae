#include "app/Launcher.h"
#include "data/LocalDataManager.h"
#include "data/LocalServer.h"
#include "data/Prompts.h"
#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/device/sim_sdk.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/common/TimeManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/PayTool.h"
#include "ui/city/SimScene.h"

#include <csignal>
#include <nlohmann/json.hpp>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

using namespace Tessel;
namespace ItemId = ZavUroz::ItemId;

namespace {

int Gold() { return ZavUroz::SimDataManager::Ins().GetResItemNum(ItemId::Gold); }
int Diamonds() { return ZavUroz::SimDataManager::Ins().GetResItemNum(ItemId::Diamond); }
void Earn(int gold) { ZavUroz::SimDataManager::Ins().Add(ItemId::Gold, gold, {}); }

// Players with several phones, and the server between them. What was earned or paid must be there again, whoever played
// where in between.
struct Saves : testing::Test {
    TestFolder folder;
    LocalServer server{folder.path + "/server"};

    eng::Setup Phone(const std::string& phone) {
        return {.data = folder.path + '/' + phone,
                .prefs = folder.path + '/' + phone + ".json",
                .scene = "",
                .utc = 1'800'000'000,
                .server = [this](const eng::Request& request) { return server(request); }};
    }

    void Play(const std::string& phone, const std::string& user, const std::function<void()>& play,
              float seconds = 10) {
        eng::App app(Phone(phone));
        GameFacade::Ins().Settings.QA.Host = "http://game";
        eng::ins<eng::SimSdk>().uid = user;
        eng::make<MainGame::Launcher>();
        Prompts::Ins().ShowNetworkPrompt = []() -> eng::Task<> { co_await eng::delay(1000, eng::Clock::Real); };
        ASSERT_TRUE(app.stepUntil([] { return SceneManager::Ins().CurScene(); }));
        SceneManager::Ins().LoadScene<ZavUroz::SimScene>();
        for (int frame = 0; frame < 60; frame++) app.step(0.05f);
        play();
        for (float past = 0; past < seconds; past += .05f) app.step(0.05f);
    }

    // The game is killed so many seconds after its start, wherever that is.
    void Die(const std::string& phone, const std::string& user, float seconds) {
        eng::App app(Phone(phone));
        GameFacade::Ins().Settings.QA.Host = "http://game";
        eng::ins<eng::SimSdk>().uid = user;
        eng::make<MainGame::Launcher>();
        for (float past = 0; past < seconds; past += .05f) app.step(0.05f);
    }

    void Damage(const std::string& phone, const std::string& table, const std::string& text) {
        eng::Store store;
        ASSERT_TRUE(store.open(folder.path + '/' + phone + "/Q7DBFILEV1"));
        const int key = store.greatestKey(table);
        ASSERT_GE(key, 0) << table;
        ASSERT_TRUE(store.write(std::vector<eng::Store::Write>{{table, key, text}}));
    }
};

IUIPresenter* Notice() { return UIManager::Ins().GetWindowWithName("ConfirmDialog"); }

void Buy() {
    eng::App::current().tasks.start(
        []() -> eng::Task<> { co_await Main::Utility::Tool::PayTool::Ins().Pay(1, "1"); }());
}

}

TEST_F(Saves, EachPlayerKeepsHisOwnOnASharedPhone) {
    Play("phone", "ada", [] { Earn(100); });
    Play("phone", "ada", [this] { server.gone = true, Earn(400); });  // only on this phone
    server.gone = false;
    Play("phone", "ben", [] {
        EXPECT_EQ(Gold(), 1000);
        Earn(7);
    });
    Play("phone", "ada", [] { EXPECT_EQ(Gold(), 1500); });
    Play("another", "ben", [] { EXPECT_EQ(Gold(), 1007); });
}

// The game dies when the copy of the cloud has just been written, and somebody else logs in next.
TEST_F(Saves, ACopyBelongsToWhomItWasLoadedForFromTheFirstMoment) {
    Play("phone", "ada", [] { Earn(500); });
    server.spoil = [this](const std::string& path, server::Answer&) {
        if (path == "/api/data/loadData")
            std::filesystem::copy(folder.path + "/new", folder.path + "/dead",
                                  std::filesystem::copy_options::recursive);
    };
    Play("new", "ada", [] {});
    server.spoil = nullptr;
    {
        eng::App app(Phone("dead"));
        const server::Json copy{{"data", server.game.world.save("ada")["blocks"]}};
        ASSERT_TRUE(eng::make<LocalDataManager>().SyncToDB(eng::parseJson(copy.dump())));
    }
    Play("dead", "ben", [] { EXPECT_EQ(Gold(), 1000); });
    Play("dead", "ada", [] { EXPECT_EQ(Gold(), 1500); });
}

// The server has no time just when somebody else logs in on his phone.
TEST_F(Saves, ABusyServerCostsNobodyWhatItLacks) {
    Play("phone", "ada", [] {});
    Play("phone", "ada", [this] { server.gone = true, Earn(400); });
    server.gone = false;
    server.game.order("refuse", {{"code", "500"}});
    server.spoil = [this, times = 0](const std::string& path, server::Answer&) mutable {
        if (path.ends_with("Data") && ++times == 3) server.game.order("well", {});
    };
    Play("phone", "ben", [] { EXPECT_EQ(Gold(), 1000); });
    server.spoil = nullptr;
    Play("phone", "ada", [] { EXPECT_EQ(Gold(), 1400); });
}

TEST_F(Saves, ADamagedRowTakesNothingElseAlong) {
    for (const char* damage : {"", R"(ame":"Level_DB"})"}) {
        Play("phone", "ada", [] {});
        int before = 0;
        Play("phone", "ada", [&] { server.gone = true, Earn(50), before = Gold(); });
        server.gone = false;
        Damage("phone", "Level_DB", damage);
        Play("phone", "ada", [&] { EXPECT_EQ(Gold(), before); });
    }
}

TEST_F(Saves, GoodsBoughtWhereTheSaveNoLongerLivesComeAgainWhereItDoes) {
    Play("old", "ada", [] {});
    Play("new", "ada", [] { Earn(1); });
    Play("old", "ada", Buy);  // the new phone's save has taken its place since: the cloud refuses this one
    for (int start = 0; start < 2; start++)
        Play("old", "ada", [] {
            EXPECT_EQ(Gold(), 1001);
            EXPECT_EQ(Diamonds(), 220);
            EXPECT_EQ(eng::ins<eng::SimSdk>().undelivered(), 0u);
        });
}

TEST_F(Saves, TheStoreTakesThePriceThatTheGameShows) {
    Play("phone", "ada", [] {
        auto& sdk = eng::ins<eng::SimSdk>();
        EXPECT_EQ(sdk.priceOf("diamonds_1999"), 19.99);
        EXPECT_EQ(sdk.priceOf("first_099"), .99);
    });
}

// Whatever is sold: paid while the game dies or the store is slow, it comes at the next start, on whichever phone of
// the player that is, and only once.
TEST_F(Saves, EverythingThatIsSoldArrivesOnce) {
    const auto card = [] { return *MainGame::PlayerManager::Ins().PlayerData.AdMonthCardDeadline; };
    const struct {
        const char* goods;
        int price;  // MoneyTemplateCfg
        const char* ext;
        std::function<std::int64_t()> owned;
    } sold[]{
        {"diamonds", 1, "1", [] { return std::int64_t{Diamonds()}; }},
        {"a week of the film card", 801, "101", card},
    };
    for (const auto& one : sold)
        for (const bool isKilled : {false, true}) {
            const std::string user = std::string(one.goods) + (isKilled ? " killed" : " late");
            std::int64_t before = 0, after = 0;
            const auto buy = [&] {
                before = one.owned();
                eng::ins<eng::SimSdk>().pay = isKilled ? eng::SimSdk::Pay::Succeeds : eng::SimSdk::Pay::Late;
                eng::App::current().tasks.start([](int price, std::string ext) -> eng::Task<> {
                    co_await Main::Utility::Tool::PayTool::Ins().Pay(price, ext);
                }(one.price, one.ext));
            };
            Play(user, user, buy, isKilled ? .05f : 3);
            Play(user, user, [&] { after = one.owned(); });
            EXPECT_GT(after, before) << user;
            Play(user, user, [&] { EXPECT_EQ(one.owned(), after) << user; });
            Play(user + " 2", user, [&] { EXPECT_EQ(one.owned(), after) << user; });
        }
}

TEST_F(Saves, ALoadedSaveIsNeverHalfOfAnother) {
    Play("phone", "ada", [] {});
    Play("other", "ada", [] {});
    {
        eng::App app(Phone("phone"));
        auto& saves = eng::make<LocalDataManager>();
        ASSERT_TRUE(saves.SyncToDB(eng::parseJson(R"({"data":{"Items_DB":{"Ver":0,"Kept":1}}})")));
        EXPECT_EQ(saves.StoredBlocks().size(), 1u);
    }
}

// The old phone has something that the cloud never got, and a newer save waits there. The answer that brings it is
// lost, and the game is killed; or the player tries again at once.
TEST_F(Saves, AnOldSaveNeverTakesThePlaceOfANewerOne) {
    for (const bool isKilled : {true, false}) {
        const std::string user = isKilled ? "ada" : "eve", old = user + " old", fresh = user + " new";
        Play(old, user, [] {});
        Play(old, user, [this] { server.gone = true, Earn(5); });
        server.gone = false;
        Play(fresh, user, Buy);
        Play(old, user, [] {});  // refused: from now on it has to load
        int lost = 0;
        server.spoil = [&](const std::string& path, server::Answer& answer) {
            if (path == "/api/data/loadData" && lost++ == 0) answer.status = 500;
        };
        if (isKilled) Die(old, user, 2);
        Play(old, user, [] { EXPECT_EQ(Diamonds(), 220); });
        server.spoil = nullptr;
        EXPECT_GT(lost, 1);
        Play(fresh + "est", user, [] { EXPECT_EQ(Diamonds(), 220); });
    }
}

// The game dies before the cloud has a purchase. The next start sends the goods, though it does not know the time yet
// and looks at no orders: another phone must find both.
TEST_F(Saves, GoodsReachTheCloudTogetherWithTheirOrder) {
    int bought = 0;
    Play("one", "ada", [this] { server.gone = true, Buy(); });
    Play(
        "one", "ada", [&] { bought = Diamonds(); }, .05f);
    EXPECT_GT(bought, 100);
    server.gone = false;
    server.spoil = [](const std::string& path, server::Answer& answer) {
        if (path == "/api/data/time") answer.status = 500;
    };
    Play("one", "ada", [] {});
    server.spoil = nullptr;
    Play("two", "ada", [&] { EXPECT_EQ(Diamonds(), bought); });
}

// Two phones of one player, on a bad network, are killed at any moment. In the end each order that was paid is there.
TEST_F(Saves, TwoPhonesThatDieAllTheTimeLoseNothingPaid) {
    const char* wanted = std::getenv("SAVES_SEED");  // to look for more
    std::mt19937 chance(wanted ? unsigned(std::atoi(wanted)) : 1);
    const auto below = [&chance](unsigned end) { return chance() % end; };
    for (int life = 0; life < 40; life++) {
        server.gone = below(6) == 0;
        const unsigned lost = below(3);
        server.spoil = [&, lost](const std::string&, server::Answer& answer) {
            if (below(6) < lost) answer.status = 500;
        };
        eng::App app(Phone(below(2) ? "one" : "two"));
        GameFacade::Ins().Settings.QA.Host = "http://game";
        eng::ins<eng::SimSdk>().uid = "ada";
        eng::ins<eng::SimSdk>().pay = below(3) ? eng::SimSdk::Pay::Succeeds : eng::SimSdk::Pay::Late;
        eng::make<MainGame::Launcher>();
        Prompts::Ins().ShowNetworkPrompt = []() -> eng::Task<> { co_await eng::delay(1000, eng::Clock::Real); };
        if (!app.stepUntil([] { return SceneManager::Ins().CurScene(); }, float(below(20)))) continue;
        SceneManager::Ins().LoadScene<ZavUroz::SimScene>();
        for (unsigned frames = below(300); frames > 0; frames--) {
            if (below(60) == 0) Buy();
            app.step(.05f);
        }
    }
    server.gone = false;
    server.spoil = nullptr;
    for (const char* phone : {"one", "two", "one"})
        Play(
            phone, "ada", [] {}, 20);
    Play("two", "ada", [this] {
        const auto state = eng::parseJson(eng::readFile(folder.path + "/sdk.json").value_or(""));
        const int paid = state.value("lastOrder", 0);
        EXPECT_GT(paid, 5);
        EXPECT_EQ(Diamonds(), 100 + 60 * (paid + 1)) << "and the bonus of the first";
        EXPECT_EQ(eng::ins<eng::SimSdk>().undelivered(), 0u);
    });
}

TEST_F(Saves, WhatSupportHasChangedArrives) {
    Play("phone", "ada", [] {});
    Play("phone", "ada", [this] { server.gone = true, Earn(50); });
    server.gone = false;
    Play("another", "ada", [] { Earn(5000); });  // as support does, while the phone is off
    server.game.world.save("ada").erase("dev");
    server.game.order("config", {{"user_data_status", "2"}});
    Play("phone", "ada", [] { EXPECT_EQ(Gold(), 6000); });
}

TEST_F(Saves, WhoeverSignsInAsSomebodyElseWithoutANetworkLosesNothing) {
    Play("phone", "ada", [] {});
    const auto change = [this] {
        server.gone = true;
        Earn(500);
        auto& player = MainGame::PlayerManager::Ins();
        eng::App::current().tasks.start(player.Run(player.ChangeAccount(false)));
    };
    Play("phone", "ada", change);
    server.gone = false;
    Play("phone", "ben", [] { EXPECT_EQ(Gold(), 1000); });
    Play("another", "ada", [] { EXPECT_EQ(Gold(), 1500); });
}

// What this version does not know would be gone: it neither sends nor plays, and says where the newer one is.
TEST_F(Saves, AnOlderGameLeavesTheSaveToTheNewerOne) {
    Play("old", "ada", [] {});
    Play("new", "ada", [] { Earn(10); });
    Play("old", "ada", [this] { server.gone = true, Earn(1); });
    server.gone = false;
    auto& save = server.game.world.save("ada");
    save["v"] = "99";
    save["blocks"]["Player_DB"] = "{\"Ver\":7,\"Unknown\":1}";
    const auto before = save;
    for (const char* phone : {"old", "third"}) {
        eng::App app(Phone(phone));
        GameFacade::Ins().Settings.QA.Host = "http://game";
        eng::ins<eng::SimSdk>().uid = "ada";
        eng::ins<eng::Prefs>().set("GAME_SETTING_LOAD_SERVER", std::string("true"));
        eng::make<MainGame::Launcher>();
        EXPECT_TRUE(app.stepUntil([] { return UIManager::Ins().GetWindowWithName("VersionUpdate"); })) << phone;
        for (int frame = 0; frame < 200; frame++) app.step(.05f);
        EXPECT_FALSE(SceneManager::Ins().CurScene()) << phone;
    }
    EXPECT_EQ(server.game.world.save("ada"), before);
    save["v"] = "1";
    Play("old", "ada", [] {});
}

// The cloud knows a phone by its id.
TEST_F(Saves, APhoneWithoutItsPreferencesIsStillTheSame) {
    Play("phone", "ada", [] {});
    Play("phone", "ada", [this] { server.gone = true, Earn(5000); });
    server.gone = false;
    folder.Write("phone.json", "{\"broken");
    Play("phone", "ada", [] { EXPECT_EQ(Gold(), 6000); });
    Play("another", "ada", [] { EXPECT_EQ(Gold(), 6000); });
}

TEST_F(Saves, AFileWhereTheSaveBelongsIsMovedAside) {
    Play("phone", "ada", [] { Earn(1); });
    std::filesystem::remove_all(folder.path + "/phone/Q7DBFILEV1");
    folder.Write("phone/Q7DBFILEV1", "no folder");
    Play("phone", "ada", [] { EXPECT_EQ(Gold(), 1001); });
}

// The payment is late. At the next start the device's clock is a year behind, and the server does not answer at first.
TEST_F(Saves, WhatRunsForDaysBeginsByTheServersClock) {
    constexpr std::int64_t year = 365 * 86400, week = 7 * 86400;
    const auto card = []() -> std::int64_t { return MainGame::PlayerManager::Ins().PlayerData.AdMonthCardDeadline; };
    const auto buy = [] {
        eng::App::current().tasks.start(
            []() -> eng::Task<> { co_await Main::Utility::Tool::PayTool::Ins().Pay(801, "101"); }());
    };
    Play("phone", "ada", [&] {
        eng::ins<eng::SimSdk>().pay = eng::SimSdk::Pay::Late;
        buy();
    });
    server.game.order("clock", {{"seconds", std::to_string(year)}});
    server.gone = true;
    Play("phone", "ada", [&] {
        buy();  // nothing is sold either
        for (int frame = 0; frame < 100; frame++) eng::App::current().step(.05f);
        EXPECT_EQ(card(), 0);
        EXPECT_EQ(eng::ins<eng::SimSdk>().undelivered(), 1u);
        server.gone = false;
        ZavUroz::TimeManager::Ins().GetServerSceonds();
    });
    Play("phone", "ada", [&] { EXPECT_NEAR(card(), 1'800'000'000 + year + week, 100); });
}

TEST_F(Saves, TwoGamesNeverShareAFolder) {
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t first = fork();
    if (first == 0) {
        eng::App app(Phone("phone"));
        const auto state = eng::make<LocalDataManager>().TryOpen();
        if (write(ready[1], state == LocalDataManager::State::Open ? "y" : "n", 1) == 1) pause();
        _exit(0);
    }
    char isOpen{};
    ASSERT_EQ(read(ready[0], &isOpen, 1), 1);
    EXPECT_EQ(isOpen, 'y');

    const auto isTold = [this] {
        eng::App app(Phone("phone"));
        GameFacade::Ins().Settings.QA.Host = "http://game";
        server.asked.clear();
        eng::make<MainGame::Launcher>();
        app.stepUntil([] { return Notice() || SceneManager::Ins().CurScene(); }, 20);
        return Notice() != nullptr;
    };
    EXPECT_TRUE(isTold());
    EXPECT_TRUE(server.asked.empty());
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    EXPECT_FALSE(isTold());
}

TEST_F(Saves, WhoCannotSaveIsToldWhyAndTriesAgain) {
    const std::string place = folder.path + "/phone";
    folder.Write("phone", "a file where the folder should be");
    eng::App app(Phone("phone"));
    GameFacade::Ins().Settings.QA.Host = "http://game";
    eng::make<MainGame::Launcher>();
    for (int times = 0; times < 2; times++) {
        ASSERT_TRUE(app.stepUntil([] { return Notice(); }));
        if (times == 1) std::filesystem::remove(place);
        UIManager::Ins().Hide(Notice());
        app.stepUntil([] { return !Notice(); });
    }
    EXPECT_TRUE(app.stepUntil([] { return SceneManager::Ins().CurScene(); }));
}
