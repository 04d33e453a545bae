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

    // Yes: the reward is earned, and `grant` has run, once. It runs also when whoever asked has gone meanwhile, so it
    // belongs to rules, not to a window. Without an info the player has said yes already.
    eng::Task<bool> CheckOrShowAdConfirmDialog(std::string info, std::function<void()> grant);

    std::function<eng::Task<EAdConfirmType>(std::string info)>
        Confirm;  // the dialog; without one the video plays at once

private:
    eng::Task<bool> Offer(std::string info, std::function<void()> grant);
    eng::Scope tasks_;
};

}
