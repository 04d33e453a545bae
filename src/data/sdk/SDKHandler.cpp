#include "data/sdk/SDKHandler.h"

#include "data/Prompts.h"
#include "data/sdk/ISSDK.h"
#include "data/sdk/Reports.h"
#include "data/sdk/TASDK.h"
#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/http.h"
#include "framework/GameFacade.h"

#include <fmt/format.h>

namespace Tessel::SDK {
using Analytics::TASDK, eng::ins;
namespace TAEvents = Analytics::TAEvents;
namespace {

constexpr int automaticRetries = 3;
constexpr int longVisitSeconds = 120;
constexpr int latencyEveryMs = 60'000;

std::int64_t now() { return ins<eng::Time>().utc(); }

// After a failure: at once for the first times, then when the player says so.
eng::Task<> beforeRetry(const char* step, const SDKError& error, int& retries) {
    eng::log(eng::Level::Warning, fmt::format("{} failed: {} {}", step, error.Code, error.Error));
    if (retries++ >= automaticRetries) co_await Prompts::Ins().NetworkPrompt();
}

}

int PackageConfig::GetCPS_ID() {
    const bool release = GameFacade::Ins().Settings.APIEnvironment == Service::APIEnvironment::Release;
    return release ? 10002 : 10001;
}

void OnlineTimeCount::Resume() { resumeTime_ = now(); }

int OnlineTimeCount::UpdateOnlineTime() {
    auto& prefs = ins<eng::Prefs>();
    const int total = prefs.number("online_time") + int(now() - resumeTime_);
    prefs.note("online_time", total);
    resumeTime_ = now();
    return total;
}

SDKHandler::SDKHandler() {
    ins<OnlineTimeCount>().Resume();
    eng::make<OrbikG::RUVURA>();
    auto& bridge = ins<eng::Bridge>();
    bridge.callStatic("com.corvane.sdklibrary.AndroidKit", "init",
                      {bridge.listener("com.corvane.sdklibrary.IActivityLife", [this](std::string_view method, auto) {
                          if (method == "onResume") OnResume();
                          if (method == "onPause") OnPause();
                      })});
    TASDK::Ins().Init();
    Social::FBSDK::Ins().Init([this](const std::string& url) { OnAppLink(url); });
    Crash::CSSDK::Init();
    Perf::PSSDK::Init();
    Ads::ISSDK::Ins().Init();
    tasks_.start(ReportLatency());
}

eng::Task<> SDKHandler::InitVXSDK() {
    auto& account = OrbikG::RUVURA::Ins();
    while (const auto error = co_await account.Init("en")) co_await beforeRetry("SDK start", *error, initRetries_);
    for (;;) {
        login_ = co_await account.Login();
        if (!login_.Error) break;
        co_await beforeRetry("Login", *login_.Error, loginRetries_);
    }
    eng::log(eng::Level::Log, "Logged in as " + login_.Uid);
    AfterLogin();
}

void SDKHandler::AfterLogin() {
    auto& analytics = TASDK::Ins();
    auto& prefs = ins<eng::Prefs>();
    analytics.Login(login_.Uid);
    analytics.UserSetOnce("vx_account_id", login_.Uid);
    analytics.SetSuperProperties("vx_account_id", login_.Uid);
    if (!prefs.number("register")) {
        prefs.set("register", 1);
        const auto& time = ins<eng::Time>();
        if (login_.IsNew) analytics.Track(TAEvents::AccRegister, false);
        analytics.UserSetOnce("register_time", eng::dateText(eng::toDate(time.local()), "yyyy-MM-dd HH:mm:ss"));
        analytics.UserSetOnce("zone_offset", time.zoneHours());
        analytics.UserSetOnce("register_cid", PackageConfig::CID_Android);
        analytics.Track(TAEvents::Register, false);
        analytics.UserSet("current_level", 1);
    }
    analytics.Track(TAEvents::AccLogin, false);
    analytics.UserSet("cid", PackageConfig::CID_Android);
    analytics.UserSet("cps_id", PackageConfig::GetCPS_ID());
    analytics.SetSuperProperties("cid", PackageConfig::CID_Android);
    Perf::PSSDK::SetUserId(login_.Uid);
    Crash::CSSDK::SetUserId(login_.Uid);
    analytics.Track(TAEvents::StartGameLoadingStart, false);
}

void SDKHandler::ShowUpdateDialog() {
    auto& bridge = ins<eng::Bridge>();
    bridge.callStatic("com.corvane.sdklibrary.ui.UpdateDialog", "show",
                      {bridge.activity(), GameFacade::Ins().Settings.SDK.PackageName});
}

void SDKHandler::OnResume() {
    ins<OnlineTimeCount>().Resume();
    resumeTime_ = now();
}

void SDKHandler::OnPause() {
    if (resumeTime_ && now() - resumeTime_ > longVisitSeconds) TASDK::Ins().Track(TAEvents::AccLogout);
}

// The advertisement that brought the player: the link's path names it.
void SDKHandler::OnAppLink(const std::string& url) {
    if (url.empty()) return;
    const std::string tag = eng::urlPath(url).substr(1), whole = eng::base64(url);
    auto& analytics = TASDK::Ins();
    analytics.Track(ta::SetAdTag{.ad_tag = tag, .ad_tag_base64 = whole}, false);
    analytics.SetSuperProperties("ad_tag", tag);
    analytics.SetSuperProperties("ad_tag_base64", whole);
}

eng::Task<> SDKHandler::ReportLatency() {
    const std::string host = GameFacade::Ins().Settings.SDK.LatencyHost;
    if (host.empty()) co_return;
    for (bool isFound = false;; isFound = true) {
        const auto ping = co_await eng::ping(host);
        if (!ping && !isFound)
            co_return eng::log(eng::Level::Error, fmt::format("{} is not found: nobody measures the network", host));
        if (ping) Perf::PSSDK::Latency(int(ping->ms), ping->ip);
        co_await eng::delay(latencyEveryMs, eng::Clock::Real);
    }
}

}
