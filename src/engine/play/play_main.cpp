#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/play/script.h"

#include <csignal>
#include <filesystem>
#include <fmt/format.h>
#include <random>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace eng {
namespace {
constexpr std::int64_t firstMorning = 1799049600;  // a headless device is switched on: Monday, 2027-01-04 08:00 UTC

constexpr const char* usage = "Options: --headless  --size 1080x1920  --unsafe TOP,BOTTOM  --seed N  --data FOLDER\n"
                              "         --script FILE  --shots FOLDER  --until SECONDS  --shot FILE.png";

// What outlives the game's process: how far the script has come, and the clock and the screen of the device.
struct Survivor {
    int line{};
    std::int64_t utc{};
    Int2 screen;
    Rect safeArea;
    bool hasLeft{};  // the script has ended this life, or itself
};

int runGame(Setup setup, const Play::Start& script, const std::function<void()>& open) {
    App app(std::move(setup));
    if (!script.script.empty()) make<Script>(script);  // begins with the first frame, and hears all errors
    open();
    return app.run();
}

// Each life of the game is a process of its own, so that `kill` really kills it. The next one starts on the same data.
int runLives(const Setup& setup, Play::Start script, Survivor& survivor, const std::function<void()>& open) {
    script.leave = [&survivor](int line) {
        const auto& device = ins<Device>();
        survivor = {line, ins<Time>().utc(), device.screen, device.safeArea, true};
    };
    while (true) {
        script.after = survivor.line;
        survivor.hasLeft = false;
        pid_t game = fork();
        if (game == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            auto life = setup;
            life.utc = survivor.utc;
            life.width = survivor.screen.x;
            life.height = survivor.screen.y;
            life.safeArea = survivor.safeArea;
            life.seed += static_cast<std::uint64_t>(survivor.line);
            std::exit(runGame(life, script, open));
        }
        int end = 0;
        if (game < 0 || waitpid(game, &end, 0) < 0) return 1;
        if (WIFEXITED(end) && (WEXITSTATUS(end) || survivor.hasLeft)) return WEXITSTATUS(end);
        if (WTERMSIG(end) == SIGKILL && survivor.hasLeft) continue;
        fmt::print(stderr, "{}: the game ended {}\n", script.script,
                   WIFEXITED(end) ? "before the script" : fmt::format("by signal {}", WTERMSIG(end)));
        return 1;
    }
}

// A headless device has a clock of its own, which stands still between two runs.
int runScript(const Setup& setup, const Play::Start& script, const std::string& device,
              const std::function<void()>& open) {
    void* shared = mmap(nullptr, sizeof(Survivor), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (shared == MAP_FAILED) return 1;
    auto& survivor = *new (shared) Survivor{.screen = {setup.width, setup.height}, .safeArea = setup.safeArea};
    const auto clock = device + "/clock";
    if (!setup.realClock)
        survivor.utc = static_cast<std::int64_t>(parseReal(readFile(clock).value_or(""), firstMorning));
    int code = runLives(setup, script, survivor, open);
    if (!setup.realClock) writeFile(clock, std::to_string(survivor.utc));
    return code;
}
}

int play(Setup setup, const Play::Start& script, const std::string& device, const std::function<void()>& open) {
    setup.data = device + "/save";
    setup.prefs = device + "/prefs.json";
    std::error_code none;  // the game says itself when it can't save
    std::filesystem::create_directories(setup.data, none);
    if (script.script.empty()) return runGame(std::move(setup), script, open);
    return runScript(setup, script, device, open);
}

int play(int argc, char** argv, const std::function<void()>& open, std::string_view moreOptions) {
    Play::Start script;
    std::string device = "data", standard[]{"--size", "540x960"};
    std::vector<char*> others{argv[0], standard[0].data(), standard[1].data()};
    for (int i = 1; i < argc; i++) {
        std::string_view name = argv[i];
        auto* ours = name == "--data"     ? &device
                     : name == "--script" ? &script.script
                     : name == "--shots"  ? &script.shots
                                          : nullptr;
        if (ours && i + 1 < argc)
            *ours = argv[++i];
        else
            others.push_back(argv[i]);
    }
    Setup setup;
    try {
        setup = Setup::from(static_cast<int>(others.size()), others.data());
    } catch (const std::invalid_argument& wrong) {
        fmt::print(stderr, "{}\n{}  {}\n", wrong.what(), usage, moreOptions);
        return 2;
    }
    // Who plays himself has other luck at each start.
    if (setup.realClock && script.script.empty() && setup.seed == Setup().seed) setup.seed = std::random_device()();
    return play(std::move(setup), script, device, open);
}
}
