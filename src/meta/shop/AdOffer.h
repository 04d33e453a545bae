#pragma once

#include "engine/app.h"
#include "engine/task.h"

namespace ZavUroz::FGUI {

enum class EAdConfirmType { WatchAd, Cancel, BuyCard };

// A reward in exchange for a video: the one entry for everybody who offers one.
//
//   if (co_await ADTool::Ins().CheckOrShowAdConfirmDialog(LanguageManager::GetString("AD_WATCH_Idle"), grant)) …
class ADTool {
public:
    static ADTool& Ins() { return eng::ins<ADTool>(); }

    // `grant` runs once, behind the film, as soon as the reward is earned, and is saved at once. It runs also when
    // whoever asked has gone meanwhile, so it belongs to rules, not to a window. The answer comes when the film has
    // closed; yes: `grant` has run. What shall not go on behind a film (a fight, a countdown) waits for the answer.
    // One film at a time: until then, whoever else asks gets a no and a tip. So a daily limit that is asked before
    // holds. Without an info the player has said yes already.
    eng::Task<bool> CheckOrShowAdConfirmDialog(std::string info, std::function<void()> grant);

    std::function<eng::Task<EAdConfirmType>(std::string info)>
        Confirm;  // the dialog; without one the video plays at once

private:
    eng::Task<bool> Offer(std::string info, std::function<void()> grant);
    bool isUnderWay_{};  // from the dialog until the film has closed or given up
    eng::Scope tasks_;
};

}
