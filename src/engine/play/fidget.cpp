#include "engine/play/fidget.h"

#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/play/fail.h"
#include "engine/ui/ui.h"

#include <fmt/ranges.h>

namespace eng {
namespace {

constexpr std::size_t remembered = 12;
constexpr float stuckSeconds = 15;
constexpr int stuckTouches = 300;

std::string openWindows() {
    std::string names;
    for (auto* node : ins<ui::Ui>().root().children())
        if (auto* window = dynamic_cast<ui::Window*>(node); window && window->shown()) names += ' ' + window->name;
    return names;
}

// Frames of 14 to 20 ms, and now and then one of up to a quarter of a second
Task<> stumble(Random random) {
    const Defer steady{[usual = App::current().setup().fps] { App::current().setFps(usual); }};
    while (true) {
        App::current().setFps(random.number(0, 1000) ? random.number(50, 71) : random.number(4, 10));
        co_await nextFrame();
    }
}

}

Fidget::Fidget(int seed) {
    random_.seed(static_cast<std::uint64_t>(seed));
    hears_ = onLog([this](Level level, std::string_view text, std::string_view) {
        if (logged_.empty() && level != Level::Log && level != Level::Warning) logged_ = text;
    });
}

// A place on each node that would hear a touch there.
void Fidget::collect(ui::Node& node, const std::string& path, const Names& without, std::vector<Target>& targets) {
    if (!node.shown() || !node.touchable || node.alpha <= 0 || without.contains(node.name)) return;
    const auto& root = ins<ui::Ui>().root();
    if (node.hears()) {
        const Rect part = ui::inSight(node);
        const Vec2 place{random_.real(part.x, part.x + part.width), random_.real(part.y, part.y + part.height)};
        const Vec2 at = root.toScreen(node.toRoot(place));
        auto* touched = part.width > 0 && part.height > 0 ? root.touched(at) : nullptr;
        if (touched && touched->inside(node)) targets.push_back({path, at});
    }
    auto* around = dynamic_cast<ui::Component*>(&node);
    if (!around) return;
    for (auto* child : around->children())
        collect(*child, child->name.empty() ? path : path + '/' + child->name, without, targets);
}

// Of three the one that he knows least.
Fidget::Target Fidget::choose() {
    std::vector<Target> targets;
    auto& root = ins<ui::Ui>().root();
    for (auto* window : root.children()) collect(*window, window->name, spared, targets);
    if (targets.empty()) return {};
    const auto any = [&] { return targets[static_cast<std::size_t>(random_.number(0, int(targets.size())))]; };
    Target best = any();
    for (int i = 0; i < 2; i++)
        if (Target other = any(); tried_[other.path] < tried_[best.path]) best = other;
    tried_[best.path]++;
    return best;
}

void Fidget::did(std::string what) {
    last_.push_back(fmt::format("{:.2f} {}", ins<Time>().realNow, what));
    if (last_.size() > remembered) last_.pop_front();
}

Task<> Fidget::touch(const Target& target) {
    auto& input = ins<Input>();
    const Vec2 screen{static_cast<float>(ins<Device>().screen.x), static_cast<float>(ins<Device>().screen.y)};
    const Vec2 anywhere{random_.real(0, screen.x), random_.real(0, screen.y)};
    const int mood = random_.number(0, 100);
    if (mood < 2) {
        did("puts the phone away");
        App::current().changeFocus(false);
        co_await delay(random_.number(0, 2000), Clock::Real);
        App::current().changeFocus(true);
    } else if (mood < 4) {
        did("writes");
        input.type(random_.number(0, 2) ? "7" : "Rose \xF0\x9F\x8C\xB9 <b>");
    } else if (mood < 18) {
        const Target to = random_.number(0, 2) ? choose() : Target{"", anywhere};
        did(fmt::format("drags {} to {:.0f},{:.0f} {}", target.path, to.at.x, to.at.y, to.path));
        input.press(target.at);
        const int frames = random_.number(1, 20);
        for (int i = 1; i <= frames; i++) {
            co_await nextFrame();
            input.move(target.at + (to.at - target.at) * (static_cast<float>(i) / static_cast<float>(frames)));
        }
        input.release();
    } else {
        const Vec2 at = mood < 24 ? anywhere : target.at;
        const int times = random_.number(0, 3) ? 1 : 2;
        did(fmt::format("taps {} {:.0f},{:.0f}{}", mood < 24 ? "" : target.path, at.x, at.y,
                        times > 1 ? " twice" : ""));
        for (int i = 0; i < times; i++) {
            input.press(at);
            co_await nextFrame();
            input.release();
            co_await nextFrame();
        }
    }
    co_await delay(random_.number(0, 4) ? random_.number(0, 300) : random_.number(300, 2500), Clock::Real);
}

// Something loads, opens or closes: for a while there may be nothing to touch. In a fight there may be only the pause,
// which he leaves alone: nobody is stuck there.
Task<> Fidget::awaitSomething() {
    const double since = ins<Time>().realNow;
    std::vector<Target> targets;
    while (targets.empty()) {
        if (ins<Time>().realNow > since + stuckSeconds)
            fail("nothing can be touched any more; before that he\n{}", fmt::join(last_, "\n"));
        co_await nextFrame();
        auto& root = ins<ui::Ui>().root();
        for (auto* window : root.children()) collect(*window, window->name, {}, targets);
    }
}

Task<> Fidget::followWhim() {
    if (!whim) co_return;
    try {
        if (auto what = co_await whim(random_); !what.empty()) did(std::move(what));
    } catch (const std::exception& failure) {
        if (logged_.empty()) logged_ = failure.what();
    }
}

Task<> Fidget::play(int touches) {
    Scope phone;
    phone.start(stumble(random_));
    std::string seen;
    for (int i = 0, since = 0; i < touches; i++) {
        co_await followWhim();
        co_await awaitSomething();
        co_await touch(choose());
        if (!logged_.empty()) fail("touch {}: {}\nbefore that he\n{}", i + 1, logged_, fmt::join(last_, "\n"));
        if (const auto open = openWindows(); seen != open) {
            since = i;
            seen = open;
        }
        if (i - since > stuckTouches) fail("since touch {} nothing opens or closes:{}", since, seen);
    }
}

std::string Fidget::tried() const {
    std::string text;
    for (auto& [path, times] : tried_) text += fmt::format("{:6} {}\n", times, path);
    return text;
}

}
