#pragma once

#include "engine/device/bridge.h"
#include "framework/Names.h"

namespace Tessel::SDK {

namespace Social {

// Events that belong to the first time something happens. Each is sent once on a device.
namespace FBEvent {
inline constexpr const char* FbMobileLevelAchieved = "fb_mobile_level_achieved";
inline constexpr const char* FbMobileCompleteRegistration = "fb_mobile_complete_registration";
inline constexpr const char* FbMobileTutorialCompletion = "fb_mobile_tutorial_completion";
inline constexpr const char* FbMobileSpentCredits = "fb_mobile_spent_credits";
inline constexpr const char* AdImpression = "AdImpression";
inline constexpr const char* AdClick = "AdClick";  // each time
}

// The social network's SDK: which advertisement brought a player, and what became of them.
class FBSDK {
public:
    static FBSDK& Ins() { return eng::ins<FBSDK>(); }

    void Init(std::function<void(const std::string& url)> appLink);
    void LogEvent(const char* eventName);
    void LogFirst(const char* eventName);  // only once on this device
    void LogPurchase(double price, const std::string& currency, int numItems, const std::string& productId);

private:
    void Call(std::string_view method, std::vector<eng::Value> arguments);
    eng::ForeignPtr kit_;
};

}

namespace Crash::CSSDK {
void Init();
void SetUserId(const std::string& uid);
}

// Marks what takes time. A scene is loaded from LoadScene on and in use until SceneFin.
namespace Perf::PSSDK {
void Init();
void SetUserId(const std::string& uid);
void OnLoadScene(const std::string& sceneName);
void OnLoadSceneCompleted();
void OnSceneFin();
void Latency(int ms, const std::string& ip);
}

}
