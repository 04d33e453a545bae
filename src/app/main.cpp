#include "app/Commands.h"
#include "app/demo.h"
#include "engine/play.h"
#include "framework/UIManager.h"

int main(int argc, char** argv) {
    return eng::play(argc, argv, [] {
        eng::make<Tessel::UIManager>();
        RegisterCommands();
        demo::open();
    });
}
