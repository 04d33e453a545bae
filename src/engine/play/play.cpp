#include "engine/play/play.h"

#include "engine/device/input.h"
#include "engine/play/test.h"

#include <csignal>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>

namespace eng {
namespace {
template <class... A> [[noreturn]] void fail(fmt::format_string<A...> text, A&&... arguments) {
    throw std::runtime_error(fmt::format(text, std::forward<A>(arguments)...));
}

// One line: words divided by blanks, "…" keeps blanks together, # begins a comment. ~"…" is the word ~ and the text.
Play::Words wordsOf(const std::string& line) {
    Play::Words words;
    for (std::size_t i = 0; i < line.size();) {
        if (std::isspace(static_cast<unsigned char>(line[i]))) {
            i++;
            continue;
        }
        if (line[i] == '#') break;
        if (line.compare(i, 2, "~\"") == 0) {
            words.push_back("~");
            i++;
        }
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

float seconds(const Play::Words& words, std::size_t at, float otherwise) {
    return words.size() > at ? static_cast<float>(parseReal(words[at])) : otherwise;
}

// As the game finds it, or else a plain window of that name.
Play::Found foundWindow(std::string_view name) {
    auto& window = ins<Play>().window;
    if (auto found = window ? window(name) : Play::Found{}; found.content) return found;
    auto& root = ins<ui::Ui>().root();
    for (int i = root.count(); i-- > 0;)
        if (auto* window = dynamic_cast<ui::Window*>(root.at(i)); window && window->name == name)
            return {window->content, window->shown()};
    return {};
}
}

void Play::action(std::string name, std::function<void(const Words&)> act) {
    const auto once = [](std::function<void(const Words&)> act, Words words) -> Task<> {
        act(words);
        co_return;
    };
    longAction(std::move(name), std::bind_front(once, std::move(act)));
}

void Play::value(std::string name, std::function<std::string(const Words&)> read) {
    const auto once = [](std::function<std::string(const Words&)> read, Words words) -> Task<std::string> {
        co_return read(words);
    };
    longValue(std::move(name), std::bind_front(once, std::move(read)));
}

void Play::longAction(std::string name, std::function<Task<>(Words)> act) {
    actions_[std::move(name)] = std::move(act);
}

void Play::longValue(std::string name, std::function<Task<std::string>(Words)> read) {
    values_[std::move(name)] = std::move(read);
}

// ---- Looking ----

ui::Node* Play::find(std::string_view path) const {
    auto name = path.substr(0, path.find('/'));
    auto found = foundWindow(name);
    if (!found.content) fail("{} is not open", name);
    ui::Node* node = found.content;
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    while (node && !path.empty()) {
        auto* around = dynamic_cast<ui::Component*>(node);
        if (!around) return nullptr;
        auto bracket = path.find('[');
        node = bracket == 0 ? around : around->find(path.substr(0, bracket));
        if (bracket == path.npos) break;

        auto* list = dynamic_cast<ui::Component*>(node);
        if (!list) return nullptr;
        int wanted = parseInt(path.substr(bracket + 1, path.find(']') - bracket - 1));
        auto shown = std::ranges::find_if(list->children(), [&](auto* item) { return item->shown() && wanted-- == 0; });
        node = shown == list->children().end() ? nullptr : *shown;
        path.remove_prefix(std::min(path.size(), path.find(']') + 2));
    }
    return node;
}

ui::Node& Play::get(std::string_view path) const {
    if (auto* node = find(path)) return *node;
    fail("there is no {}", path);
}

std::string Play::text(std::string_view path) const {
    auto* node = &get(path);
    if (auto* around = dynamic_cast<ui::Component*>(node))
        if (auto* title = around->find<ui::Text>("title")) node = title;
    auto* text = dynamic_cast<ui::Text*>(node);
    if (!text) fail("{} shows no text", path);
    return text->plain();
}

bool Play::inSight(std::string_view path) const {
    auto* node = find(path);
    for (auto* around = node; around; around = around->parent())
        if (!around->shown() || around->alpha <= 0) return false;
    if (!node) return false;
    auto part = ui::inSight(*node);
    return part.width > 0 && part.height > 0;
}

Vec2 Play::touchable(std::string_view path) {
    auto& node = get(path);
    for (auto* around = &node; around; around = around->parent())
        if (!around->shown() || around->alpha <= 0) fail("{} is hidden", path);
    Vec2 middle{node.width / 2, node.height / 2};
    if (!ui::inSight(node).has(middle)) ui::scrollTo(node);
    if (!ui::inSight(node).has(middle)) fail("{} lies outside the screen", path);

    auto& root = ins<ui::Ui>().root();
    Vec2 at = root.toScreen(node.toRoot(middle));
    auto* touched = root.touched(at);
    // What takes no touches itself, such as a button's icon, lets them through to what it stands on.
    if (!touched || (!touched->inside(node) && (dynamic_cast<ui::Component*>(&node) || !node.inside(*touched)))) {
        std::string cover;
        for (auto* around = touched; around && around != &root; around = around->parent())
            if (!around->name.empty() && !dynamic_cast<ui::Window*>(around->parent()))
                cover = around->name + (cover.empty() ? "" : "/") + cover;
        fail("{} can't be touched: {} lies there", path, cover.empty() ? "nothing that takes touches" : cover);
    }
    return at;
}

Vec2 Play::point(std::string_view place) {
    auto comma = place.find(',');
    if (comma == place.npos || place.find('/') != place.npos) return touchable(place);
    return ins<ui::Ui>().root().toScreen({static_cast<float>(parseReal(place.substr(0, comma))),
                                          static_cast<float>(parseReal(place.substr(comma + 1)))});
}

// ---- The script ----

void Play::start(Start start) {
    start_ = std::move(start);
    hears_ = onLog([this](Level level, std::string_view text, std::string_view) {
        if (logged_.empty() && level != Level::Log && level != Level::Warning) logged_ = text;
    });
    tasks_.start(run());
}

Task<> Play::run() {
    std::ifstream file(start_.script);
    std::string text, reason = file ? "" : "can't be read";
    int line = 0;
    co_await nextFrame();
    while (reason.empty() && std::getline(file, text)) {
        if (++line <= start_.after) continue;
        try {
            co_await perform(line, wordsOf(text));
        } catch (const std::exception& failure) {
            reason = failure.what();
        }
        if (!logged_.empty()) reason += (reason.empty() ? "the game logged: " : "; the game logged: ") + logged_;
    }
    if (start_.leave) start_.leave(line);
    if (!reason.empty()) {
        fmt::print(stderr, "{}:{}: {}: {}\nSee {}\n", start_.script, line, text, reason, shot("failed.png"));
        App::current().quit(1);
    } else if (!App::current().setup().window) {
        App::current().quit();
    }
}

Task<> Play::perform(int line, Words words) {
    if (words.empty()) co_return;
    const std::map<std::string, std::size_t> commands{
        {"wait", 1},   {"gone", 1},  {"tap", 1}, {"drag", 2}, {"type", 1}, {"run", 1}, {"clock", 1},
        {"expect", 2}, {"check", 3}, {"do", 1},  {"shot", 1}, {"kill", 0}, {"quit", 0}};
    const auto command = words[0];
    const auto known = commands.find(command);
    if (known == commands.end()) fail("no such command");
    if (words.size() <= known->second) fail("something is missing");

    if (command == "quit" || command == "kill") {
        if (start_.leave) start_.leave(line);
        if (command == "kill") raise(SIGKILL);
        App::current().quit();
        co_await until([] { return false; });
    }
    if (command == "wait") co_await awaitWindow(words[1], true, seconds(words, 2, 30));
    if (command == "gone") co_await awaitWindow(words[1], false, seconds(words, 2, 30));
    if (command == "tap") co_await drag(words[1], "", 0);
    if (command == "drag") co_await drag(words[1], words[2], seconds(words, 3, .3f));
    if (command == "type") ins<Input>().type(words[1]);
    if (command == "run") co_await delay(toInt(seconds(words, 1, 0) * 1000), Clock::Real);
    if (command == "clock") sleepUntil(words);
    if (command == "expect") expect(words);
    if (command == "check") co_await check(words);
    if (command == "do") co_await act(words);
    if (command == "shot") shot(words[1]);
    co_await nextFrame();
}

Task<> Play::awaitWindow(std::string name, bool open, float seconds) {
    auto& time = ins<Time>();
    double end = time.realNow + seconds;
    while (true) {
        auto found = foundWindow(name);
        if (open ? found.ready : !found.content) co_return;
        if (time.realNow >= end || !logged_.empty())
            fail("{} {} after {} seconds", name, open ? "is not open" : "is still open",
                 number(seconds - end + time.realNow, 1));
        co_await nextFrame();
    }
}

Task<> Play::drag(std::string from, std::string to, float seconds) {
    auto& input = ins<Input>();
    auto& time = ins<Time>();
    Vec2 start = point(from), way = to.empty() ? Vec2{} : point(to) - start;
    input.press(start);
    co_await nextFrame();
    for (double begin = time.realNow; time.realNow < begin + seconds; co_await nextFrame())
        input.move(start + way * static_cast<float>((time.realNow - begin) / seconds));
    input.move(start + way);
    input.release();
    co_await nextFrame();
}

Task<> Play::act(Words words) {
    auto action = actions_.find(words[1]);
    if (action == actions_.end()) fail("no feature knows {}", words[1]);
    co_await action->second({words.begin() + 2, words.end()});
}

void Play::expect(const Words& words) {
    auto &path = words[1], &wanted = words[2];
    if (wanted == "shown" || wanted == "hidden") {
        if (path.find('[') == path.npos) get(path);  // only items of lists may be missing
        if (inSight(path) != (wanted == "shown")) fail("it is {}", wanted == "shown" ? "hidden" : "shown");
        return;
    }
    std::string shown = text(path);
    bool holds = wanted == "~" ? words.size() > 3 && shown.find(words[3]) != shown.npos : shown == wanted;
    if (!holds) fail("it shows \"{}\"", shown);
}

Task<> Play::check(Words words) {
    auto& relation = words[words.size() - 2];
    auto& wanted = words.back();
    auto value = values_.find(words[1]);
    if (value == values_.end()) fail("no feature knows {}", words[1]);
    std::string is = co_await value->second({words.begin() + 2, words.end() - 2});
    bool holds = relation == "="    ? is == wanted
                 : relation == ">=" ? parseReal(is) >= parseReal(wanted)
                 : relation == "<=" ? parseReal(is) <= parseReal(wanted)
                                    : false;
    if (!holds) fail("it is {}", is);
}

// clock +90s, +5m, +3h, +1d, or a time on the wall: 2027-01-04 00:00
void Play::sleepUntil(const Words& words) {
    std::int64_t sleep = 0;
    if (words[1].starts_with('+')) {
        const std::map<char, int> units{{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
        auto unit = units.find(words[1].back());
        if (unit == units.end()) fail("a time ends in s, m, h or d");
        sleep = static_cast<std::int64_t>(parseReal(words[1].substr(1, words[1].size() - 2)) * unit->second);
    } else {
        auto date = parseDate(words[1] + " " + (words.size() > 2 ? words[2] : "00:00"), "yyyy-MM-dd HH:mm");
        if (!date) fail("this is no date");
        sleep = toUnix(*date) - ins<Time>().local();
    }
    if (sleep < 0) fail("that time has passed");
    App::current().sleep(static_cast<double>(sleep));
    slept(sleep);
}

std::string Play::shot(const std::string& name) {
    auto path = std::filesystem::path(start_.shots) / name;
    std::filesystem::create_directories(path.parent_path());
    auto& setup = App::current().setup();
    screenshot({setup.width, setup.height}).save(path);
    return path;
}
}
