#include "data/sdk/Reports.h"

#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "framework/GameFacade.h"

#include <fmt/format.h>

namespace Tessel::SDK {
using eng::Bridge, eng::ins, eng::Value;

void Social::FBSDK::Call(std::string_view method, std::vector<Value> arguments) {
    if (!kit_) return eng::log(eng::Level::Error, "The social SDK is not initialised");
    kit_->call(method, arguments);
}

void Social::FBSDK::Init(std::function<void(const std::string&)> appLink) {
    auto& bridge = ins<Bridge>();
    kit_ = bridge.instance("com.corvane.sdklibrary.fb.FBKit");
    const auto heard = [appLink](std::string_view, std::span<const Value> arguments) {
        appLink(eng::valueOr<std::string>(arguments, 0));
    };
    Call("init", {bridge.activity(),
                  bridge.listener("com.corvane.sdklibrary.fb.FBKitCallback$IFetchDeferredAppLinkData", heard)});
}

void Social::FBSDK::LogEvent(const char* eventName) { Call("logEvent", {std::string(eventName)}); }

void Social::FBSDK::LogFirst(const char* eventName) {
    auto& prefs = ins<eng::Prefs>();
    if (prefs.number(eventName)) return;
    prefs.set(eventName, 1);
    LogEvent(eventName);
}

void Social::FBSDK::LogPurchase(double price, const std::string& currency, int numItems, const std::string& productId) {
    Call("logPurchase", {price, currency, std::int64_t{numItems}, productId});
}

void Crash::CSSDK::Init() {
    const auto& settings = GameFacade::Ins().Settings.SDK;
    auto& bridge = ins<Bridge>();
    bridge.callStatic("Crash", "setUrl", {settings.CrashUploadUrl});
    bridge.callStatic("Crash", "init", {settings.CrashAppId});
    bridge.callStatic("Crash", "catchAll");
}
void Crash::CSSDK::SetUserId(const std::string& uid) { ins<Bridge>().callStatic("Crash", "setUser", {uid}); }

static void Mark(std::string_view step, std::vector<Value> arguments = {}, std::string_view told = {}) {
    eng::log(eng::Level::Log, fmt::format("Perf {}{}", step, told));
    ins<Bridge>().callStatic("Perf", step, std::move(arguments));
}
void Perf::PSSDK::Init() { Mark("init", {GameFacade::Ins().Settings.SDK.PerfAppId}); }
void Perf::PSSDK::SetUserId(const std::string& uid) { Mark("setUser", {uid}, " " + uid); }
void Perf::PSSDK::OnLoadScene(const std::string& sceneName) { Mark("sceneStart", {sceneName}); }
void Perf::PSSDK::OnLoadSceneCompleted() { Mark("sceneLoaded"); }
void Perf::PSSDK::OnSceneFin() { Mark("sceneEnd"); }
void Perf::PSSDK::Latency(int ms, const std::string& ip) {
    Mark("latency", {std::int64_t{ms}, ip}, fmt::format(" {} ms", ms));
}

namespace Perf {

// Lies in a scene file: <PerfSceneMark SceneName="City"/> measures how long the scene loads and how it runs.
class PerfSceneMark : public eng::Behaviour {
public:
    std::string SceneName;
    void onCreate() override { PSSDK::OnLoadScene(SceneName); }
    void onDestroy() override { PSSDK::OnSceneFin(); }
};
BEHAVIOUR(PerfSceneMark, SceneName)

}
}
