#include "framework/GameFacade.h"

#include "engine/assets.h"
#include "engine/device/device.h"

namespace Tessel {

GameFacade::GameFacade() {
    auto text = eng::load<std::string>("gameSettings.json");
    if (!text || !eng::fromJson(*text, Settings))
        eng::log(eng::Level::Error, "gameSettings.json is missing or unreadable");
    // Without an address the game plays on the local server that was started with it.
    const char* local = std::getenv("GAME_SERVER");
    if (Settings.QA.Host.empty() && local) Settings.QA.Host = local;
    if (Settings.VersionUrl.starts_with('/')) Settings.VersionUrl.insert(0, Settings.Server().Host);
    for (std::string* address : {&Settings.QA.Host, &Settings.Release.Host, &Settings.VersionUrl}) {
        if (address->empty() || address->starts_with("https://") || address->starts_with("http://127.0.0.1:")) continue;
        eng::log(eng::Level::Error, "the game talks over https, or to this machine: " + *address);
        address->clear();
    }
    DataVer = Settings.DataVer;
}

GameFacade& GameFacade::Ins() { return eng::ins<GameFacade>(); }

void GameFacade::ExitApp(int errorCode) {
    if (errorCode == 1002) eng::ins<eng::Prefs>().set("GAME_SETTING_LOAD_SERVER", std::string("true"));
    eng::ins<eng::Events>().send(TesselEventConfig::ExitApplication, {errorCode});
}

}
