#include "engine/http.h"

#include "engine/play/test.h"

#include <arpa/inet.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace eng;
using namespace std::chrono_literals;

namespace {

// A server that treats each connection as the test says: it gets the request's text and writes what it likes.
class LocalServer {
public:
    using Treat = std::function<void(const std::string& request, int connection)>;

    explicit LocalServer(Treat treat) : treat_(std::move(treat)), listener_(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
        port_ = ntohs(address.sin_port);
        listen(listener_, 8);
        thread_ = std::thread([this] { run(); });
    }
    ~LocalServer() {
        shutdown(listener_, SHUT_RDWR);
        thread_.join();
        close(listener_);
    }

    std::string url(const std::string& path = "/") const { return "http://127.0.0.1:" + std::to_string(port_) + path; }

private:
    void run() {
        for (;;) {
            const int connection = accept(listener_, nullptr, nullptr);
            if (connection < 0) return;
            treat_(read(connection), connection);
            close(connection);
        }
    }
    static std::string read(int connection) {
        std::string text;
        std::size_t whole = std::string::npos;
        while (text.size() < whole) {
            char piece[4096];
            const auto size = recv(connection, piece, sizeof piece, 0);
            if (size <= 0) break;
            text.append(piece, size);
            const auto head = text.find("\r\n\r\n"), length = text.find("Content-Length: ");
            if (head == std::string::npos) continue;
            whole = head + 4 + (length < head ? std::stoul(text.substr(length + 16)) : 0);
        }
        return text;
    }

    Treat treat_;
    int listener_, port_{};
    std::thread thread_;
};

void say(int connection, const std::string& text) {
    [[maybe_unused]] const auto sent = ::send(connection, text.data(), text.size(), MSG_NOSIGNAL);
}

std::string reply(const std::string& body, const std::string& status = "200 OK") {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

Task<> keep(Task<Reply> task, std::optional<Reply>& reply) { reply = co_await std::move(task); }

struct HttpTest : testing::Test {
    App app{{.scene = ""}};

    Reply get(Request request) {
        std::optional<Reply> answer;
        app.tasks.start(keep(send(std::move(request)), answer));
        EXPECT_TRUE(app.stepUntil([&] { return answer.has_value(); }));
        return answer.value_or(Reply{});
    }
};

TEST_F(HttpTest, SendsAFormAndHearsTheAnswer) {
    std::string heard;
    LocalServer server([&](const std::string& request, int connection) {
        heard = request;
        say(connection, reply("done"));
    });
    const Reply answer = get({.url = server.url("/a?x=1"), .form = {{"name", "Ada & Bo"}, {"sign", "é"}}});
    EXPECT_TRUE(answer.ok());
    EXPECT_EQ(answer.body, "done");
    EXPECT_TRUE(heard.starts_with("POST /a?x=1 HTTP/1.1\r\n")) << heard;
    EXPECT_NE(heard.find("application/x-www-form-urlencoded\r\n"), std::string::npos);
    EXPECT_TRUE(heard.ends_with("\r\n\r\nname=Ada%20%26%20Bo&sign=%C3%A9")) << heard;
}

// What fails at the connection is repeated, but nothing arrives twice that may not.
TEST_F(HttpTest, RepeatsOnlyWhatIsSafe) {
    const LocalServer::Treat silent = [](const std::string&, int) { std::this_thread::sleep_for(150ms); };
    const LocalServer::Treat broken = [](const std::string&, int connection) {
        say(connection, "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly the beg");
    };
    const LocalServer::Treat failing = [](const std::string&, int connection) {
        say(connection, reply("oops", "500 Internal Server Error"));
    };
    struct Case {
        const char* name;
        LocalServer::Treat treat;
        std::string method;
        bool repeatable;
        NetError error;
        int status, repeated;
    };
    for (const Case& c : std::initializer_list<Case>{
             {"slow", silent, "GET", false, NetError::Timeout, 0, 2},
             {"slow POST", silent, "POST", false, NetError::Timeout, 0, 0},
             {"slow POST that may repeat", silent, "POST", true, NetError::Timeout, 0, 2},
             {"cut off", broken, "GET", false, NetError::CutOff, 200, 2},
             {"cut off POST", broken, "POST", false, NetError::CutOff, 200, 0},
             {"status 500", failing, "GET", false, NetError::None, 500, 0},
         }) {
        LocalServer server(c.treat);
        int repeated = 0;
        const Reply answer = get({.url = server.url(),
                                  .method = c.method,
                                  .timeout = 0.1f,
                                  .retries = 2,
                                  .pause = 0.5f,
                                  .repeatable = c.repeatable,
                                  .onRetry = [&](int attempt, const Reply&) { EXPECT_EQ(attempt, repeated++); }});
        EXPECT_EQ(answer.error, c.error) << c.name << ": " << answer.text;
        EXPECT_EQ(answer.status, c.status) << c.name;
        EXPECT_FALSE(answer.ok()) << c.name;
        EXPECT_EQ(repeated, c.repeated) << c.name;
    }
}

// Used connections may be dead without a word. A POST takes none of them: what is lost there might have been heard. All
// else loses one attempt, however many are left over.
TEST_F(HttpTest, GetsPastDeadConnections) {
    std::vector<int> open;
    const auto answerOnce = [&open](const std::string&, int connection) {
        open.push_back(dup(connection));
        say(connection, reply("fine"));
    };
    struct Case {
        const char* method;
        int repeated;
    };
    for (const Case& c : {Case{"POST", 0}, Case{"GET", 1}}) {
        LocalServer server(answerOnce);
        std::optional<Reply> first, second;
        for (auto* reply : {&first, &second}) app.tasks.start(keep(send({.url = server.url()}), *reply));
        EXPECT_TRUE(app.stepUntil([&] { return first && second; }));
        int repeated = 0;
        const Reply answer = get({.url = server.url(),
                                  .method = c.method,
                                  .timeout = 0.3f,
                                  .retries = 1,
                                  .pause = 0,
                                  .onRetry = [&](int, const Reply&) { ++repeated; }});
        EXPECT_TRUE(answer.ok()) << c.method << ": " << answer.text;
        EXPECT_EQ(repeated, c.repeated) << c.method;
    }
    for (const int connection : open) close(connection);
}

TEST_F(HttpTest, TellsARefusedConnectionFromAnUnknownHost) {
    int attempts = 1;
    const auto count = [&](int, const Reply&) { ++attempts; };
    const double before = ins<Time>().realNow;
    const Reply refused = get({.url = "http://127.0.0.1:1/", .method = "POST", .retries = 2, .onRetry = count});
    EXPECT_EQ(refused.error, NetError::NoConnection);
    EXPECT_EQ(attempts, 3);  // surely not sent, so a POST too
    EXPECT_NEAR(ins<Time>().realNow - before, 4, 0.2);
    for (const char* proxy : {"http_proxy", "all_proxy", "ALL_PROXY"}) unsetenv(proxy);  // it would look for the host
    EXPECT_EQ(get({.url = "http://no-such-host.invalid/", .retries = 0}).error, NetError::NoHost);
    EXPECT_EQ(get({.url = "file:///etc/hostname"}).error, NetError::Cancelled);
}

TEST_F(HttpTest, KeepsADownloadOnlyWhenItIsWhole) {
    const std::string file = testing::TempDir() + "download" + std::to_string(getpid());
    std::ofstream(file) << "old";
    const auto content = [&] {
        std::ifstream in(file);
        return std::string(std::istreambuf_iterator<char>(in), {});
    };
    {
        LocalServer stalls([](const std::string&, int connection) {
            say(connection, "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
            std::this_thread::sleep_for(500ms);
        });
        const Reply answer = get({.url = stalls.url(), .timeout = 0.2f, .retries = 0, .saveTo = file});
        EXPECT_EQ(answer.error, NetError::Timeout);
        EXPECT_EQ(content(), "old");
    }
    {
        LocalServer missing(
            [](const std::string&, int connection) { say(connection, reply("none", "404 Not Found")); });
        EXPECT_EQ(get({.url = missing.url(), .saveTo = file}).status, 404);
        EXPECT_EQ(content(), "old");
    }
    {
        // Slower than the time-out in all, but never silent for so long.
        LocalServer slow([](const std::string&, int connection) {
            say(connection, "HTTP/1.1 200 OK\r\nContent-Length: 8\r\n\r\n");
            for (int i = 0; i < 8; ++i) {
                say(connection, "x");
                std::this_thread::sleep_for(50ms);
            }
        });
        EXPECT_TRUE(get({.url = slow.url(), .timeout = 0.2f, .retries = 0, .saveTo = file}).ok());
        EXPECT_EQ(content(), "xxxxxxxx");
        EXPECT_TRUE(get({.url = slow.url(), .patience = 0.2f}).ok());
    }
    EXPECT_FALSE(std::filesystem::exists(file + ".part"));
    std::filesystem::remove(file);
}

TEST_F(HttpTest, RefusesAnEndlessAnswer) {
    int megabytes = 0;
    LocalServer server([&](const std::string&, int connection) {
        say(connection, "HTTP/1.1 200 OK\r\n\r\n");
        const std::string piece(1 << 20, 'x');
        for (int i = 0; i < megabytes; ++i) say(connection, piece);
    });
    const std::string file = testing::TempDir() + "endless" + std::to_string(getpid());
    for (const auto& [most, saveTo] : {std::pair{16, std::string()}, {64, file}}) {
        megabytes = most + 1;
        EXPECT_EQ(get({.url = server.url(), .saveTo = saveTo}).error, NetError::Cancelled) << saveTo;
    }
    EXPECT_FALSE(std::filesystem::exists(file) || std::filesystem::exists(file + ".part"));
}

TEST_F(HttpTest, ACancelDropsTheConnection) {
    LocalServer server([](const std::string&, int connection) { say(connection, reply("late")); });
    const std::size_t before = alive();
    std::optional<Reply> answer;
    {
        Scope scope;
        scope.start(keep(send({.url = server.url()}), answer));
    }
    app.step();
    EXPECT_FALSE(answer);
    EXPECT_EQ(alive(), before);
}

TEST_F(HttpTest, Pings) {
    LocalServer server([](const std::string&, int) {});
    std::optional<std::optional<Ping>> result;
    const auto measure = [](std::string host, auto& result) -> Task<> { result = co_await ping(host); };
    app.tasks.start(measure(server.url().substr(7, server.url().size() - 8), result));
    ASSERT_TRUE(app.stepUntil([&] { return result.has_value(); }));
    ASSERT_TRUE(*result);
    EXPECT_EQ((*result)->ip, "127.0.0.1");
    EXPECT_GE((*result)->ms, 0);
}

TEST(Http, KnowsThePathOfAnAddress) {
    EXPECT_EQ(urlPath("https://game/a/b?to=/c"), "/a/b");
    EXPECT_EQ(urlPath("bramble://open?to=/c"), "/");
    EXPECT_EQ(urlPath("bramble://open/spring#/c"), "/spring");
}

// Answers from inside the process cost game time alone, and as much as they say.
TEST(Http, AnswersInTheProcess) {
    App app({.scene = "", .server = [](const Request& request) {
                 return urlPath(request.url) == "/slow" ? Reply{.status = 200, .delay = 9}
                                                        : Reply{.status = 200, .body = query(request.form), .delay = 1};
             }});
    std::optional<Reply> quick, late;
    app.tasks.start(keep(send({.url = "https://game/quick?a", .form = {{"a", "1"}}}), quick));
    app.tasks.start(keep(send({.url = "https://game/slow", .retries = 0}), late));
    ASSERT_TRUE(app.stepUntil([&] { return quick && late; }));
    EXPECT_EQ(quick->body, "a=1");
    EXPECT_EQ(late->error, NetError::Timeout);
    EXPECT_NEAR(ins<Time>().realNow, 6, 0.1);
}

}
