#include "server/GameServer.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <fstream>
#include <httplib.h>
#include <iostream>
#include <mutex>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

using server::Json;

constexpr const char* loopback = "127.0.0.1";
constexpr std::size_t largestBody = 64 << 20;
constexpr int silentSeconds = 2;  // then a connection is given up
constexpr int connections = 64;   // at once: slow ones keep nobody else waiting

// Two doors, both on this machine only: one for the game, and above it one for developers. "gone" closes the first.
class Doors {
public:
    explicit Doors(server::GameServer& game) : game_(game) {
        orders_.Get("/(\\w+)",
                    [this](const httplib::Request& request, httplib::Response& response) { obey(request, response); });
        guard(orders_);
    }

    // With port 0 it looks for two free ones, side by side. Returns the game's port, or 0.
    int bind(int port) {
        for (int tries = 0; tries < 100; ++tries) {
            open_ = newDoor();
            const int found = port ? port : open_->bind_to_any_port(loopback);
            if (port && !bind(*open_, port)) return 0;
            if (found > 0 && found < 65535 && bind(orders_, found + 1)) return port_ = found;
            if (port) return 0;
        }
        return 0;
    }

    void run() {
        std::thread developer([this] { orders_.listen_after_bind(); });
        while (!quit_) {
            open_->listen_after_bind();
            while (gone_ && !quit_) std::this_thread::sleep_for(std::chrono::milliseconds(20));
            if (quit_) break;
            auto door = newDoor();
            while (!bind(*door, port_)) std::this_thread::sleep_for(std::chrono::milliseconds(20));
            const std::lock_guard lock(mutex_);
            open_ = std::move(door);
        }
        orders_.stop();
        developer.join();
    }

    void quit() {
        const std::lock_guard lock(mutex_);
        quit_ = true;
        open_->stop();
    }

private:
    static bool bind(httplib::Server& door, int port) {
        if (door.bind_to_port(loopback, port)) return true;
        door.stop();  // or newer versions of the library never bind it again
        return false;
    }

    std::shared_ptr<httplib::Server> newDoor() {
        auto door = std::make_shared<httplib::Server>();
        const auto handler = [this](const httplib::Request& request, httplib::Response& response) {
            serve(request, response);
        };
        door->Get(".*", handler);
        door->Post(".*", handler);
        guard(*door);
        return door;
    }

    static void guard(httplib::Server& door) {
        door.set_keep_alive_max_count(1);  // a kept connection would outlive the closing of the door
        door.set_payload_max_length(largestBody);
        door.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
            // Any page in a browser on this machine could ask, too. "none": somebody has typed the address.
            const std::string site = request.get_header_value("Sec-Fetch-Site");
            const bool isOfPage = request.has_header("Origin") || (!site.empty() && site != "none");
            if (!isOfPage && !request.has_header("Transfer-Encoding"))
                return httplib::Server::HandlerResponse::Unhandled;
            response.status = isOfPage ? 403 : 411;  // a body that doesn't say how long it is would be read to its end
            return httplib::Server::HandlerResponse::Handled;
        });
        door.set_read_timeout(silentSeconds);
        door.new_task_queue = [] { return new httplib::ThreadPool(connections); };
        // The library's own options would let a second server share the port.
        door.set_socket_options([](socket_t socket) {
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
    }

    void serve(const httplib::Request& request, httplib::Response& response) {
        server::Question question{
            request.method, request.path, {}, request.body, "http://" + request.get_header_value("Host")};
        for (const auto& [name, value] : request.params) question.params[name] = value;
        const std::string clock = request.get_header_value("Device-Clock");
        server::Answer answer;
        {
            const std::lock_guard lock(mutex_);
            if (!clock.empty()) game_.world.clock = [ms = std::atoll(clock.c_str())] { return ms; };
            answer = game_.answer(question);
        }
        // The game waits by its own clock, which a script runs faster than ours.
        if (answer.delay > 0) response.set_header("Answer-Delay", std::to_string(answer.delay));
        response.status = answer.status;
        response.set_content(answer.body, "application/json");
    }

    void obey(const httplib::Request& request, httplib::Response& response) {
        std::unique_lock lock(mutex_);
        const std::string command = request.matches[1];
        server::Params params;
        for (const auto& [name, value] : request.params) params[name] = value;
        const auto wait = [&](bool isOpen) {
            while (open_->is_running() != isOpen) {
                lock.unlock();
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
                lock.lock();
            }
        };
        try {
            Json result = Json::object();
            if (command == "gone") {
                gone_ = true;
                open_->stop();
                wait(false);  // or "back" would take the old door for the new one
            } else if (command == "back") {
                gone_ = false;
                wait(true);
            } else {
                result = game_.order(command, params);
            }
            response.set_content(result.is_string() ? result.get<std::string>() : result.dump(), "application/json");
        } catch (const server::Refusal& no) {
            response.status = 400;
            response.set_content(no.text + "\n", "text/plain");
        }
    }

    server::GameServer& game_;
    int port_{};
    std::mutex mutex_;
    std::atomic<bool> gone_{}, quit_{};
    std::shared_ptr<httplib::Server> open_;
    httplib::Server orders_;
};

// Starts the game that this server is for. It ends with the server, and finds its address in GAME_SERVER.
pid_t start(char** command, const std::string& address) {
    const pid_t game = fork();
    if (game != 0) return game;
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    setenv("GAME_SERVER", address.c_str(), true);
    execvp(command[0], command);
    std::cerr << "Cannot start " << command[0] << std::endl;
    _exit(1);
}

constexpr const char* usage = "gameserver [--folder DIR] [--port N] [--settings FILE] [--run PROGRAM ARGUMENTS...]\n"
                              "  --folder    where it keeps players and saves (server-data)\n"
                              "  --port      0 finds a free one (8080); developers' orders go to the one above it\n"
                              "  --settings  the game's settings, for the keys (Assets/GameRes/gameSettings.json)\n"
                              "  --news      yes: for people, with news, letters and gift codes (no)\n"
                              "  --run       plays with this server, and ends with the game and its result\n";

}

int main(int argc, char** argv) {
    std::map<std::string, std::string> options{{"--folder", "server-data"},
                                               {"--port", "8080"},
                                               {"--settings", "Assets/GameRes/gameSettings.json"},
                                               {"--news", "no"}};
    char** command{};
    for (int i = 1; i < argc; i += 2) {
        if (argv[i] == std::string("--run") && i + 1 < argc) {
            command = argv + i + 1;
            break;
        }
        if (i + 1 == argc || !options.contains(argv[i])) {
            std::cerr << usage;
            return 2;
        }
        options[argv[i]] = argv[i + 1];
    }

    std::ifstream file(options["--settings"]);
    const Json settings = Json::parse(file, nullptr, false);
    if (!settings.is_object() || !settings.contains("QA")) {
        std::cerr << "No settings with keys in " << options["--settings"] << '\n';
        return 1;
    }
    const Json& keys = settings["QA"];
    if (command && !keys.value("Host", "").empty()) return execvp(command[0], command);  // it plays elsewhere
    server::GameServer game(options["--folder"], {keys.value("AppKey", ""), keys.value("CipherKey", "")});
    game.order("config", {{"snrw", options["--news"] == "yes" ? "false" : "true"}});
    Doors doors(game);
    const int port = doors.bind(std::atoi(options["--port"].c_str()));
    if (!port) {
        std::cerr << "The port is taken\n";
        return 1;
    }
    const std::string address = std::string("http://") + loopback + ':' + std::to_string(port);
    if (!command) {
        std::cout << address << std::endl;
        doors.run();
        return 0;
    }
    int result{};
    const pid_t played = start(command, address);
    std::thread untilItEnds([&] {
        waitpid(played, &result, 0);
        doors.quit();
    });
    doors.run();
    untilItEnds.join();
    return WIFEXITED(result) ? WEXITSTATUS(result) : 1;
}
