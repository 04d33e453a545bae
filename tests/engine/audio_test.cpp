#include "engine/device/audio.h"
#include "engine/play/test.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <SDL.h>

using namespace eng;

namespace {

// Sounds of one second. Without a device nothing but their length is ever read.
struct AudioTest : testing::Test {
    std::filesystem::path root = testing::TempDir() + "audio_" + std::to_string(getpid());

    AudioTest() {
        constexpr std::string_view rate{"\x44\xAC\0\0", 4}, samples{"\x44\xAC\0\0\0\0\0\0", 8};
        std::filesystem::create_directories(root);
        for (auto name : {"city", "battle", "hit", "cast"})
            std::ofstream(root / (std::string(name) + ".ogg"))
                << "\x01vorbis" << std::string(5, '\0') << rate << "OggS" << std::string(2, '\0') << samples;
    }
    ~AudioTest() override { std::filesystem::remove_all(root); }

    using Names = std::vector<std::string>;
};

TEST_F(AudioTest, BooksAreKeptWithoutADevice) {
    App app({.assets = root, .scene = ""});
    auto& audio = ins<Audio>();
    const auto wait = [&](float seconds) { app.step(seconds); };

    EXPECT_GT(audio.play(Channel::Music, "city", true), 0);
    const int hit = audio.play(Channel::Effects, "hit");
    const int cast = audio.play(Channel::Skills, "cast");
    wait(.5f);
    EXPECT_EQ(audio.playing(Channel::Effects), Names{"hit"});
    audio.pause(Channel::Skills);
    wait(.6f);
    EXPECT_EQ(audio.playing(Channel::Effects), Names{});  // over
    audio.stop(hit);
    audio.resume(Channel::Skills);
    EXPECT_EQ(audio.playing(Channel::Skills), Names{"cast"});  // half of it was still to come
    audio.stop(cast);
    EXPECT_EQ(audio.playing(Channel::Skills), Names{});

    audio.play(Channel::Music, "battle", true);
    EXPECT_EQ(audio.playing(Channel::Music), Names{"battle"});
    audio.setPitch(2);
    audio.play(Channel::Effects, "hit");
    audio.play(Channel::Effects, "hit", true);
    audio.play(Channel::Skills, "cast");
    wait(.6f);
    EXPECT_EQ(audio.playing(Channel::Effects), Names{"hit"});  // the endless one
    EXPECT_EQ(audio.playing(Channel::Skills), Names{"cast"});  // pitch is for effects
    audio.stop(Channel::Effects);
    EXPECT_EQ(audio.playing(Channel::Effects), Names{});
    EXPECT_EQ(audio.playing(Channel::Music), Names{"battle"});

    EXPECT_EQ(audio.play(Channel::Effects, "absent"), 0);
    EXPECT_EQ(logged(Level::Error).size(), 1u);
}

TEST_F(AudioTest, ABusyBattleStaysARhythm) {
    App app({.assets = root, .scene = ""});
    auto& audio = ins<Audio>();
    audio.play(Channel::Effects, "cast", true);
    int heard = 0;
    for (int i = 0; i < 60; i++) {  // 28 hits in each frame
        for (int hit = 0; hit < 28; hit++) heard += audio.play(Channel::Effects, "hit") > 0;
        app.step(1 / 60.f);
    }
    EXPECT_EQ(heard, 5);  // each of them lasts a second
    EXPECT_EQ(audio.playing(Channel::Effects).front(), "cast");
}

TEST_F(AudioTest, ASilentMachineSaysSoOnce) {
    SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
    SDL_setenv("SDL_AUDIODRIVER", "none of this name", 1);
    App app({.window = true, .assets = root, .scene = ""});
    for (int i = 0; i < 3; i++) {
        EXPECT_GT(ins<Audio>().play(Channel::Effects, "hit"), 0);
        app.step(.1f);
    }
    EXPECT_EQ(ins<Audio>().playing(Channel::Effects).size(), 3u);
    EXPECT_EQ(logged(Level::Warning).size(), 1u);
    SDL_setenv("SDL_AUDIODRIVER", "", 1);
}

}
