#pragma once

#include "engine/events.h"
#include "engine/fields.h"
#include "framework/Names.h"

namespace Tessel {
class IUIPresenter;

enum class LanguageEnum { English, Chinese, Malay, Vietnamese, Thai, Indonesian };
NAMES(LanguageEnum, English, Chinese, Malay, Vietnamese, Thai, Indonesian)
inline constexpr int languageCount = int(LanguageEnum::Indonesian) + 1;

namespace Service {
enum class APIEnvironment { QA, Release };
NAMES(APIEnvironment, QA, Release)
}

// The game server of one environment.
struct ServerSettings {
    std::string Host;       // https, or this machine; without a slash at the end
    std::string AppKey;     // signs requests
    std::string CipherKey;  // encrypts cloud saves; 32 characters
};
FIELDS(ServerSettings, Host, AppKey, CipherKey)

// Ids and addresses of the services that the device SDK talks to.
struct SDKSettings {
    std::string PackageName;  // in the store
    std::string AnalyticsAppId, AnalyticsUrlMainland, AnalyticsUrlOversea;
    std::string AdAppKey;
    std::string CrashAppId, CrashUploadUrl;
    std::string PerfAppId, LatencyHost;
};
FIELDS(SDKSettings, PackageName, AnalyticsAppId, AnalyticsUrlMainland, AnalyticsUrlOversea, AdAppKey, CrashAppId,
       CrashUploadUrl, PerfAppId, LatencyHost)

// What a build is made with: Assets/GameRes/gameSettings.json. Keys and addresses of outside services stand there and
// never in the source.
struct GameSettings {
    bool SimulationOnEditor{};  // on a desktop: nobody logs in, GAME_SETTING_USERID in the preferences is the player
    int TargetFPS{60};
    int PlayMode{1};
    bool IsShowLog{};
    bool IsTADebug{};
    bool IsOpenGM{};
    bool IsOpenGuide{};
    bool IsUseInitLanguage{};
    LanguageEnum Language{};
    bool IsCatchException{};
    std::string AppVer;
    std::string VersionUrl;  // a text file that says which version is the newest: an https address, or a path on the
                             // game server like "/version.txt"; "": nobody asks
    std::string DataVer;
    int ApkCnt{};
    int VersionCode{};
    Service::APIEnvironment APIEnvironment{};
    ServerSettings QA, Release;
    SDKSettings SDK;

    const ServerSettings& Server() const { return APIEnvironment == Service::APIEnvironment::Release ? Release : QA; }
};
FIELDS(GameSettings, SimulationOnEditor, TargetFPS, PlayMode, IsShowLog, IsTADebug, IsOpenGM, IsOpenGuide,
       IsUseInitLanguage, Language, IsCatchException, AppVer, VersionUrl, DataVer, ApkCnt, VersionCode, APIEnvironment,
       QA, Release, SDK)

// Who plays on which device, and with which build.
struct GameFacade {
    GameFacade();
    static GameFacade& Ins();

    GameSettings Settings;
    std::string UID;
    std::string DevID;
    std::string DataVer;
    bool IsDebug{true};

    // Asks the game to leave: the city explains the code to the player. 1002 also loads the cloud save at the next
    // start.
    void ExitApp(int errorCode);
};

struct ExitAppEvent {
    int ErrorCode{};
};
struct UIEventMsg {
    IUIPresenter* Presenter{};  // of the window
};

// The framework's own among the events of the whole game.
namespace TesselEventConfig {
inline constexpr eng::Event<UIEventMsg> OpenWindow{-1};
inline constexpr eng::Event<UIEventMsg> CloseWindow{-2};
inline constexpr eng::Event<ExitAppEvent> ExitApplication{99999};
}

// Events by name: one bus for the whole game, and one for each fighter of a battle.
struct EventController : eng::Bus<std::string> {
    static EventController& Ins() { return eng::ins<EventController>(); }
};

}
