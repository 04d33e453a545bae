#pragma once

#include "data/sdk/RUVURA.h"

namespace Tessel::SDK {

// Where a copy of the game comes from.
namespace PackageConfig {
constexpr int CID_Android = 1;
int GetCPS_ID();
}

// Seconds in the foreground, counted from one analytics event to the next.
class OnlineTimeCount {
public:
    OnlineTimeCount() { Resume(); }
    void Resume();
    int UpdateOnlineTime();  // returns the new total

private:
    std::int64_t resumeTime_;
};

// Owns the SDKs of the device for the life of the process: starts them, logs the player in, and hears when the game
// goes into the background.
class SDKHandler {
public:
    static SDKHandler& Ins() { return eng::ins<SDKHandler>(); }

    SDKHandler();  // starts analytics, ads, social, crash and performance SDKs

    // Ends when the player is logged in. A failure is repeated three times in the life of the process; after that the
    // player decides when to try again.
    eng::Task<> InitVXSDK();
    const std::string& UID() const { return login_.Uid; }

    static void ShowUpdateDialog();  // the store's page of this game

private:
    void OnResume();
    void OnPause();
    void AfterLogin();
    void OnAppLink(const std::string& url);
    eng::Task<> ReportLatency();

    OrbikG::LoginResult login_;
    int initRetries_{}, loginRetries_{};
    std::int64_t resumeTime_{};
    eng::Scope tasks_;
};

}
