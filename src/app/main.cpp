#include "app/Commands.h"
#include "app/Launcher.h"
#include "engine/play/script.h"
#include "framework/GameFacade.h"
#include "meta/common/GameConfig.h"
#include "meta/items/LedgerBook.h"
#include "ui/city/Arrival.h"

#include <algorithm>
#include <string_view>

int main(int argc, char** argv) {
    constexpr std::string_view testers = "--testers";  // who get a panel that gives and skips whatever they need
    char** end = std::remove(argv, argv + argc, testers);
    const bool isTesting = end != argv + argc;
    const auto open = [isTesting] {
        auto& settings = Tessel::GameFacade::Ins().Settings;
        if (isTesting) settings.IsOpenGM = true;
        eng::make<MainGame::Launcher>();
        RegisterCommands();
        if (eng::tryIns<eng::Script>()) eng::make<ZavUroz::LedgerBook>();
        // A script leads the player itself, unless it asks for the tutorial, and for what he is offered.
        eng::ins<ZavUroz::Arrival>().HasOffers = !eng::tryIns<eng::Script>();
        eng::ins<ZavUroz::CommonConfig>().isGuide = settings.IsOpenGuide && !eng::tryIns<eng::Script>();
    };
    return eng::play(int(end - argv), argv, open, testers);
}
