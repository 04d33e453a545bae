#include "data/LocalServer.h"
#include "data/services/FeedbackService.h"
#include "data/services/FriendService.h"
#include "data/services/MailService.h"
#include "data/services/PvPService.h"
#include "data/services/RankServices.h"
#include "engine/codec.h"

#include <fstream>

using namespace Main::Module::Services;
using Tessel::Service::ServerException;

namespace {

// Game and server each count for themselves, so both are held against what was written down.
TEST_F(ServedGame, SignsAndEncryptsAsTheServerDoes) {
    const std::string sign = "ccd6ec408071984908a51278ec7ee100";
    EXPECT_EQ(Tessel::Service::SignUtils::GetSign({{"v", "1.0.5"}, {"group", "g1"}, {"uid", "1001"}}), sign);
    EXPECT_EQ(server::signature({{"v", "1.0.5"}, {"group", "g1"}, {"uid", "1001"}}, "bramble_dev"), sign);

    const std::string packed =
        "0SZdJO8Hu3vsN+q8Q8ru8uigSYf3FiuaewERzA5YG40suI2oJmzYyERYip/r0ROsVhCpzIlshmLIP5Fyd7yfTw==";
    const std::string save = R"({"uid":"1001","data":{"Level_DB":"{}"}})";
    EXPECT_EQ(server::unpack(packed, LocalServer::cipherKey), save);
    const auto secret = eng::unbase64(packed);
    ASSERT_TRUE(secret);
    const auto zipped = eng::unaes(*secret, LocalServer::cipherKey);
    ASSERT_TRUE(zipped);
    EXPECT_EQ(eng::gunzip(*zipped), save);
}

struct Asking : Tessel::Service::ServiceBase {
    using ServiceBase::Get, ServiceBase::Post;
};

TEST(ServiceBase, TellsAnswersApart) {
    struct Case {
        eng::Reply reply;
        std::string expected;
        int attempts;
    };
    for (const Case& c : std::initializer_list<Case>{
             {{.status = 200, .body = R"({"status":"success","data":{}})"}, "{}", 1},
             {{.status = 200, .body = R"({"status":"success","data":{"a":[1, 2.5]}})"}, R"({"a":[1,2.5]})", 1},
             {{.status = 200, .body = R"({"status":"fail","data":{"error_code":20005,"error":"x"}})"}, "20005 x", 1},
             {{.status = 200, .body = R"({"status":"Success","data":{}})"},
              R"([ServerError]: {"status":"Success","data":{}})",
              1},
             {{.status = 200, .body = R"({"status":"fail","data":{"error":"x"}})"}, "[NetworkError]", 1},
             {{.status = 200, .body = "<html>"}, "[NetworkError]", 1},
             {{.status = 500, .body = R"({"status":"success","data":{}})"}, "[NetworkError]: HTTP status 500", 1},
             {{.error = eng::NetError::NoConnection, .text = "refused"}, "[NetworkError]: refused", 4},
             {{.error = eng::NetError::Timeout, .text = "late"}, "[NetworkError]: late", 1},
         }) {
        int attempts = 0;
        eng::App app({.scene = "", .server = [&](const eng::Request&) {
                          ++attempts;
                          return c.reply;
                      }});
        std::string outcome;
        const auto ask = [](std::string& outcome) -> eng::Task<> {
            try {
                outcome = co_await Asking().Post("/a");
            } catch (const ServerException& refused) {
                outcome = std::to_string(refused.ErrorCode) + ' ' + refused.ErrorMsg;
            } catch (const std::exception& failure) {
                outcome = failure.what();
            }
        };
        app.tasks.start(ask(outcome));
        EXPECT_TRUE(app.stepUntil([&] { return !outcome.empty(); }));
        EXPECT_TRUE(outcome.starts_with(c.expected)) << outcome;
        EXPECT_EQ(attempts, c.attempts) << c.expected;
    }
}

TEST_F(ServedGame, FriendsFindEachOther) {
    auto& friends = FriendService::Ins();
    const auto idOf = [&](const std::string& uid) { return server.game.world.player(uid)["frid"].get<std::string>(); };
    const std::string ada = idOf("ada"), bo = idOf("bo");
    server.game.world.save("ada")["blocks"]["Self_DB"] = R"({"Data":{"Nickname":"Ada","Level":7,"DressHeros":[]}})";

    wait(friends.AddFriend(bo));
    const auto refusal = [&](std::string id) {
        try {
            wait(friends.AddFriend(id));
        } catch (const ServerException& no) {
            return no.ErrorCode;
        }
        return 0;
    };
    EXPECT_EQ(refusal(bo), 40005);  // asked already
    EXPECT_EQ(refusal("7"), 40001);

    play("bo");
    EXPECT_TRUE(wait(friends.GetFriends()).NewApplication);
    const auto petitions = wait(friends.GetPetitions());
    ASSERT_TRUE(petitions);
    ASSERT_EQ(petitions->size(), 1u);
    EXPECT_EQ(petitions->front().name, "Ada");
    EXPECT_EQ(petitions->front().lv, 7);
    EXPECT_EQ(wait(friends.BatchHandle(FriendService::Handle::Accept)).friend_list.size(), 1u);

    play("ada");
    EXPECT_EQ(wait(friends.GetFriends()).List->front().frid, bo);
    wait(friends.DelFriend(bo));
    EXPECT_TRUE(wait(friends.GetFriends()).List->empty());

    server.gone = true;
    const auto failed = wait(friends.GetFriends());
    EXPECT_FALSE(failed.List);
    EXPECT_FALSE(failed.NewApplication);
}

TEST_F(ServedGame, AMailIsClaimedOnce) {
    auto& mails = MailService::Ins();
    const std::string bo = server.game.world.player("bo")["frid"];
    const int now = int(eng::ins<eng::Time>().utc());
    EXPECT_TRUE(wait(mails.SendLocalMail(bo, {now, now + 60, "Title", "Ünïcode & more", {{100002, 5}}, true}, "1")));
    EXPECT_FALSE(wait(mails.SendLocalMail("nobody", {now, now + 60, "", "", {}, true}, "2")));

    play("bo");
    const auto box = wait(mails.GetMails("en"));
    ASSERT_TRUE(box);
    ASSERT_EQ(box->size(), 1u);
    const Mail& mail = box->front();
    EXPECT_EQ(mail.txt, "Ünïcode & more");
    EXPECT_EQ(mail.items.front().item_id, 100002);
    const auto claim = [&] { return wait(mails.AwardMail({mail.unique_id, "other"})).value(); };
    const auto first = claim(), second = claim();
    EXPECT_TRUE(first[0].status);
    EXPECT_FALSE(first[1].status);
    EXPECT_EQ(first[1].fail_reason, 104);
    EXPECT_FALSE(second[0].status);

    server.game.order("clock", {{"seconds", "61"}});
    EXPECT_EQ(wait(mails.GetMails("en"))->size(), 1u) << "the game may not have heard that it is claimed";
    server.game.order("clock", {{"seconds", std::to_string(30 * 24 * 3600)}});
    EXPECT_TRUE(wait(mails.GetMails("en"))->empty());
    server.gone = true;
    EXPECT_FALSE(wait(mails.GetMails("en")));
}

TEST_F(ServedGame, ArenaKeepsTheBestAndSettlesEachWeekAndSeasonOnce) {
    constexpr int week = 7 * 24 * 3600;
    const auto wait7 = [this](int weeks) { server.game.order("clock", {{"seconds", std::to_string(weeks * week)}}); };
    auto& arena = ArenaService::Ins();
    wait7(2);  // the second week of a season
    const auto season = wait(arena.InitSeason());
    ASSERT_TRUE(season);
    EXPECT_EQ(season->rank_group_config.size(), season->arena_level.size());
    EXPECT_FALSE(season->on_season);
    const auto group = wait(arena.GetGroup());
    ASSERT_TRUE(group.Data);
    EXPECT_EQ(group.RankValue, 0);
    const std::string id = group.Data->group;
    const std::int64_t huge = 5'000'000'000;
    EXPECT_EQ(wait(arena.UpdGroup(id, "Ada", 1, 2, huge, 10)), huge);
    EXPECT_EQ(wait(arena.UpdGroup(id, "Ada", 1, 2, 7, 11)), huge);
    const auto board = wait(arena.GetRankList(id));
    ASSERT_TRUE(board);
    EXPECT_EQ(board->rank, 1);
    EXPECT_EQ(board->rank_list.front().name, "Ada");
    EXPECT_THROW(wait(arena.GetRankList("")), ServerException);
    EXPECT_TRUE(wait(arena.InitSeason())->on_season);

    const auto mails = [this] { return *wait(MailService::Ins().GetMails("en")); };
    EXPECT_TRUE(mails().empty());
    wait7(1);
    ASSERT_EQ(mails().size(), 2u);
    EXPECT_EQ(mails().front().items.front().item_num, 100);  // for the first of the lowest group
    EXPECT_EQ(mails().back().items.front().item_num, 50);    // who rises by that
    const auto next = wait(arena.GetGroup());
    EXPECT_EQ(next.Data->old_group, id);
    EXPECT_EQ(next.Data->rank_group, 2);
    EXPECT_FALSE(next.Data->on_rank);

    wait7(9);  // two seasons later: what he has missed is not his, the season in which he fought is
    EXPECT_EQ(wait(arena.GetGroup()).Data->rank_group, 1);
    EXPECT_FALSE(wait(arena.InitSeason())->on_season);
    ASSERT_EQ(mails().size(), 1u);  // the old one is no longer valid
    EXPECT_EQ(mails().front().items.front().item_num, 200);

    server.game.order("refuse", {{"code", "20009"}});
    EXPECT_THROW(wait(arena.InitSeason()), ServerException);
    EXPECT_FALSE(wait(arena.GetGroup()).Data);
    EXPECT_THROW(wait(arena.UpdGroup(id, "Ada", 1, 2, 9, 12)), ServerException);
    server.gone = true;
    EXPECT_EQ(wait(arena.UpdGroup(id, "Ada", 1, 2, 9, 12)), 0);
}

TEST_F(ServedGame, BossPointsAddUpOncePerRun) {
    auto& boss = CrusadeService::Ins();
    const auto group = wait(boss.GetGroup("12", 15));
    ASSERT_TRUE(group);
    EXPECT_EQ(group->group_level, 2);
    const auto add = [&](std::int64_t points, std::int64_t time) {
        return wait(boss.UpdGroup(group->group, "12", "Ada", 0, 0, points, time));
    };
    EXPECT_EQ(add(3'000'000'000, 1).Total, 3'000'000'000);
    EXPECT_EQ(add(3'000'000'000, 1).Total, 3'000'000'000);  // the same run, sent again
    EXPECT_EQ(add(1, 2).Total, 3'000'000'001);
    EXPECT_EQ(add(0, 3).Rank, 1);
    EXPECT_EQ(wait(boss.GetRankList(group->group, "12"))->group_level, 2);
}

TEST_F(ServedGame, DuelsMeetTheNearestSnapshot) {
    auto& duels = PvPService::Ins();
    const auto match = [&](const char* id) { return wait(duels.Matching(id, 0, 1, 100, 3, 1, 0.8f, 1.2f)); };
    EXPECT_FALSE(match("m1"));
    for (const auto& [uid, power] : {std::pair{"bo", 500}, {"cy", 110}, {"di", 900}}) {
        play(uid);
        wait(duels.UploadWaveResult("theirs", 1, false, 3, 4, uid, 5, 6, 1, power, "snapshot"));
    }
    play("ada");
    const auto opponent = match("m1");
    ASSERT_TRUE(opponent);
    EXPECT_EQ(opponent->uname, "cy");
    EXPECT_EQ(opponent->attrs, "snapshot");
}

TEST_F(ServedGame, FeedbackMayLeaveOutTheAddress) {
    wait(FeedbackService::Ins().Report("More snails!", std::nullopt));
    std::ifstream in(folder.path + "/server/feedback.txt");
    const std::string text(std::istreambuf_iterator<char>(in), {});
    EXPECT_NE(text.find(R"("connect_us":"More snails!")"), std::string::npos) << text;
    EXPECT_EQ(text.find("connect_email"), std::string::npos);
}

// The cloud save as the game's requests reach it.
TEST_F(ServedGame, ASaveBelongsToTheDeviceThatLoadedItLast) {
    const auto ask = [&](eng::Request request) {
        request.url = "http://game/api/data/" + request.url;
        return server::Json::parse(wait(eng::send(std::move(request))).body);
    };
    const auto save = [&](const char* device, const char* level) {
        const server::Json body{
            {"uid", "ada"}, {"v", "1"}, {"dev", device}, {"ts", 1}, {"data", {{"Level_DB", level}}}};
        return ask({.url = "saveData", .method = "POST", .body = server::pack(body.dump(), LocalServer::cipherKey)});
    };
    const auto load = [&](const char* device) {
        return ask({.url = std::string("loadData?uid=ada&v=1&ts=1&dev=") + device});
    };
    EXPECT_EQ(load("old")["code"], 1001);
    EXPECT_EQ(save("old", "{\"Ver\":1}")["code"], 0);
    const auto loaded = load("new");
    EXPECT_EQ(loaded["code"], 0);
    const auto snapshot =
        server::Json::parse(server::unpack(loaded["data"].get<std::string>(), LocalServer::cipherKey).value());
    EXPECT_EQ(snapshot["data"]["Level_DB"], "{\"Ver\":1}");
    EXPECT_EQ(snapshot["currTS"].get<std::int64_t>() / 1000, eng::ins<eng::Time>().utc());
    EXPECT_EQ(save("old", "{}")["code"], 1002);
    server.game.order("resave", {{"names", "Level_DB,Items_DB"}});
    const auto again = save("new", "{\"Ver\":2}");
    EXPECT_EQ(again["code"], 1004);
    EXPECT_EQ(again["data"], R"({"db_name":["Level_DB","Items_DB"]})");
    EXPECT_EQ(server.game.order("block", {{"uid", "ada"}, {"name", "Level_DB"}}), "{\"Ver\":2}");
    EXPECT_EQ(ask({.url = "saveData", .method = "POST", .body = "nonsense"})["code"], 400);
    EXPECT_EQ(ask({.url = "deleteData?uid=ada&v=1"})["code"], 0);
    EXPECT_EQ(load("new")["code"], 1001);
}

}
