#pragma once

#include "data/HotFixManager.h"
#include "engine/http.h"
#include "engine/play/test.h"
#include "framework/GameFacade.h"
#include "server/GameServer.h"
#include "TestFolder.h"

// The game's server, answering inside the test's process by the game's own clock.
class LocalServer {
public:
    static constexpr const char* cipherKey = "5B0C7E21F94A4D3E8A6617C2D09BF358";

    explicit LocalServer(const std::string& folder) : game(folder, {"bramble_dev", cipherKey}) {
        game.world.clock = [] { return eng::ins<eng::Time>().utcMs(); };
    }

    eng::Reply operator()(const eng::Request& request) {
        if (gone) return {.error = eng::NetError::NoConnection, .text = "refused"};
        const std::string path = eng::urlPath(request.url);
        server::Question question{
            request.form.empty() ? request.method : "POST", path, {}, request.body, "http://game"};
        const auto query = request.url.find('?');
        if (query != std::string::npos) readQuery(request.url.substr(query + 1), question.params);
        for (const auto& [name, value] : request.form) question.params[name] = value;
        asked.push_back(path);
        server::Answer answer = game.answer(question);
        if (spoil) spoil(path, answer);
        return {.status = answer.status, .body = answer.body, .delay = answer.delay};
    }

    server::GameServer game;
    bool gone{};
    std::function<void(const std::string& path, server::Answer&)> spoil;  // changes answers on their way
    std::vector<std::string> asked;                                       // paths, in order

private:
    static void readQuery(const std::string& query, server::Params& params) {
        std::istringstream parts(query);
        for (std::string part; std::getline(parts, part, '&');) {
            const auto equals = part.find('=');
            params[part.substr(0, equals)] = decoded(part.substr(equals + 1));
        }
    }
    static std::string decoded(const std::string& text) {
        std::string out;
        for (std::size_t i = 0; i < text.size(); ++i) {
            if (text[i] != '%') {
                out += text[i];
                continue;
            }
            out += char(std::stoi(text.substr(i + 1, 2), nullptr, 16));
            i += 2;
        }
        return out;
    }
};

// A game that talks to a server of its own, in a fresh folder.
struct ServedGame : testing::Test {
    TestFolder folder;
    LocalServer server{folder.path + "/server"};
    eng::App app{setup()};

    ServedGame() {
        for (const char* first : {"neighbours", "welcome"}) server.game.world.content.erase(first);  // nobody but us
        play("ada");
    }

    eng::Setup setup() {
        return {.data = folder.path + "/data",
                .prefs = folder.path + "/prefs.json",
                .scene = "",
                .utc = 1'800'000'000,
                .server = [this](const eng::Request& request) { return server(request); }};
    }

    static void play(const std::string& uid) {
        auto& game = Tessel::GameFacade::Ins();
        game.UID = uid;
        game.Settings.QA.Host = "http://game";
        game.DevID = "phone of " + uid;
        game.Settings.AppVer = "3.2.0";
    }

    // What a request gives; its failure is thrown.
    template <class T> T wait(eng::Task<T> task) {
        std::optional<T> result;
        std::exception_ptr failure;
        const auto keep = [](eng::Task<T> task, auto& result, auto& failure) -> eng::Task<> {
            try {
                result = co_await std::move(task);
            } catch (...) {
                failure = std::current_exception();
            }
        };
        eng::Scope scope;
        scope.start(keep(std::move(task), result, failure));
        EXPECT_TRUE(app.stepUntil([&] { return result || failure; }));
        if (failure) std::rethrow_exception(failure);
        return std::move(result).value();
    }
    void wait(eng::Task<> task) {
        const auto done = [](eng::Task<> task) -> eng::Task<bool> {
            co_await std::move(task);
            co_return true;
        };
        wait(done(std::move(task)));
    }
};
