#pragma once

#include "engine/device/bridge.h"

namespace Tessel::SDK::Ads {

// Rewarded videos. Whoever offers one waits for it in a scope of its own and grants the reward when the answer is yes:
//
//   if (co_await ISSDK::Ins().ShowRewardedVideo()) GrantTickets();
class ISSDK {
public:
    static ISSDK& Ins() { return eng::ins<ISSDK>(); }

    void Init();

    // Yes: the reward is earned. It ends when the video has closed, failed, or does not begin.
    eng::Task<bool> ShowRewardedVideo();
    bool HadVideo() const { return hadVideo_; }  // the last request has shown one, to its end or not
    void LaunchTestSuite();  // for developers

    // Whoever grants rewards without a video: the ad-free month card, a developer's switch. The first yes counts.
    void Spare(std::function<bool()> holds) { spares_.push_back(std::move(holds)); }
    eng::Signal<> Watched;  // one more, with a video or without

private:
    struct Video {
        bool opened{}, rewarded{}, over{};
        bool awaited{true};
    };
    void Hear(Video&, std::string_view method, std::span<const eng::Value> arguments);

    eng::ForeignPtr kit_;
    std::vector<std::function<bool()>> spares_;
    bool hadVideo_{};
    int owed_{};  // rewards earned when nobody waited any more: the next request gets them at once
};

}
