#include "engine/play/script.h"

#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/play/fail.h"
#include "engine/play/legible.h"

#include <csignal>
#include <filesystem>
#include <fstream>

namespace eng {
using Words = Play::Words;
namespace {

// One line: words divided by blanks, "…" keeps blanks together, # begins a comment.
Words wordsOf(const std::string& line) {
    Words words;
    for (std::size_t i = 0; i < line.size();) {
        if (std::isspace(static_cast<unsigned char>(line[i]))) {
            i++;
            continue;
        }
        if (line[i] == '#') break;
        std::string word;
        bool quoted = false;
        for (; i < line.size() && (quoted || !std::isspace(static_cast<unsigned char>(line[i]))); i++) {
            if (line[i] == '"')
                quoted = !quoted;
            else
                word += line[i];
        }
        words.push_back(std::move(word));
    }
    return words;
}

void print(const std::string& text) {
    fmt::print("{}", text);
    std::fflush(stdout);  // the game may be killed
}

float number(const Words& words, std::size_t at, float otherwise = 0) {
    return words.size() > at ? static_cast<float>(parseReal(words[at])) : otherwise;
}

// A path, or UI units: "540,960"
Vec2 pointAt(const std::string& place) {
    Vec2 at;
    if (place.find('/') != place.npos || std::sscanf(place.c_str(), "%f,%f", &at.x, &at.y) != 2)
        return ins<Play>().touchable(place);
    return ins<ui::Ui>().root().toScreen(at);
}

// 1080x2400 unsafe 90,60
void resize(const Words& words) {
    Int2 size, unsafe;
    if (std::sscanf(words[0].c_str(), "%dx%d", &size.x, &size.y) != 2 || size.x <= 0 || size.y <= 0)
        fail("a size is written 1080x2400");
    if (words.size() > 2 && std::sscanf(words[2].c_str(), "%d,%d", &unsafe.x, &unsafe.y) != 2)
        fail("the unsafe pixels at the top and the bottom are written 90,60");
    auto& device = ins<Device>();
    device.setResolution(size, false);
    device.safeArea = safeBetween(device.screen, unsafe.x, unsafe.y);
}

// +90s, +5m, +3h, +1d, or a moment of UTC, so that a script plays alike everywhere: 2027-01-04 00:00
void sleepUntil(const Words& words) {
    std::int64_t sleep = 0;
    if (words[0].starts_with('+')) {
        const std::map<char, int> units{{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
        const auto unit = units.find(words[0].back());
        if (unit == units.end()) fail("a time ends in s, m, h or d");
        sleep = static_cast<std::int64_t>(parseReal(words[0].substr(1, words[0].size() - 2)) * unit->second);
    } else {
        const auto date = parseDate(words[0] + " " + (words.size() > 1 ? words[1] : "00:00"), "yyyy-MM-dd HH:mm");
        if (!date) fail("this is no date");
        sleep = toUnix(*date) - ins<Time>().utc();
    }
    if (sleep < 0) fail("that time has passed");
    App::current().sleep(static_cast<double>(sleep));
    ins<Play>().slept(sleep);
}

void expect(const Words& words) {
    auto& play = ins<Play>();
    auto &path = words[0], &wanted = words[1];
    if (wanted == "shown" || wanted == "hidden") {
        if (path.find('[') == path.npos) play.get(path);  // only items of lists may be missing
        if (play.inSight(path) != (wanted == "shown")) fail("it is {}", wanted == "shown" ? "hidden" : "shown");
        return;
    }
    const auto shown = play.text(path);
    const bool holds = wanted.starts_with('~') ? shown.find(wanted.substr(1)) != shown.npos : shown == wanted;
    if (!holds) fail("it shows \"{}\"", shown);
}

Task<> check(Words words) {
    const auto wanted = words.back(), relation = words[words.size() - 2];
    const auto name = words[0];
    words = {words.begin() + 1, words.end() - 2};
    const auto is = co_await ins<Play>().values.run(name, std::move(words));
    const bool holds = relation == "="    ? is == wanted
                       : relation == ">=" ? parseReal(is) >= parseReal(wanted)
                       : relation == "<=" ? parseReal(is) <= parseReal(wanted)
                                          : false;
    if (!holds) fail("it is {}", is);
}

}

Script::Script(Play::Start start) : start_(std::move(start)) {
    ins<Play>().shots = start_.shots;
    addTouches();
    addOthers();
    hears_ = onLog([this](Level level, std::string_view text, std::string_view) {
        if (logged_.empty() && level != Level::Log && level != Level::Warning) logged_ = text;
    });
    try {
        read(start_.script);
    } catch (const std::exception& failure) {
        unread_ = failure.what();
    }
    tasks_.start(run());
}

// Copies the lines between `repeat` and `end` as often as it says, and puts those of another file where `play` names
// it.
void Script::read(const std::string& file) {
    constexpr std::size_t most = 100'000;  // a file that plays itself has no end
    struct Repeat {
        std::size_t begin;
        int times;
    };
    std::vector<Repeat> open;
    std::ifstream stream(file);
    if (!stream) fail("{} can't be read", file);
    std::string text;
    for (int number = 1; std::getline(stream, text); number++) {
        auto words = wordsOf(text);
        const auto order = words.empty() ? "" : words[0];
        const bool isOrder = order == "repeat" || order == "end" || order == "play";
        lines_.push_back({file, number, text, isOrder ? Words{} : words});
        if (lines_.size() > most) fail("there is no end of lines");
        if (isOrder && words.size() != (order == "end" ? 1 : 2)) fail("it is written: repeat TIMES … end, play FILE");
        if (order == "repeat") open.push_back({lines_.size(), parseInt(words[1])});
        if (order == "play") read(std::filesystem::path(file).parent_path() / words[1]);
        if (order != "end") continue;
        if (open.empty()) fail("nothing is repeated here");
        const auto [begin, times] = open.back();
        open.pop_back();
        const std::vector<Line> again(lines_.begin() + static_cast<std::ptrdiff_t>(begin), lines_.end());
        for (int i = 1; i < times && lines_.size() <= most; i++)
            lines_.insert(lines_.end(), again.begin(), again.end());
    }
    if (!open.empty()) fail("a repeat has no end");
}

// The next line expects that the game has ended by itself.
bool Script::isOver() const {
    const auto next = static_cast<std::size_t>(line_);
    return next < lines_.size() && !lines_[next].words.empty() && lines_[next].words[0] == "over";
}

Task<> Script::run() {
    co_await nextFrame();
    std::string reason = unread_;
    Line line = lines_.empty() ? Line{start_.script, 0, "", {}} : lines_.back();
    for (line_ = start_.after; reason.empty() && line_ < static_cast<int>(lines_.size());) {
        line = lines_[static_cast<std::size_t>(line_++)];
        if (start_.leave && isOver()) start_.leave(line_);
        try {
            if (auto words = line.words; !words.empty()) {
                const auto command = words[0];
                words.erase(words.begin());
                co_await commands_.run(command, std::move(words));
                co_await nextFrame();
            }
        } catch (const std::exception& failure) {
            reason = failure.what();
        }
        if (!logged_.empty()) reason += (reason.empty() ? "the game logged: " : "; the game logged: ") + logged_;
    }
    if (start_.leave) start_.leave(line_);
    if (!reason.empty()) {
        App::current().quit(1);
        fmt::print(stderr, "{}:{}: {}: {}\n", line.file, line.number, line.text, reason);
        fmt::print(stderr, "See {}\n", ins<Play>().shot("failed.png"));  // may fail, too
    } else if (!App::current().setup().window) {
        App::current().quit();
    }
}

void Script::addTouches() {
    commands_.longAct("tap PLACE", [this](Words words) -> Task<> {
        press(pointAt(words[0]));
        co_await move(finger_, 0);
        const bool isEcho = ins<ui::Ui>().dropsPress();
        ins<Input>().release();
        if (isEcho && words[0].find('/') != words[0].npos)
            fail("the game ignores it: it comes too soon after the last tap, or its window still opens");
    });
    commands_.longAct("drag PLACE PLACE [SECONDS]", [this](Words words) -> Task<> {
        const Vec2 from = pointAt(words[0]), to = pointAt(words[1]);
        press(from);
        co_await move(to, number(words, 2, .3f));
        ins<Input>().release();
    });
    commands_.act("press PLACE", [this](const Words& words) { press(pointAt(words[0])); });
    commands_.longAct("move PLACE [SECONDS]",
                      [this](Words words) { return move(pointAt(words[0]), number(words, 1, .3f)); });
    commands_.act("release", [](const Words&) { ins<Input>().release(); });
    commands_.act("type TEXT", [](const Words& words) { ins<Input>().type(words[0]); });
}

void Script::addOthers() {
    commands_.longAct("wait WINDOW [SECONDS]",
                      [this](Words words) { return awaitWindow(words[0], true, number(words, 1, 30)); });
    commands_.longAct("gone WINDOW [SECONDS]",
                      [this](Words words) { return awaitWindow(words[0], false, number(words, 1, 30)); });
    commands_.act("expect PATH TEXT|shown|hidden", expect);
    commands_.longAct("check VALUE … =|>=|<= WANTED", check);
    commands_.longAct("do ACTION …", [](Words words) -> Task<> {
        const auto name = words[0];
        words.erase(words.begin());
        co_await ins<Play>().actions.run(name, std::move(words));
    });
    commands_.act("tree PATH [DEPTH]", [](const Words& words) {
        print(ins<Play>().tree(words[0], static_cast<int>(number(words, 1, 99))));
    });
    commands_.act("shot FILE", [](const Words& words) {  // as the player sees this frame: all in its place
        App::current().atFrameEnd([file = words[0]] { ins<Play>().shot(file); });
    });

    commands_.longAct("run SECONDS", [](Words words) -> Task<> {
        co_await delay(static_cast<int>(number(words, 0) * 1000), Clock::Real);
    });
    commands_.act("clock +1d|DATE [TIME]", sleepUntil);
    commands_.act("size WIDTHxHEIGHT [unsafe TOP,BOTTOM]", resize);
    commands_.longAct("kill", [this](Words) { return leave(true); });
    commands_.longAct("quit", [this](Words) { return leave(false); });
    commands_.longAct("over [SECONDS]", [](Words words) -> Task<> {
        const float most = number(words, 0, 5);
        co_await delay(static_cast<int>(most * 1000), Clock::Real);
        fail("the game goes on after {} seconds", most);
    });
    ins<Play>().value("texts", [](const Words&) {
        const auto faults = illegible();
        for (auto& fault : faults) print(fault + '\n');
        return faults.empty() ? "good" : std::to_string(faults.size()) + " faults";
    });
    ins<Play>().value("text PATH", [](const Words& words) { return ins<Play>().text(words[0]); });
    ins<Play>().action("help", [this](const Words&) {
        print(commands_.help("") + "repeat TIMES … end\nplay FILE\n\n" + ins<Play>().actions.help("do ") + '\n' +
              ins<Play>().values.help("check "));
    });
}

Task<> Script::awaitWindow(std::string name, bool open, float seconds) {
    auto& time = ins<Time>();
    const double end = time.realNow + seconds;
    while (true) {
        const auto found = ins<Play>().open(name);
        if (open ? found.ready : !found.content) co_return;
        if (time.realNow >= end || !logged_.empty())
            fail("{} {} after {} seconds", name, open ? "is not open" : "is still open",
                 eng::number(seconds - end + time.realNow, 1));
        co_await nextFrame();
    }
}

void Script::press(Vec2 at) {
    finger_ = at;
    ins<Input>().press(at);
}

Task<> Script::move(Vec2 to, float seconds) {
    auto& input = ins<Input>();
    auto& time = ins<Time>();
    const Vec2 start = finger_, way = to - start;
    co_await nextFrame();
    for (double begin = time.realNow; time.realNow < begin + seconds; co_await nextFrame())
        input.move(start + way * static_cast<float>((time.realNow - begin) / seconds));
    input.move(finger_ = to);
}

Task<> Script::leave(bool isKilled) {
    if (start_.leave) start_.leave(line_);
    if (isKilled) raise(SIGKILL);
    App::current().quit();
    co_await until([] { return false; });
}

}
