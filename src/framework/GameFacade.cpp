#include "framework/GameFacade.h"

#include "engine/assets.h"
#include "engine/device.h"

namespace Tessel {

GameFacade::GameFacade() {
    auto text = eng::load<std::string>("gameSettings.json");
    if (!text || !eng::fromJson(*text, Settings))
        eng::log(eng::Level::Error, "gameSettings.json is missing or unreadable");
    DataVer = Settings.DataVer;
}

GameFacade& GameFacade::Ins() { return eng::ins<GameFacade>(); }

void GameFacade::ExitApp(int errorCode) {
    if (errorCode == 1002) eng::ins<eng::Prefs>().set("GAME_SETTING_LOAD_SERVER", std::string("true"));
    eng::ins<eng::Events>().send(TesselEventConfig::ExitApplication, ExitAppEvent{errorCode});
}

}
