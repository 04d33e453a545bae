#include "app/Launcher.h"
#include "data/LocalDataManager.h"
#include "data/LocalServer.h"
#include "data/Prompts.h"
#include "engine/device/sim_sdk.h"
#include "engine/play/play.h"
#include "framework/SceneManager.h"
#include "meta/activities/RankedBoss.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/ArenaManager.h"
#include "meta/people/FriendManager.h"
#include "meta/people/MailManager.h"
#include "meta/settings/SettingManager.h"
#include "ui/city/SimScene.h"
#include "ui/people/MailListWindow.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>
#include <ranges>
#include <set>

using namespace ZavUroz;

namespace {

int Count(int item) { return SimDataManager::Ins().GetResItemNum(item); }

// Players with a phone each, and the server between them. Each game goes to the city and ends where `play` does.
struct People : testing::Test {
    TestFolder folder;
    LocalServer server{folder.path + "/server"};
    eng::App* app{};
    std::int64_t now{1'800'000'000};

    void Play(const std::string& user, const std::function<void()>& play) {
        eng::App game({.data = folder.path + '/' + user,
                       .prefs = folder.path + '/' + user + ".json",
                       .scene = "",
                       .utc = now,
                       .server = std::ref(server)});
        app = &game;
        Tessel::GameFacade::Ins().Settings.QA.Host = "http://game";
        eng::ins<eng::SimSdk>().uid = user;
        eng::make<MainGame::Launcher>();
        ASSERT_TRUE(game.stepUntil([] { return Tessel::SceneManager::Ins().CurScene(); }));
        Tessel::SceneManager::Ins().LoadScene<SimScene>();
        Pass(3);
        play();
    }
    void Pass(float seconds) {
        for (; seconds > 0; seconds -= .05f) app->step(.05f);
    }
    template <class T> T Wait(eng::Task<T> task) {
        std::optional<T> result;
        const auto keep = [](eng::Task<T> task, auto& result) -> eng::Task<> { result = co_await std::move(task); };
        app->tasks.start(keep(std::move(task), result));
        EXPECT_TRUE(app->stepUntil([&] { return result.has_value(); }));
        return result.value_or(T{});
    }
    void Send(const std::string& user, const std::string& items) {
        server.game.order("mail", {{"uid", user}, {"cap", "Hello"}, {"txt", ""}, {"items", items}});
        Refresh();
    }
    void Refresh() {
        app->tasks.start(MailManager::Ins().RefreshMailList());
        Pass(1);
    }
    // From other players, at the server; none of them twice.
    std::size_t LettersOf(const std::string& user) {
        std::set<std::string> texts;
        for (const auto& mail : server.game.world.player(user)["mails"])
            if (mail["mail_id"] != "welcome") EXPECT_TRUE(texts.insert(mail["txt"].dump() + mail["ts"].dump()).second);
        return texts.size();
    }
    // What waits in the save is as an older game has written it.
    void ForgetIds(const std::string& user) {
        eng::Store store;
        ASSERT_TRUE(store.open(folder.path + '/' + user + "/Q7DBFILEV1"));
        const int key = store.greatestKey("Mail_DB");
        auto mails = eng::parseJson(store.read("Mail_DB", key).value_or(""));
        ASSERT_EQ(mails["Letters"].size(), 1u);
        EXPECT_EQ(mails["Letters"][0].erase("Id"), 1u);
        ASSERT_TRUE(store.write(std::vector<eng::Store::Write>{{"Mail_DB", key, mails.dump()}}));
    }
    std::string IdOf(const std::string& title) {
        for (const auto& mail : MailManager::Ins().GetUnexpiredMails())
            if (mail.cap == title) return mail.unique_id;
        return "";
    }
};

constexpr const char* gold = R"([{"item_id":100001,"item_num":300},{"item_id":100001,"item_num":200}])";

}

TEST_F(People, AClaimPaysOnceHoweverItGoes) {
    Play("ada", [&] {  // the answer is lost, and the game ends
        Send("ada", gold);
        server.spoil = [&](const std::string& path, server::Answer& answer) {
            if (path != "/api/mail/award") return;
            answer.status = 500;
            server.gone = true;
        };
        const std::string id = IdOf("Hello");
        eng::Scope asking;
        bool isAnswered = false;
        asking.start([](std::string id, bool& isAnswered) -> eng::Task<> {
            isAnswered = !(co_await MailManager::Ins().AwardMail(id)).has_value();
        }(id, isAnswered));
        EXPECT_TRUE(app->stepUntil([&] { return isAnswered; }));
        SimDataManager::Ins().Add(ItemId::Diamond, 1, {});
        EXPECT_FALSE(Wait(MailManager::Ins().AwardMail(id))) << "still no network";
        Pass(2);
        EXPECT_EQ(Count(ItemId::Gold), 1000);
    });
    server.gone = false;
    server.spoil = {};
    Play("ada", [&] {
        EXPECT_EQ(Count(ItemId::Gold), 1500) << "the list tells that the mail is claimed";
        const auto again = Wait(MailManager::Ins().AwardMail(IdOf("Hello")));
        EXPECT_EQ(again->fail_reason, MailManager::Claimed);
        Pass(2);
    });
    Play("ada", [] { EXPECT_EQ(Count(ItemId::Gold), 1500); });
}

// The game dies between the claim and its answer, and the mail's last day passes before the next start.
TEST_F(People, AClaimWhoseMailRanOutSinceStillPays) {
    Play("ada", [&] {
        Send("ada", gold);
        server.spoil = [&](const std::string& path, server::Answer& answer) {
            if (path == "/api/mail/award") answer.status = 500, server.gone = true;
        };
        app->tasks.start(
            [](std::string id) -> eng::Task<> { co_await MailManager::Ins().AwardMail(id); }(IdOf("Hello")));
        EXPECT_TRUE(app->stepUntil([&] { return server.gone; }));
    });
    server.gone = false;
    server.spoil = {};
    now += 8 * 86400;
    for (int start = 0; start < 2; start++)
        Play("ada", [&] {
            EXPECT_EQ(Count(ItemId::Gold), 1500);
            EXPECT_EQ(IdOf("Hello"), "") << "nobody sees it any more";
            EXPECT_TRUE(Tessel::LocalDataManager::Ins().GetData<MailData>().Claims->empty());
            Pass(2);
        });
}

TEST_F(People, TwoQuickClaimsPayOnce) {
    Play("ada", [&] {
        Send("ada", gold);
        auto& mails = MailManager::Ins();
        ItemCounts goods;
        goods[ItemId::Diamond] = 7;
        const auto before = mails.GetUnexpiredMails().size();
        mails.CreateLocalMailFromID(3101, goods, {"4"});
        EXPECT_EQ(mails.GetUnexpiredMails().size(), before) << "it comes with the next refresh";
        Refresh();
        EXPECT_EQ(mails.GetUnexpiredMails().size(), before + 1);
        for (const auto& mail : mails.GetUnexpiredMails()) {
            eng::Scope first;
            first.start(
                [](std::string id) -> eng::Task<> { co_await MailManager::Ins().AwardMail(id); }(mail.unique_id));
            Wait(mails.AwardMail(mail.unique_id));
        }
        Pass(2);
        EXPECT_EQ(Count(ItemId::Gold), 1500);
        EXPECT_EQ(Count(ItemId::Diamond), 107);
    });
}

TEST_F(People, ALetterCannotKeepTheGameBusyForEver) {
    for (const char* goods : {"105101", "501001"})
        Play(goods, [&] {
            Send(goods, fmt::format(R"([{{"item_id":{},"item_num":2000000000}}])", goods));
            EXPECT_EQ(Wait(MailManager::Ins().AwardMail(IdOf("Hello")))->fail_reason, MailManager::Unknown);
        });
}

TEST_F(People, MailsSpeakThePlayersLanguage) {
    Play("ben", [] {});
    Play("ada", [&] {
        const std::string ben = server.game.world.player("ben")["frid"];
        MailManager::Ins().CreateOnlineMailFromID(ben, 4001, {}, {"a|b<br>{0}", "14"});
        Pass(1);
    });
    Play("ben", [&] {
        MailManager::Ins().CreateLocalMailFromID(3101, {}, {"4"});
        Refresh();
        const auto texts = [] {
            std::string all;
            for (const auto& mail : MailManager::Ins().GetUnexpiredMails()) all += mail.cap + ": " + mail.txt + "\n";
            return all;
        };
        EXPECT_NE(texts().find("a|b<br>{0} and your heroes kept Big Bernard busy up to stage 14."), std::string::npos)
            << texts();
        EXPECT_NE(texts().find("You are number 4 of"), std::string::npos) << texts();
        MainGame::SettingManager::Ins().SetLanguageType(Tessel::LanguageEnum::Vietnamese);
        Tessel::SceneManager::Ins().ReloadScene();
        Pass(3);
        EXPECT_NE(texts().find("Chào mừng đến khu vườn"), std::string::npos) << texts();
    });
}

// The newest letters come last, below many that he has read.
TEST_F(People, TheMailboxOpensWhereALetterCalls) {
    Play("ada", [&] {
        constexpr int read = 9;
        for (int i = 0; i <= read; i++) Send("ada", "[]");
        for (const auto& letter : MailManager::Ins().GetUnexpiredMails() | std::views::take(read))
            MailManager::Ins().AddSeenMail(letter.unique_id);
        Tessel::UIManager::Ins().ShowWindow<MailListPresenter>();
        Pass(1);
        auto& letters = eng::ins<eng::Play>().get("MailList/ActMain/paper/list_mail");
        auto* newest = dynamic_cast<eng::ui::List&>(letters).item(read);
        EXPECT_TRUE(newest && eng::ui::inSight(*newest).height > 100);
    });
}

TEST_F(People, BecomeFriendsAndSeeEachOthersHeroes) {
    std::string ada, ben;
    const auto save = [&] { Pass(20); };
    Play("ada", [&] {
        ada = FriendManager::Ins().Self().Id;
        save();
    });
    Play("ben", [&] {
        auto& friends = FriendManager::Ins();
        ben = friends.Self().Id;
        const auto found = Wait(friends.FindFriend(ada));
        ASSERT_TRUE(found);
        EXPECT_EQ(found->DressHeros.size(), 4u);
        EXPECT_EQ(Wait(friends.AddFriend(ada)), Reply::Yes);
        save();
    });
    Play("ada", [&] {
        auto& friends = FriendManager::Ins();
        ASSERT_EQ(friends.GetPetitions().size(), 4u) << "three neighbours ask, too";
        EXPECT_EQ(Wait(friends.HandlePetition(friends.GetPetitions().back(), true)), Reply::Yes);
        ASSERT_TRUE(friends.GetFriendWithId(ben));
        EXPECT_EQ(friends.GetFriendWithId(ben)->DressHeros.size(), 4u);
        EXPECT_EQ(Wait(friends.AddFriend("48215")), Reply::Yes);
        EXPECT_TRUE(Wait(friends.RefreshFriends()));
        EXPECT_TRUE(friends.GetFriendWithId("48215")) << "neighbours say yes at once";
    });
}

// Somebody else's game may have sent anything.
TEST_F(People, StrangersAreReadWithCare) {
    Play("ada", [&] {
        const auto read = [](const std::string& name, const std::string& heroes) {
            return Convert2Friend({.name = name,
                                   .icon = -5,
                                   .frame = 0,
                                   .lv = 0,
                                   .frid = "1",
                                   .friend_db = R"({"Data":{"DressHeros":)" + heroes + "}}",
                                   .v = "x.y"});
        };
        const auto friendly = read("Rose", R"([{"Cid":999999,"Lv":3},{"Cid":501001,"Lv":9}])");
        EXPECT_EQ(GetHeroCidAndLvList(friendly), (std::vector{501001, 9}));
        EXPECT_EQ(read(std::string(200, 'w') + "\n", "[]").Nickname.size(), 12 + std::string("…").size());
        const auto complaints = eng::logged(eng::Level::Error).size();
        EXPECT_TRUE(read("Rose", "null").DressHeros.empty());
        EXPECT_EQ(eng::logged(eng::Level::Error).size(), complaints) << "who has no heroes is no mistake";
        EXPECT_EQ(ShownName("a\nb\xFF"), "a b\xEF\xBF\xBD");

        auto& friends = FriendManager::Ins();
        const std::string own = friends.Self().V, major = own.substr(0, own.find('.', own.find('.') + 1));
        std::vector<Friend> all;
        for (const auto& version : {major + ".1", std::string("99.0.1"), std::string("x"), major + ".3"})
            all.push_back({.Id = version, .Nickname = "", .DressHeros = {}, .V = version});
        std::string order;
        for (const auto& each : friends.SortByVersion(all)) order += each.V + " ";
        EXPECT_EQ(order, major + ".3 " + major + ".1 99.0.1 x ");
    });
}

TEST_F(People, TicketsThatRanOverComeByMail) {
    Play("ada", [&] {
        SimDataManager::Ins().Spend(ItemId::Ticket, 10, "test");
        Pass(3);
        EXPECT_EQ(IdOf("It rained tickets"), "");
        Tessel::LocalDataManager::Ins().CheckSave();
    });
    now += 31 * 600;
    Play("ada", [&] {
        EXPECT_EQ(Count(ItemId::Ticket), 30);
        Wait(MailManager::Ins().AwardMail(IdOf("It rained tickets")));
        Pass(1);
        EXPECT_EQ(Count(ItemId::Ticket), 35);
        Tessel::LocalDataManager::Ins().CheckSave();
    });
    now += 31 * 600;
    Play("ada", [&] { EXPECT_EQ(MailManager::Ins().GetUnexpiredMails().size(), 2u) << "he still has plenty"; });
}

TEST_F(People, WhatTheServerHasNotHeardWaitsInTheSave) {
    Play("ben", [] {});
    const std::string ben = server.game.world.player("ben")["frid"];
    Play("ada", [&] {
        auto& arena = ArenaManager::Ins();
        ASSERT_TRUE(Wait(arena.Prepare()));
        server.gone = true;
        arena.EndBattle(5000, 180, true);
        int told = 0;
        Tessel::Prompts::Ins().ShowTip = [&](const std::string&) { told++; };
        MailManager::Ins().CreateOnlineMailFromID(ben, 4001, {}, {"Ada", "14"});
        Pass(10);
        EXPECT_EQ(told, 1);
        Tessel::SceneManager::Ins().ReloadScene();
        Pass(10);
        EXPECT_EQ(told, 1) << "nobody has written anything since";
    });
    server.gone = false;
    for (int i = 0; i < 2; i++) Play("ada", [] { EXPECT_EQ(ArenaManager::Ins().Data.MaxDamageWeekly, 5000); });
    Play("ben", [] {
        const auto mails = MailManager::Ins().GetUnexpiredMails();
        EXPECT_EQ(std::ranges::count_if(mails, [](const auto& mail) { return mail.txt.starts_with("Ada and"); }), 1);
    });
}

// A letter and the points of a night wait for the server. The game is killed at each moment from their making until
// the answer is in the save, and the network does what it likes. What happened together is saved together, or not at
// all.
TEST_F(People, WhatIsSentCountsOnceWhereverTheGameDies) {
    Play("ben", [] {});
    const std::string ben = server.game.world.player("ben")["frid"], group = "1-1";
    const auto lose = [](const std::string& path, server::Answer& answer) {
        if (path == "/api/mail/send_local_mail" || path == "/api/dkRank/upd") answer.status = 500;
    };
    const std::function<void()> troubles[]{[] {},
                                           [&] {
                                               server.game.order("slow", {{"seconds", "0.6"}});
                                           },
                                           [&] { server.spoil = lose; }, [&] { server.gone = true; }};
    int written = 0;
    for (const auto& begin : troubles)
        for (int frames = 0; frames < 10; frames++) {
            now += 60;
            Play("ada", [&] {
                begin();
                auto& night = ActiveDevilManager::Ins();
                night.Data.GroupID = group;
                night.EndBattle(1);
                MailManager::Ins().CreateOnlineMailFromID(ben, 4001, {}, {"Ada", std::to_string(++written)});
                SimDataManager::Ins().Add(ItemId::Gold, 1, {});
                for (int frame = 0; frame < frames; frame++) app->step(.25f);
            });
            server.game.order("well", {});
            server.gone = false;
            if (frames % 2) server.spoil = {};  // or it is lost at the next start, too
        }
    server.spoil = {};
    int saved = 0;
    Play("ada", [&] { saved = Count(ItemId::Gold) - 1000; });
    EXPECT_GT(saved, written / 2);
    EXPECT_EQ(LettersOf("ben"), std::size_t(saved));
    EXPECT_EQ(server.game.world.document("ranks")[group]["ada"]["rank_value"], saved);
}

// A letter waits in the save of a game that gave them no ids, or the server does not know ids. Its answer is lost.
TEST_F(People, ALetterBetweenOldAndNewArrivesOnce) {
    Play("ben", [] {});
    const std::string ben = server.game.world.player("ben")["frid"];
    for (const bool isOldServer : {false, true}) {
        SCOPED_TRACE(isOldServer);
        const auto before = LettersOf("ben");
        if (isOldServer) server.game.order("config", {{"once", "false"}});
        Play("ada", [&] {
            server.gone = true;
            MailManager::Ins().CreateOnlineMailFromID(ben, 4001, {}, {"Ada", "14"});
            Pass(2);
        });
        server.gone = false;
        ForgetIds("ada");
        server.spoil = [&](const std::string& path, server::Answer& answer) {
            if (path == "/api/mail/send_local_mail") answer.status = 500;
        };
        Play("ada", [&] { Pass(2); });
        server.spoil = {};
        if (isOldServer) server.game.world.player("ada").erase("answers");
        now += 60;
        for (int start = 0; start < 2; start++) Play("ada", [] {});
        EXPECT_EQ(LettersOf("ben"), before + 1);
    }
}

TEST_F(People, AWrongClockThrowsNoMailAway) {
    ItemCounts goods;
    goods[ItemId::Diamond] = 7;
    Play("ada", [&] {
        MailManager::Ins().CreateLocalMailFromID(3101, goods, {"4"});
        Tessel::LocalDataManager::Ins().CheckSave();
    });
    now += 365 * 86400;
    server.spoil = [](const std::string& path, server::Answer& answer) {
        if (path == "/api/data/time") answer.body = "late";
    };
    Play("ada", [this] { Refresh(); });
    now -= 365 * 86400;
    server.spoil = {};
    Play("ada", [] { EXPECT_EQ(MailManager::Ins().GetUnexpiredMails().size(), 2u) << "the welcome, and his"; });
}
