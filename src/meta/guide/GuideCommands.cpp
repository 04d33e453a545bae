#include "meta/guide/GuideCommands.h"

#include "engine/device/input.h"
#include "engine/play/play.h"
#include "engine/text.h"
#include "engine/ui/ui.h"
#include "meta/common/GameConfig.h"
#include "meta/guide/GuideManager.h"

#include <fmt/format.h>
#include <stdexcept>

namespace MainGame {
using Words = eng::Play::Words;

namespace {

// One touch, as the hand of the tutorial shows it.
eng::Task<> Obey(GuideScreen::Touch touch) {
    auto& input = eng::ins<eng::Input>();
    const auto& time = eng::ins<eng::Time>();
    const auto& root = eng::ins<eng::ui::Ui>().root();
    constexpr double slow = .8, still = .3;  // seconds
    const eng::Vec2 from = touch.from;
    input.press(root.toScreen(from));
    co_await eng::nextFrame();
    const double begin = time.realNow;
    while (touch.to != from && time.realNow < begin + slow + still) {
        // The garden grows below a bed that is carried, so the place moves.
        if (const auto now = GuideManager::Ins().Screen->Asked()) touch.to = now->to;
        const float part = std::min(1.f, float((time.realNow - begin) / slow));
        input.move(root.toScreen(from + (touch.to - from) * part));
        co_await eng::nextFrame();
    }
    input.release();
    co_await eng::nextFrame();
}

// A player who waits for this step and touches nothing but what it lights up, until it is done.
eng::Task<> Follow(int step) {
    constexpr double patience = 90;  // seconds, for a wave to be fought
    const auto& guide = GuideManager::Ins();
    const double late = eng::ins<eng::Time>().realNow + patience;
    const auto wait = [&] {
        if (eng::ins<eng::Time>().realNow > late)
            throw std::runtime_error(
                fmt::format("step {} is not done; the one that is shown is {}", step, guide.Shown()));
        return eng::nextFrame();
    };
    while (!guide.CheckGuideIng(step)) co_await wait();
    while (guide.CheckGuideIng(step)) {
        if (const auto asked = guide.Screen->Asked()) co_await Obey(*asked);
        co_await wait();
    }
}

}

void RegisterGuideCommands() {
    auto& play = eng::ins<eng::Play>();
    play.action("guide on|off|STEP", [](const Words& words) {
        auto& config = eng::ins<ZavUroz::CommonConfig>();
        if (words.at(0) == "on" || words[0] == "off")
            config.isGuide = config.isGreeted = words[0] == "on";
        else if (!GuideManager::Ins().DoGuide(eng::parseInt(words[0])))
            throw std::runtime_error("there is no such step, or another one is shown");
    });
    play.longAction("follow [STEP …]", [](Words steps) -> eng::Task<> {
        if (const int shown = GuideManager::Ins().Shown(); steps.empty() && shown) co_await Follow(shown);
        for (const auto& step : steps) co_await Follow(eng::parseInt(step));
    });
    play.value("guide", [](const Words&) { return std::to_string(GuideManager::Ins().Shown()); });
}

}
