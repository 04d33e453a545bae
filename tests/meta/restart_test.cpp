#include "data/LocalDataManager.h"
#include "engine/play/play.h"
#include "engine/play/test.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SettingManager.h"
#include "meta/settings/SoundManager.h"
#include "TestFolder.h"

using namespace eng;
using namespace MainGame;
using namespace Tessel;

namespace {

struct PorchPresenter : BasePersenter<> {
    void OnOpened() {}
};
WINDOW(Porch, "PorchWin", UILayer::PopWin, CacheTime::Once)

struct PorchScene : BaseScene {
    PorchScene() : BaseScene("City", "Scenes/Porch") {}
    Task<> OnLoading() override {
        UIManager::Ins().ShowWindow<PorchPresenter>();
        co_return;
    }
};

void Open() {
    make<LocalDataManager>().SetEnabled(true);
    make<UIManager>();
    make<SceneManager>().LoadScene<PorchScene>();
    auto& managers = make<ManagerHost>();
    managers.AddManager(SoundManager::Ins());
    managers.AddManager(LanguageManager::Ins());
    managers.AddManager(SettingManager::Ins());
    managers.Init();
}

}

// A new language shows when the scene is loaded anew, and all settings are found again after a restart.
TEST(Settings, ShowAndLast) {
    TestFolder folder;
    const std::string assets = folder.path + "/assets";
    std::filesystem::copy("Assets/GameRes", assets, std::filesystem::copy_options::recursive);
    folder.Write("assets/Scenes/Porch.xml", "<scene/>");
    folder.Write("assets/Scenes/Loading.xml", "<scene/>");
    folder.Write("assets/FGUIPackages/PorchWin/PorchWin.xml", R"(<package>
        <component name="Main"><button name="bell" size="400,99" title="@SETTING_TITLE"/></component>
    </package>)");
    folder.Write("script.txt", R"(
        wait Porch
        expect Porch/bell "Settings"
        tap Porch/bell
        run 0.02
        check sound click_the_button = heard
        do effects off
        run 1
        tap Porch/bell
        run 0.02
        check sound click_the_button = silent

        do language Thai
        wait Porch
        expect Porch/bell "ตั้งค่า"
        do music off
        run 2
        kill

        wait Porch
        expect Porch/bell "ตั้งค่า"
        check language = Thai
        check music = off
        check effects = off
        do effects on
        tap Porch/bell
        run 0.02
        check sound click_the_button = heard
    )");
    eng::Setup setup{.width = 270, .height = 480, .assets = assets, .scene = ""};
    EXPECT_EQ(play(setup, {.script = folder.path + "/script.txt", .shots = folder.path}, folder.path + "/device", Open),
              0);
}
