#include "data/LocalDataManager.h"
#include "data/LocalServer.h"
#include "data/sdk/SDKHandler.h"
#include "data/ServerDataManager.h"
#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/device/sim_sdk.h"
#include "engine/events.h"
#include "engine/http.h"
#include "engine/play/play.h"
#include "framework/GameFacade.h"
#include "meta/common/DeveloperCommands.h"
#include "meta/common/TimeManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/PayTool.h"
#include "TestFolder.h"

#include <csignal>
#include <random>
#include <set>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace Main::Utility::Tool;
using eng::ins, eng::SimSdk;
using ZavUroz::PurchaseType;

namespace {

class SeedsData : public Tessel::DataBlock {
public:
    SeedsData() : DataBlock("Seeds_DB") {}
    Tessel::Prop<int> Bought{this, "Bought"};
    Tessel::Prop<std::string> Ext{this, "Ext"};
    Tessel::Prop<eng::OrderedMap<std::string, int>> Orders{this, "Orders"};
};

void writePrices(const std::string& folder) {
    eng::writeFile(folder + "/hotfix/MoneyTemplate.csv", "ID^Name^ForPart^GoogleID^Price\n-^-^-^-^-\n"
                                                         "1^Seeds^5^seeds_499^4.99\n2^Orphan^10^orphan_1^19.99\n");
}

// A phone whose game sells seeds. It can be switched off at any moment and on again.
struct Phone {
    explicit Phone(const TestFolder& folder)
        : server(folder.path + "/server"),
          app({.data = folder.path,
               .prefs = folder.path + "/prefs.json",
               .scene = "",
               .server = [this](const eng::Request& request) { return server(request); }}) {
        writePrices(folder.path);
        ZavUroz::TimeManager::Ins().SetSeconds(ins<eng::Time>().utc());
        cloud.SetServerUrl("http://game", LocalServer::cipherKey);
        Tessel::SDK::SDKHandler::Ins();
        app.tasks.start(Tessel::SDK::SDKHandler::Ins().InitVXSDK());
        app.stepUntil([] { return !Tessel::SDK::SDKHandler::Ins().UID().empty(); });
        PayTool::Ins().OnPaid(PurchaseType::Shop, [this](const PayTool::Order& order, const OrderExtData& ext) {
            if (isSoldOut) return std::optional<PayTool::Show>();
            seeds.Bought += 1;
            seeds.Ext = ext.Ext;
            ++seeds.Orders.Edit()[order.SDKOrderId];
            return std::optional<PayTool::Show>([this] { shown.push_back(seeds.Bought); });
        });
    }

    std::optional<bool> buy(int id) {
        std::optional<bool> result;
        const auto keep = [](eng::Task<bool> task, auto& result) -> eng::Task<> { result = co_await std::move(task); };
        eng::Scope window;
        window.start(keep(PayTool::Ins().Pay(id, "pack 7"), result));
        app.stepUntil([&] { return result.has_value(); }, 5);
        return result;
    }

    bool IsAllReported() {
        return app.stepUntil([] { return ins<SimSdk>().undelivered() == 0; }, 20);
    }

    LocalServer server;
    bool isSoldOut{};
    eng::App app;
    Tessel::LocalDataManager& saves = eng::make<Tessel::LocalDataManager>();
    Tessel::ServerDataManager& cloud = eng::make<Tessel::ServerDataManager>();
    SeedsData& seeds = saves.GetData<SeedsData>();
    std::vector<int> shown;
};

TEST(PayTool, DeliversOnceAndCountsTheMoney) {
    TestFolder folder;
    Phone phone(folder);
    std::vector<int> cents;
    const auto paid = ins<eng::Events>().on(ZavUroz::EventConfig::OnRecharge,
                                            [&](const auto& recharge) { cents.push_back(recharge.Amount); });
    EXPECT_EQ(phone.buy(1), true);
    EXPECT_EQ(phone.seeds.Bought, 1);
    EXPECT_EQ(phone.seeds.Ext, "pack 7");
    EXPECT_EQ(phone.shown, std::vector{1});
    EXPECT_EQ(cents, std::vector{499});
    const auto& player = MainGame::PlayerManager::Ins().PlayerData;
    EXPECT_EQ(player.RechageAmount, 499);
    EXPECT_EQ(player.DailyRechage->begin()->value, 499);
    EXPECT_TRUE(phone.IsAllReported());

    ins<SimSdk>().pay = SimSdk::Pay::Fails;
    EXPECT_EQ(phone.buy(1), false);
    EXPECT_EQ(phone.buy(77), false);
    EXPECT_EQ(phone.seeds.Bought, 1);
}

TEST(PayTool, NeverGivesTwoOrdersTheSameNumber) {
    TestFolder folder;
    std::set<std::string> numbers;
    for (const int start : {0, 1}) {
        Phone phone(folder);
        ZavUroz::TimeManager::Ins().SetSeconds(1'800'000'000 + start * 60);
        for (int i = 0; i < 2; i++) EXPECT_EQ(phone.buy(1), true);
        for (const auto& call : ins<SimSdk>().calls)
            if (call.method == "pay") numbers.insert(eng::valueOr<std::string>(call.arguments, 1));
    }
    EXPECT_EQ(numbers.size(), 4u);
}

TEST(PayTool, DeliversToAWindowThatHasGone) {
    TestFolder folder;
    Phone phone(folder);
    {
        const auto pay = []() -> eng::Task<> { co_await PayTool::Ins().Pay(1, ""); };
        eng::Scope window;
        window.start(pay());
    }
    phone.app.stepUntil([&] { return phone.seeds.Bought == 1; }, 1);
    EXPECT_EQ(phone.seeds.Bought, 1);
}

TEST(PayTool, ALateOrderArrivesAfterARestart) {
    TestFolder folder;
    {
        Phone phone(folder);
        ins<SimSdk>().pay = SimSdk::Pay::Late;
        EXPECT_EQ(phone.buy(1), false);
        EXPECT_EQ(phone.buy(1), false);
        EXPECT_EQ(phone.seeds.Bought, 0);
    }
    Phone phone(folder);
    PayTool::Ins().AskForLateOrders();
    phone.app.step();
    EXPECT_EQ(phone.seeds.Bought, 1);  // one a frame
    phone.app.step();
    EXPECT_EQ(phone.seeds.Bought, 2);
    phone.app.step();
    EXPECT_EQ(phone.seeds.Bought, 2);
    EXPECT_TRUE(phone.IsAllReported());
}

TEST(PayTool, WhatCannotBeDeliveredComesAgainAndCountsOnce) {
    TestFolder folder;
    {
        Phone phone(folder);
        phone.isSoldOut = true;
        EXPECT_EQ(phone.buy(1), false);
        for (int frame = 0; frame < 300; frame++) phone.app.step(.05f);
        EXPECT_EQ(ins<SimSdk>().undelivered(), 1u);
        EXPECT_EQ(MainGame::PlayerManager::Ins().PlayerData.RechageAmount, 0);
    }
    Phone phone(folder);
    PayTool::Ins().AskForLateOrders();
    EXPECT_TRUE(phone.IsAllReported());
    EXPECT_EQ(phone.seeds.Bought, 1);
}

TEST(PayTool, TheServiceHearsOfAnOrderOnceTheCloudHasItsGoods) {
    TestFolder folder;
    Phone phone(folder);
    phone.server.gone = true;
    EXPECT_EQ(phone.buy(1), true);
    for (int frame = 0; frame < 300; frame++) phone.app.step(.05f);
    EXPECT_EQ(ins<SimSdk>().undelivered(), 1u);
    phone.server.gone = false;
    EXPECT_TRUE(phone.IsAllReported());
}

// The game buys without a pause and is killed sixty times, at any moment of a purchase. In the end each order that was
// paid has been delivered, and none twice.
TEST(PayTool, DeliversEachOrderOnceWhereverTheGameDies) {
    TestFolder folder;
    std::mt19937 random(7);
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    for (int life = 0; life < 60; ++life) {
        const auto start = std::chrono::steady_clock::now();
        const pid_t game = fork();
        if (game == 0) {
            Phone phone(folder);
            if (write(ready[1], "!", 1) != 1) _exit(1);
            PayTool::Ins().AskForLateOrders();
            for (bool late = life % 2;; late = !late) {
                ins<SimSdk>().pay = late ? SimSdk::Pay::Late : SimSdk::Pay::Succeeds;
                phone.buy(1);
            }
        }
        char started{};
        ASSERT_EQ(read(ready[0], &started, 1), 1);
        const auto took = std::chrono::steady_clock::now() - start;  // slow machines buy slowly, too
        std::this_thread::sleep_for(took * (random() % 100) / 100);
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
    }
    Phone phone(folder);
    PayTool::Ins().AskForLateOrders();
    phone.app.stepUntil([] { return ins<SimSdk>().undelivered() == 0; });
    int last = 0;
    for (const auto& [order, times] : *phone.seeds.Orders) {
        EXPECT_EQ(times, 1) << order;
        last = std::max(last, std::stoi(order.substr(order.rfind('-') + 1)));
    }
    EXPECT_GT(last, 10);
    EXPECT_EQ(phone.seeds.Orders->size(), std::size_t(last));  // the SDK counts what was paid
}

// The same as a play script says it: developers' words for the device, purchases and the server.
TEST(PayTool, IsPlayedByScript) {
    TestFolder folder;
    folder.Write("script.txt", R"(
        do pay late
        do buy 1
        check orders = 1
        check seeds = 0
        kill
        run 1
        check seeds = 1
        check orders = 0
        do pay succeeds
        do buy 1
        run 7
        check saved = yes
    )");
    LocalServer server(folder.path + "/server");
    const auto open = [&] {
        writePrices(eng::dataPath());
        ZavUroz::TimeManager::Ins().SetSeconds(ins<eng::Time>().utc());
        Tessel::GameFacade::Ins().Settings.QA.Host = "http://game";
        AddDeveloperCommands();
        auto& saves = eng::make<Tessel::LocalDataManager>();
        eng::make<Tessel::ServerDataManager>().SetServerUrl("http://game", LocalServer::cipherKey);
        saves.SetEnabled(true);
        auto& seeds = saves.GetData<SeedsData>();
        PayTool::Ins().OnPaid(PurchaseType::Shop, [&](const PayTool::Order&, const OrderExtData&) {
            seeds.Bought += 1;
            return PayTool::Show();
        });
        ins<eng::Play>().value("seeds", [&](auto&) { return std::to_string(seeds.Bought); });
        const auto boot = []() -> eng::Task<> {
            co_await Tessel::SDK::SDKHandler::Ins().InitVXSDK();
            PayTool::Ins().AskForLateOrders();
        };
        eng::App::current().tasks.start(boot());
    };
    const eng::Setup setup{.scene = "", .server = [&](const eng::Request& request) { return server(request); }};
    EXPECT_EQ(
        eng::play(setup, {.script = folder.path + "/script.txt", .shots = folder.path}, folder.path + "/phone", open),
        0);
}

TEST(PayTool, KeepsAnOrderThatNobodyDelivers) {
    TestFolder folder;
    Phone phone(folder);
    EXPECT_EQ(phone.buy(2), false);
    EXPECT_EQ(ins<SimSdk>().undelivered(), 1u);
}

}
