#include "data/LocalDataManager.h"
#include "engine/device/audio.h"
#include "engine/play/test.h"
#include "meta/settings/SettingManager.h"
#include "meta/settings/SoundManager.h"
#include "TestFolder.h"

using namespace eng;
using namespace MainGame;
using Name = ZavUroz::SoundNameDefine;

namespace {

struct SoundTest : testing::Test {
    TestFolder folder;
    App app{eng::Setup{.data = folder.path + "/data", .prefs = folder.path + "/prefs", .scene = ""}};
    Audio& audio = ins<Audio>();
    Tessel::LocalDataManager& data = make<Tessel::LocalDataManager>();
    SoundManager& sounds = SoundManager::Ins();

    std::string Heard(Channel channel) {
        std::string all;
        for (const auto& name : audio.playing(channel)) all += name + " ";
        return all;
    }
};

}

TEST_F(SoundTest, ABurstOfEqualEffectsIsOneSound) {
    sounds.PlayEft(Name::BattleVictory);
    app.step(0.02f);
    sounds.PlayEft(Name::HeroHit);  // cuts off the fanfare
    EXPECT_EQ(Heard(Channel::Effects), "hero_hit ");
    sounds.StopEft();
    app.step(0.02f);
    sounds.PlayEft(Name::HeroHit);
    EXPECT_EQ(Heard(Channel::Effects), "");
    app.step(0.05f);
    sounds.PlayEft(Name::HeroHit);
    EXPECT_EQ(Heard(Channel::Effects), "hero_hit ");
    sounds.Play("Trumpet");
    EXPECT_EQ(Heard(Channel::Effects), "hero_hit ");
}

TEST_F(SoundTest, MusicReportsItsEnd) {
    bool over = false;
    app.tasks.start([](SoundManager* sounds, bool* over) -> Task<> {
        co_await sounds->PlayBgm(Name::BackgroundMusic);
        *over = true;
    }(&sounds, &over));
    EXPECT_EQ(Heard(Channel::Music), "music_city ");
    EXPECT_TRUE(app.stepUntil([&] { return over; }, 15));
    EXPECT_EQ(int(ins<Time>().now), int(load<Sound>("Sound/music_city")->seconds));
    sounds.PlayBgm(Name::BattleBackgroundMusic, true);
    sounds.PlayBgm(Name::Loading, true);
    EXPECT_EQ(Heard(Channel::Music), "loading ");
}

TEST_F(SoundTest, SkillsSoundTogetherUnlessEffectsAreOff) {
    sounds.PlaySkill("hero_hit");
    sounds.PlaySkill("BossWarning");  // waves use the names of the table
    EXPECT_EQ(Heard(Channel::Skills), "hero_hit boss_warning ");
    audio.stop(Channel::Skills);
    SettingManager::Ins().SetEftActive(false);
    sounds.PlaySkill("hero_hit");
    EXPECT_EQ(Heard(Channel::Skills), "");
}

// Every name that the code knows has its row, and every row its file.
TEST_F(SoundTest, AllSoundsAreThere) {
    for (int name = int(Name::Loading); name <= int(Name::TurnSelect); name++) {
        app.step(1);
        sounds.PlayEft(Name(name));
        EXPECT_NE(Heard(Channel::Effects), "") << nameOf(Name(name));
    }
}
