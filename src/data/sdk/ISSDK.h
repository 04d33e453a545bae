#pragma once

#include "engine/device/bridge.h"
#include "framework/Names.h"

namespace Tessel::SDK::Ads {

// Rewarded videos, one at a time.
class ISSDK {
public:
    static ISSDK& Ins() { return eng::ins<ISSDK>(); }

    void Init();

    // `earned` runs once, as soon as the reward is told, behind the video: a phone may end the game there. The answer
    // comes when the video has closed, failed, or does not begin; yes: it was earned. Until the video opens, no touch
    // reaches the game.
    eng::Task<bool> ShowRewardedVideo(std::function<void()> earned);
    bool IsRewardedVideoAvailable() const;       // the service has one ready
    bool HadVideo() const { return hadVideo_; }  // the last request has shown one, to its end or not
    void LaunchTestSuite();                      // for developers

    // Whoever grants rewards without a video: the ad-free month card, a developer's switch. The first yes counts.
    // `instead`: what is shown in its place.
    void Spare(std::function<bool()> holds, std::function<eng::Task<>()> instead = {}) {
        spares_.push_back({std::move(holds), std::move(instead)});
    }
    eng::Signal<> Watched;  // one more, with a video or without

private:
    struct Video {
        bool opened{}, rewarded{}, over{};
    };
    void Hear(Video&, std::string_view method, std::span<const eng::Value> arguments);
    void Pay();

    eng::ForeignPtr kit_;
    struct Spared {
        std::function<bool()> holds;
        std::function<eng::Task<>()> instead;
    };
    std::vector<Spared> spares_;
    bool hadVideo_{};
    std::optional<bool> isReady_;   // one more video, heard just now
    std::function<void()> earned_;  // of the request that waits, and none once it has been paid
    std::function<void()> late_;    // of the last request, when its video had not begun in time: it may still
    int owed_{};                    // rewards earned when nobody waited any more: the next request gets them at once
};

}
