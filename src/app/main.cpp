#include "app/Commands.h"
#include "app/Launcher.h"
#include "engine/play/script.h"
#include "framework/GameFacade.h"
#include "meta/common/GameConfig.h"
#include "ui/city/Arrival.h"

int main(int argc, char** argv) {
    return eng::play(argc, argv, [] {
        eng::make<MainGame::Launcher>();
        RegisterCommands();
        // A script leads the player itself, unless it asks for the tutorial, and for what he is offered.
        eng::ins<ZavUroz::Arrival>().HasOffers = !eng::tryIns<eng::Script>();
        eng::ins<ZavUroz::CommonConfig>().isGuide =
            Tessel::GameFacade::Ins().Settings.IsOpenGuide && !eng::tryIns<eng::Script>();
    });
}
