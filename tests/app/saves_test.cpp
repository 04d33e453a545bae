#include "app/Launcher.h"
#include "data/LocalDataManager.h"
#include "data/LocalServer.h"
#include "engine/device/sim_sdk.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/common/GameConfig.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/PayTool.h"
#include "ui/city/SimScene.h"

#include <csignal>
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
        ASSERT_TRUE(app.stepUntil([] { return SceneManager::Ins().CurScene(); }));
        SceneManager::Ins().LoadScene<ZavUroz::SimScene>();
        for (int frame = 0; frame < 60; frame++) app.step(0.05f);
        play();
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
