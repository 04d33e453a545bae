#include "data/sdk/TASDK.h"

#include "data/HotFixManager.h"
#include "data/sdk/SDKHandler.h"
#include "framework/GameFacade.h"

namespace Tessel::SDK::Analytics {
using eng::ins;

// Dashboards are fed with this form, the blank before the colon included.
std::string TASDK::OneJson(std::string_view key, const std::string& text) {
    return '{' + eng::toJson(std::string(key)) + " :" + eng::toJson(text) + '}';
}
std::string TASDK::OneJson(std::string_view key, int number) {
    return '{' + eng::toJson(std::string(key)) + " :" + std::to_string(number) + '}';
}

void TASDK::Call(std::string_view method, std::vector<eng::Value> arguments) {
    if (!kit_) return eng::log(eng::Level::Error, "TASDK未初始化 (the analytics are not ready)");
    kit_->call(method, arguments);
}

void TASDK::Init() {
    auto& bridge = ins<eng::Bridge>();
    kit_ = bridge.instance("com.corvane.sdklibrary.ta.TAKit");
    const GameSettings& settings = GameFacade::Ins().Settings;
    if (settings.IsTADebug) eng::log(eng::Level::Warning, "Analytics run in debug mode");
    const bool release = settings.APIEnvironment == Service::APIEnvironment::Release;
    Call("initSDK",
         {bridge.activity(), settings.SDK.AnalyticsAppId,
          release ? settings.SDK.AnalyticsUrlOversea : settings.SDK.AnalyticsUrlMainland, settings.IsTADebug});
    SetSuperProperties("fpkid", PackageConfig::GetCPS_ID());
}

void TASDK::Login(const std::string& uid) { Call("login", {uid}); }

void TASDK::SetSuperProperties(std::string_view key, const std::string& text) {
    Call("setSuperProperties", {OneJson(key, text)});
}
void TASDK::SetSuperProperties(std::string_view key, int number) { Call("setSuperProperties", {OneJson(key, number)}); }

void TASDK::Track(const std::string& eventName, bool containSuperProperties) {
    if (containSuperProperties) RefreshSuperProperties();
    Call("track", {eventName});
}

void TASDK::TrackJson(const char* eventName, std::string json, bool containSuperProperties) {
    if (containSuperProperties) RefreshSuperProperties();
    Call("track", {std::string(eventName), std::move(json)});
}

void TASDK::RefreshSuperProperties() {
    for (const auto& tell : tellers_) tell(state_);
    SetSuperProperties("level", state_.level);
    SetSuperProperties("gold", state_.gold);
    SetSuperProperties("dia", state_.dia);
    SetSuperProperties("online_time", ins<OnlineTimeCount>().UpdateOnlineTime());
    SetSuperProperties("is_vip", state_.is_vip ? "True" : "False");
    SetSuperProperties("cfg_v", Scripts::Modules::HotFix::HotFixManager::Ins().HotFixVersion());
    SetSuperProperties("frid", state_.frid);
}

}
