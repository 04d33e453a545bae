#include "data/LocalDataManager.h"
#include "engine/assets.h"
#include "engine/device/device.h"
#include "engine/play/test.h"
#include "engine/ui/ui.h"
#include "meta/settings/SettingManager.h"
#include "TestFolder.h"

using namespace eng;
using namespace MainGame;
using Tessel::LanguageEnum;

namespace {

struct SettingsTest : testing::Test {
    void Start(const std::string& deviceLanguage) {
        app.reset();
        app.emplace(eng::Setup{.data = folder.path + "/data", .prefs = folder.path + "/prefs.json", .scene = ""});
        ins<Device>().language = deviceLanguage;
        make<Tessel::LocalDataManager>();
        SettingManager::Ins().Init();
    }
    TestFolder folder;
    std::optional<App> app;
};

}

TEST_F(SettingsTest, ANewPlayerGetsTheLanguageOfTheDevice) {
    struct Case {
        const char* device;
        LanguageEnum language;
        const char* font;
        const char* code;
    };
    const Case cases[] = {{"ms-MY", LanguageEnum::Malay, "Font_Malay", "ms"},
                          {"ms-SG", LanguageEnum::English, "Font_English", "en"},
                          {"zh-Hant", LanguageEnum::Chinese, "Font_Chinese", "zh-Hant"},
                          {"id-ID", LanguageEnum::Indonesian, "Font_Indonesian", "in"},
                          {"de", LanguageEnum::English, "Font_English", "en"}};
    for (auto [device, language, font, code] : cases) {
        std::filesystem::remove_all(folder.path + "/data");
        Start(device);
        auto& settings = SettingManager::Ins();
        EXPECT_EQ(settings.GetLanguageType(), language);
        EXPECT_FALSE(settings.SetLanguageType(language));
        EXPECT_EQ(settings.Data().LangueType, int(language));
        EXPECT_EQ(ins<Fonts>().standard, font);
        EXPECT_STREQ(settings.GetLanguageEnum(), code);
    }
}

TEST_F(SettingsTest, OutliveARestart) {
    Start("en");
    auto& settings = SettingManager::Ins();
    EXPECT_TRUE(settings.GetBgmActive());
    EXPECT_FALSE(settings.SetLanguageType(LanguageEnum::English));
    EXPECT_TRUE(settings.SetLanguageType(LanguageEnum::Thai));
    EXPECT_FALSE(settings.SetLanguageType(LanguageEnum(6)));
    settings.SetBgmActive(false);
    settings.SetEftActive(false);
    EXPECT_FALSE(ins<ui::Ui>().sounds);
    Tessel::LocalDataManager::Ins().CheckSave();

    Start("en");
    auto& again = SettingManager::Ins();
    EXPECT_EQ(again.GetLanguageType(), LanguageEnum::Thai);
    EXPECT_FALSE(again.GetBgmActive());
    EXPECT_FALSE(again.GetEftActive());
    EXPECT_FALSE(ins<ui::Ui>().sounds);
    again.SetEftActive(true);
    EXPECT_TRUE(ins<ui::Ui>().sounds);
}

TEST_F(SettingsTest, SharingIsRewardedOnce) {
    Start("en");
    auto& settings = SettingManager::Ins();
    EXPECT_EQ(settings.GetShareFacebookState(), 1);
    settings.Data().FirstShareFacebookData = std::vector{2025, 3, 1, 12, 0, 0};
    EXPECT_EQ(settings.GetShareFacebookState(), 2);
    settings.Data().IsGetShareFacebookReward = true;
    EXPECT_EQ(settings.GetShareFacebookState(), 3);
    EXPECT_EQ(settings.GetShareDiscardState(), 1);
}
