#include "data/LocalServer.h"
#include "data/services/DeveloperService.h"
#include "data/services/MailService.h"

#include <csignal>
#include <curl/curl.h>
#include <sys/wait.h>
#include <unistd.h>

using Tessel::Service::OrderLocalServer;

namespace {

// The server as a program of its own, on a free port.
class ServerProgram {
public:
    explicit ServerProgram(const std::string& folder) {
        // It lies beside the tests.
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("gameserver");
        int pipes[2];
        if (pipe(pipes) != 0) throw std::runtime_error("no pipe");
        process_ = fork();
        if (process_ == 0) {
            dup2(pipes[1], STDOUT_FILENO);
            execl(program.c_str(), program.c_str(), "--port", "0", "--folder", folder.c_str(), nullptr);
            _exit(1);
        }
        close(pipes[1]);
        for (char c; read(pipes[0], &c, 1) == 1 && c != '\n';) address += c;
        close(pipes[0]);
    }
    ~ServerProgram() {
        kill(process_, SIGTERM);
        waitpid(process_, nullptr, 0);
    }
    ServerProgram(const ServerProgram&) = delete;
    std::string address;

private:
    pid_t process_;
};

// Two games side by side: nobody's letters, friends or saves are lost to the other's server.
TEST(GameServer, TwoShareAFolder) {
    TestFolder folder;
    eng::App app({.scene = ""});
    LocalServer one(folder.path), other(folder.path);
    const auto mail = [](LocalServer& server, const char* uid) {
        server.game.order("mail", {{"uid", uid}, {"items", "[]"}});
    };
    for (const char* uid : {"ada", "ben"}) mail(one, uid), mail(other, uid);
    LocalServer later(folder.path);
    for (const char* uid : {"ada", "ben"}) {
        const auto& player = later.game.world.player(uid);
        EXPECT_EQ(player["mails"].size(), 3u) << "with the welcome";
        EXPECT_EQ(later.game.world.uidOf(player["frid"]), uid);
    }
}

// A machine with a flat battery: the game would refuse its time, and nobody could play.
TEST(GameServer, GoesOnFromItsLastTimeWhereTheClockCannotBeRight) {
    constexpr std::int64_t in2001 = 978'307'200, in2027 = 1'800'000'000, in2035 = 2'050'000'000, in2255 = 9'000'000'000;
    TestFolder folder;
    eng::App app({.scene = ""});
    // The time when a letter arrives, a minute after the game was begun at this one.
    const auto playAt = [&](std::int64_t clock) {
        LocalServer server(folder.path);
        server.game.world.clock = [&] { return clock * 1000; };
        server.game.world.now();
        clock += 60;
        server.game.order("mail", {{"uid", "ada"}, {"items", "[]"}});
        return server.game.world.now();
    };
    std::ofstream(folder.path + "/in use").close();
    std::filesystem::last_write_time(folder.path + "/in use",
                                     {});  // such a clock has made this folder: it is from 2174
    EXPECT_EQ(playAt(in2001), 1'799'049'660) << "4 January 2027";
    EXPECT_EQ(playAt(in2255), 1'799'049'720);
    EXPECT_EQ(playAt(in2001), 1'799'049'780);
    EXPECT_EQ(playAt(in2035), in2035 + 60) << "it may be right";
    EXPECT_EQ(playAt(in2027), in2027 + 60) << "it was not, and is set now";
    EXPECT_NEAR(playAt(in2001), std::time(nullptr) + 60, 10) << "when the last letter was written";
}

// Whoever writes it with an editor or with echo ends the line, and the game would take that for another version.
TEST(GameServer, TellsTheNewestVersionWithoutTheEndOfItsLine) {
    TestFolder folder;
    eng::App app({.scene = ""});
    LocalServer server(folder.path);
    EXPECT_EQ(server({.url = "http://game/version.txt"}).status, 404);
    std::ofstream(folder.path + "/version.txt") << "3.2.0\n";
    EXPECT_EQ(server({.url = "http://game/version.txt"}).body, "3.2.0");
}

TEST(ServerProgram, ServesAndObeys) {
    TestFolder folder;
    ServerProgram program(folder.path);
    eng::App app({.data = folder.path, .prefs = folder.path + "/prefs.json", .scene = "", .utc = 1'800'000'000});
    auto& game = Tessel::GameFacade::Ins();
    game.Settings.QA.Host = program.address;
    game.UID = "ada";
    const auto order = [&](const char* command, eng::Form form = {}) {
        bool done = false;
        const auto obey = [](const char* command, eng::Form form, bool& done) -> eng::Task<> {
            co_await OrderLocalServer(command, std::move(form));
            done = true;
        };
        eng::Scope scope;
        scope.start(obey(command, std::move(form), done));
        app.stepUntil([&] { return done; }, 1);
        EXPECT_TRUE(done) << command;
    };
    const auto mails = [&] {
        int count = -2;
        const auto read = [](int& count) -> eng::Task<> {
            const auto mails = co_await Main::Module::Services::MailService::Ins().GetMails("en");
            count = mails ? int(mails->size()) : -1;
        };
        eng::Scope scope;
        scope.start(read(count));
        app.stepUntil([&] { return count != -2; }, 10);
        return count;
    };
    const auto now = [&] {
        std::int64_t seconds = 0;
        const auto read = [](std::string address, std::int64_t& seconds) -> eng::Task<> {
            const eng::Reply reply = co_await eng::send({.url = address + "/api/data/time"});
            seconds = server::Json::parse(reply.body)["data"]["ts"].get<std::int64_t>() / 1000;
        };
        eng::Scope scope;
        scope.start(read(program.address, seconds));
        app.stepUntil([&] { return seconds != 0; }, 1);
        return seconds;
    };
    EXPECT_EQ(mails(), 1);                          // the welcome
    EXPECT_EQ(now(), eng::ins<eng::Time>().utc());  // it goes by the clock of the device
    order("clock", {{"seconds", "3600"}});
    EXPECT_EQ(now(), eng::ins<eng::Time>().utc() + 3600);
    order("mail", {{"uid", "ada"}, {"cap", "Hello"}, {"txt", "More & more"}, {"items", "[]"}});
    EXPECT_EQ(mails(), 2);
    order("gone");
    EXPECT_EQ(mails(), -1);
    order("back");
    EXPECT_EQ(mails(), 2);
    order("garbage");
    EXPECT_EQ(mails(), -1);
    order("well");
    EXPECT_EQ(mails(), 2);
}

// A page in a browser on the same machine can reach it, and could take the game away from its player.
TEST(ServerProgram, AnswersNoPageInABrowser) {
    TestFolder folder;
    ServerProgram program(folder.path);
    const std::pair<const char*, long> askers[]{
        {"Origin: https://example.com", 403}, {"Sec-Fetch-Site: cross-site", 403}, {"Sec-Fetch-Site: none", 200}};
    for (const auto& [header, expected] : askers) {
        CURL* page = curl_easy_init();
        curl_slist* headers = curl_slist_append(nullptr, header);
        curl_easy_setopt(page, CURLOPT_URL, (program.address + "/api/data/time").c_str());
        curl_easy_setopt(page, CURLOPT_PROXY, "");  // none knows this machine's own address
        curl_easy_setopt(page, CURLOPT_HTTPHEADER, headers);
        curl_easy_setopt(
            page, CURLOPT_WRITEFUNCTION, +[](char*, std::size_t, std::size_t size, void*) { return size; });
        curl_easy_perform(page);
        long status{};
        curl_easy_getinfo(page, CURLINFO_RESPONSE_CODE, &status);
        EXPECT_EQ(status, expected) << header;
        curl_slist_free_all(headers);
        curl_easy_cleanup(page);
    }
}

}
