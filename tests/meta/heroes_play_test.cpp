#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "engine/play/play.h"
#include "framework/SceneManager.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/HeroCommands.h"
#include "meta/hero/HeroRoleManager.h"
#include "TestFolder.h"

using namespace ZavUroz;

namespace {

void Open() {
    Tessel::SDK::Analytics::TASDK::Ins().Init();
    eng::make<Tessel::LocalDataManager>().SetEnabled(true);
    eng::make<Tessel::SceneManager>();
    auto& managers = eng::make<Tessel::ManagerHost>();
    managers.AddManager(HeroRoleManager::Ins());
    managers.AddManager(DivineTreeManager::Ins());
    managers.Init();
    RegisterHeroCommands();
}

}

// A player's heroes and fruits, with the game's own tables, and all of it again after a restart.
TEST(Heroes, ArePlayed) {
    TestFolder folder;
    folder.Write("script.txt", R"(
        check heroes = 4
        check formation = "1 2 3 4 0 0 0 0"
        check attribute 1 BasicAtk = 12

        do hero 506001 3
        check heroes = 7
        do compose 1
        check heroes = 5
        check hero 1 = 506002
        do train 1 4
        check attribute 1 BasicAtk = 27
        do place 1 3
        do unplace 2
        check formation = "0 0 3 1 0 0 0 0"

        do fruit 1000001 2
        do fruit 1000003
        do attach 1000001
        do attach 1000003
        check tree 1 = "1000001 1000003 0 0 0"
        run 2
        kill

        check heroes = 5
        check formation = "0 0 3 1 0 0 0 0"
        check hero 1 = 506002
        check herolevel 1 = 4
        check tree 1 = "1000001 1000003 0 0 0"
        do detach 1000001
        check tree 1 = "0 1000003 0 0 0"

        do return 1
        check heroes = 7
        check formation = "0 0 3 10 0 0 0 0"
        check hero 10 = 506001
        check herolevel 10 = 1
    )");
    EXPECT_EQ(eng::play({.scene = ""}, {.script = folder.path + "/script.txt", .shots = folder.path},
                        folder.path + "/device", Open),
              0);
}
