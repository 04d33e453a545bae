#include "data/sdk/ISSDK.h"

#include "data/Prompts.h"
#include "data/sdk/Reports.h"
#include "data/sdk/TASDK.h"
#include "framework/GameFacade.h"

#include <algorithm>
#include <fmt/format.h>

namespace Tessel::SDK::Ads {
using eng::Bridge, eng::ins, eng::Value, eng::valueOr;
namespace {

constexpr float longestSilence = 20;  // seconds before a video begins
constexpr float longestReward = 1;    // seconds that a reward may arrive after its video has closed
constexpr const char* placement = "DefaultRewardedVideo";

eng::Task<> Holds(std::function<bool()> what) { co_await eng::until(std::move(what)); }

}

void ISSDK::Init() {
    auto& bridge = ins<Bridge>();
    kit_ = bridge.instance("com.corvane.sdklibrary.is.ISKit");
    if (kit_) kit_->call("initSDK", std::vector<Value>{bridge.activity(), GameFacade::Ins().Settings.SDK.AdAppKey});
}

eng::Task<bool> ISSDK::ShowRewardedVideo(std::function<void()> earned) {
    hadVideo_ = false;
    if (owed_ > 0) {
        --owed_;
        earned();
        co_return true;
    }
    const auto spared = std::ranges::find_if(spares_, [](const auto& each) { return each.holds(); });
    if (spared != spares_.end()) {
        eng::log(eng::Level::Log, "免广告 (this reward needs no film)");
        if (const auto instead = spared->instead) co_await instead();
        Watched();
        earned();
        co_return true;
    }
    if (!kit_) {
        eng::log(eng::Level::Error, "ISSDK未初始化 (the ads are not ready)");
        co_return false;
    }
    late_ = nullptr;
    earned_ = std::move(earned);
    const eng::Defer leave{[this] { earned_ = nullptr; }};
    const auto isPaid = [this] { return !earned_; };
    const auto video = std::make_shared<Video>();
    const auto listener = ins<Bridge>().listener(
        "com.corvane.sdklibrary.is.ISKitCallback$IRewardedVideoListener",
        [this, video](std::string_view method, std::span<const Value> arguments) { Hear(*video, method, arguments); });
    {
        const auto cover = Prompts::Ins().Cover();
        const Value shown = kit_->call("showRewardedVideo", std::vector<Value>{std::string(placement), listener});
        if (shown != Value{true}) co_return false;
        co_await eng::withTimeout(Holds([video] { return video->opened || video->over; }), longestSilence);
    }
    if (video->opened) co_await eng::until([video] { return video->over; });
    if (video->opened) co_await eng::withTimeout(Holds(isPaid), longestReward);
    if (!video->over) late_ = earned_;
    co_return isPaid();
}

// Each reward pays the request that waits, or the last one that has given up waiting, whichever video it is for: one
// that begins late is not lost, and no request is paid twice.
void ISSDK::Pay() {
    Watched();
    if (!earned_ && !late_) {
        ++owed_;
        return;
    }
    std::exchange(earned_ ? earned_ : late_, nullptr)();
}

void ISSDK::Hear(Video& video, std::string_view method, std::span<const Value> arguments) {
    static constexpr std::pair<std::string_view, const char*> lines[]{
        {"onRewardedVideoAdOpened", "打开广告 (a film begins)"},
        {"onRewardedVideoAdRewarded", "获得广告奖励 (its reward was earned)"},
        {"onRewardedVideoAdClosed", "关闭广告 (the film is closed)"},
        {"onRewardedVideoAdClicked", "点击广告 (somebody tapped the film)"},
        {"onRewardedVideoAvailabilityChanged", "广告可用性变化 (a film is ready, or none is)"}};
    for (const auto& [event, line] : lines)
        if (event == method) eng::log(eng::Level::Log, line);
    if (method == "onRewardedVideoAdOpened") {
        video.opened = hadVideo_ = true;
        Social::FBSDK::Ins().LogFirst(Social::FBEvent::AdImpression);
    } else if (method == "onRewardedVideoAdRewarded") {
        if (!std::exchange(video.rewarded, true)) Pay();
    } else if (method == "onRewardedVideoAdClosed") {
        video.over = true;
    } else if (method == "onRewardedVideoAdShowFailed") {
        eng::log(eng::Level::Warning,
                 fmt::format("广告显示失败，code: {} message: {} (no film)", valueOr<std::int64_t>(arguments, 0),
                             valueOr<std::string>(arguments, 1)));
        video.over = true;
    } else if (method == "onRewardedVideoAdClicked") {
        Social::FBSDK::Ins().LogEvent(Social::FBEvent::AdClick);
    } else if (method == "onRewardedVideoAvailabilityChanged") {
        if (std::exchange(isReady_, valueOr<bool>(arguments, 0))) return;  // of several at once the last one counts
        eng::App::current().post([this] {
            Analytics::TASDK::Ins().Track(ta::AdGet{.ad_get_result = *std::exchange(isReady_, std::nullopt)});
        });
    }
}

bool ISSDK::IsRewardedVideoAvailable() const {
    return kit_ && kit_->call("isRewardedVideoAvailable", std::vector<Value>{}) == Value{true};
}

void ISSDK::LaunchTestSuite() {
    if (kit_) kit_->call("launchTestSuite", std::vector<Value>{ins<Bridge>().activity()});
}

}
