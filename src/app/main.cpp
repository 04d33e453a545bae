#include "app/Commands.h"
#include "app/Launcher.h"
#include "engine/play/play.h"

int main(int argc, char** argv) {
    return eng::play(argc, argv, [] {
        eng::make<MainGame::Launcher>();
        RegisterCommands();
    });
}
