#pragma once

#include "engine/app.h"
#include "framework/Names.h"

namespace Tessel {

// What services and the device SDK ask of windows that stand above them. Each of those windows registers itself here;
// without it the game goes on as if the player had answered.
struct Prompts {
    static Prompts& Ins() { return eng::ins<Prompts>(); }

    std::function<void(std::string languageKey)> ShowTip{};
    std::function<eng::Task<>()> ShowNetworkPrompt{};                  // ends when the player asks to try again
    std::function<eng::Task<>(std::string languageKey)> ShowNotice{};  // ends when the player has read it
    std::function<void(bool shown)> ShowWaiting{};

    void Tip(std::string languageKey) const {
        if (ShowTip) ShowTip(std::move(languageKey));
    }
    // No touch reaches the game while somebody holds this. All share one cover: the first to let go takes it away.
    [[nodiscard]] eng::Defer Cover() const {
        if (ShowWaiting) ShowWaiting(true);
        return {[] {
            const auto* prompts = eng::tryIns<Prompts>();  // whoever holds it may outlive us when the game ends
            if (prompts && prompts->ShowWaiting) prompts->ShowWaiting(false);
        }};
    }
    eng::Task<> Notice(std::string languageKey) const {
        if (ShowNotice)
            co_await ShowNotice(std::move(languageKey));
        else
            co_await eng::delay(1000, eng::Clock::Real);
    }
    eng::Task<> NetworkPrompt() const {
        if (ShowNetworkPrompt)
            co_await ShowNetworkPrompt();
        else
            co_await eng::delay(1000, eng::Clock::Real);
    }
};

}
