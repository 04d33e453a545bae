// Writes the music and the sounds of the game. To change one, change its line below, then (with libvorbis-dev):
//
//   clang++-19 -std=c++20 Assets/sounds.cpp -lvorbisenc -lvorbis -logg -o sounds
//   ./sounds Assets/GameRes/Sound
//
// seed_hit, lance_hit, pod_hit, spark_hit, splash_hit, thorn_hit and tulip_call have no line: their files are all
// there is.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iterator>
#include <random>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>
#include <vorbis/vorbisenc.h>

namespace {

constexpr int rate = 22050;
constexpr double tau = 6.283185307;

// A sound in the making. What reaches over the end of a loop goes on at its beginning.
struct Track {
    explicit Track(double seconds, bool isLoop = false) : samples(std::size_t(seconds * rate)), isLoop(isLoop) {}
    std::vector<float> samples;
    bool isLoop;

    void Add(std::size_t at, double value) {
        if (at < samples.size())
            samples[at] += float(value);
        else if (isLoop)
            samples[at % samples.size()] += float(value);
    }

    // A glide from one pitch to another, fading away. `buzz`: 0 is a flute, 1 a game console.
    void Tone(double at, double seconds, double from, double to, double volume, double buzz = 0) {
        double phase = 0;
        for (int i = 0, count = int(seconds * rate); i < count; i++) {
            double part = double(i) / count;
            phase += tau * from * std::pow(to / from, part) / rate;
            double wave = std::sin(phase) + buzz * (std::sin(3 * phase) / 3 + std::sin(5 * phase) / 5);
            double fade = std::min(part * 30, 1.0) * (1 - part) * (1 - part);
            Add(std::size_t(at * rate) + i, wave * fade * volume);
        }
    }

    // A plucked string: its higher tones fade first.
    void Pluck(double at, double hertz, double volume) {
        for (int i = 0; i < 2 * rate; i++) {
            double time = double(i) / rate, wave = 0;
            for (int tone = 1; tone <= 6; tone++)
                wave += std::sin(tau * tone * hertz * time) / tone * std::exp(-time * (1.5 + 2 * tone));
            Add(std::size_t(at * rate) + i, wave * std::min(time * 300, 1.0) * volume);
        }
    }

    // Something soft that is struck: a drum, a hit, a cloth. A greater `edge` is brighter.
    void Thud(double at, double seconds, double volume, double edge) {
        double soft = 0;
        for (int i = 0, count = int(seconds * rate); i < count; i++) {
            soft += (noise(random) - soft) * edge;
            double left = 1 - double(i) / count;
            Add(std::size_t(at * rate) + i, soft * left * left * left * volume);
        }
    }

    std::minstd_rand random{7};
    std::uniform_real_distribution<double> noise{-1, 1};
};

// "c4", "f#3"
double Hertz(std::string_view note) {
    constexpr std::string_view names = "c d ef g a b";
    int key = int(names.find(note[0])) + (note[1] == '#');
    return 440 * std::pow(2, (key - 9) / 12.0 + (note.back() - '4'));
}

void Write(const std::string& file, Track& track) {
    float loudest = 0.01f;
    for (float sample : track.samples) loudest = std::max(loudest, std::abs(sample));

    vorbis_info info;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, 1, rate, track.isLoop ? -0.1f : 0.1f);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    FILE* out = std::fopen(file.c_str(), "wb");
    if (!out) return std::perror(file.c_str());
    auto page = [&](auto next) {
        for (ogg_page page; next(&stream, &page);) {
            std::fwrite(page.header, 1, page.header_len, out);
            std::fwrite(page.body, 1, page.body_len, out);
        }
    };
    ogg_packet head[3];
    vorbis_analysis_headerout(&state, &comment, &head[0], &head[1], &head[2]);
    for (auto& packet : head) ogg_stream_packetin(&stream, &packet);
    page(ogg_stream_flush);

    int count = int(track.samples.size());
    std::ranges::transform(track.samples, vorbis_analysis_buffer(&state, count)[0],
                           [loudest](float sample) { return sample / loudest * 0.7f; });
    vorbis_analysis_wrote(&state, count);
    vorbis_analysis_wrote(&state, 0);  // that was all
    while (vorbis_analysis_blockout(&state, &block) == 1) {
        vorbis_analysis(&block, nullptr);
        vorbis_bitrate_addblock(&block);
        for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);) ogg_stream_packetin(&stream, &packet);
        page(ogg_stream_pageout);
    }
    page(ogg_stream_flush);
    std::fclose(out);
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
}

struct Tone {
    double at, seconds, from, to, volume, buzz;
};
struct Thud {
    double at, seconds, volume, edge;
};
struct Effect {
    const char* name;
    std::vector<Tone> tones;
    std::vector<Thud> thuds;
};
const Effect effects[] = {
    {"click_the_button", {{0, .07, 700, 1100, 1, 0}}, {{0, .02, .5, .5}}},
    {"click_on_open_space", {{0, .06, 420, 300, 1, 0}}, {}},
    {"resources_for_sale", {{0, .12, 880, 880, 1, .3}, {.08, .2, 1320, 1320, 1, .3}}, {}},
    {"order_completed", {{0, .15, 660, 660, 1, .2}, {.1, .15, 880, 880, 1, .2}, {.2, .35, 1320, 1320, 1, .2}}, {}},
    {"reward_item", {{0, .1, 784, 784, 1, .1}, {.07, .1, 988, 988, 1, .1}, {.14, .4, 1568, 1568, 1, .1}}, {}},
    {"get_coins", {{0, .07, 1976, 1976, 1, .4}, {.06, .3, 2637, 2637, 1, .4}}, {}},
    {"shop_buy", {{0, .07, 1568, 1568, 1, .4}, {.07, .3, 2093, 2093, 1, .4}}, {{0, .1, .6, .6}}},
    {"exp_add", {{0, .2, 500, 1500, 1, 0}}, {}},
    {"level_up",
     {{0, .15, 523, 523, 1, .5},
      {.12, .15, 659, 659, 1, .5},
      {.24, .15, 784, 784, 1, .5},
      {.36, .6, 1047, 1047, 1, .5}},
     {}},
    {"city_level_up",
     {{0, .2, 392, 392, 1, .5},
      {.15, .2, 523, 523, 1, .5},
      {.3, .2, 659, 659, 1, .5},
      {.45, .8, 784, 784, 1, .5},
      {.45, .8, 1047, 1047, .7, .5}},
     {}},
    {"equip_upgrade", {{0, .5, 1200, 1180, 1, 1}, {.15, .5, 1600, 1580, .8, 1}}, {{0, .08, 1, .8}}},
    {"turn_anim", {{0, .04, 1200, 900, 1, 0}}, {{0, .02, .4, .7}}},
    {"turn_select", {{0, .1, 880, 880, 1, .2}, {.09, .4, 1760, 1760, 1, .2}}, {}},
    {"battle_start_drag", {{0, .09, 300, 520, 1, 0}}, {}},
    {"battle_end_drag", {{0, .09, 420, 240, 1, 0}}, {{0, .06, .8, .2}}},
    {"battle_mix", {{0, .25, 400, 1200, 1, .2}, {.2, .4, 1200, 1200, .8, .2}}, {}},
    {"hero_hit", {{0, .1, 220, 110, 1, .3}}, {{0, .09, 1.5, .3}}},
    {"hero_cure", {{0, .3, 600, 900, 1, 0}, {.15, .4, 900, 1350, .7, 0}}, {}},
    {"boss_warning", {{0, .4, 300, 420, 1, 1}, {.45, .4, 300, 420, 1, 1}}, {}},
    {"bosswave", {{0, .9, 110, 98, 1, 1}, {0, .9, 165, 147, .7, 1}}, {{0, .5, 2, .08}}},
    {"boss_brith", {{0, .8, 180, 55, 1, .8}}, {{0, .8, 3, .06}}},
    {"battle_victory",
     {{0, .2, 523, 523, 1, .5},
      {.18, .2, 523, 523, 1, .5},
      {.36, .2, 523, 523, 1, .5},
      {.54, 1.2, 784, 784, 1, .5},
      {.54, 1.2, 659, 659, .7, .5}},
     {}},
    {"battle_lost", {{0, .35, 392, 385, 1, .4}, {.3, .35, 330, 324, 1, .4}, {.6, 1.1, 262, 240, 1, .4}}, {}},
};

// A loop of music: two plucked voices with a note or a rest on each step, and a drum pattern that repeats.
struct Song {
    const char* name;
    double step;  // seconds
    const char* melody;
    const char* bass;
    const char* drums;  // o deep, x bright
};
const Song songs[] = {
    {"loading", .25, "e4 . g4 . c5 . g4 . d4 . f4 . a4 . f4 . e4 . g4 . b4 . g4 . c5 . . . g4 . . .",
     "c3 . . . . . . . f3 . . . . . . . g3 . . . . . . . c3 . . . . . . .", "."},
    {"music_city", .2,
     "g4 . e4 g4 c5 . b4 a4 g4 . e4 . g4 . . . a4 . f4 a4 c5 . a4 . g4 . e4 . d4 . . . "
     "g4 . e4 g4 c5 . d5 . e5 . d5 c5 a4 . . . f4 . a4 . g4 . e4 . d4 . e4 d4 c4 . . .",
     "c3 . g3 . e3 . g3 . c3 . g3 . e3 . g3 . f3 . c3 . a3 . c3 . g3 . d3 . b3 . d3 . "
     "c3 . g3 . e3 . g3 . a3 . e3 . c3 . e3 . f3 . c3 . g3 . d3 . g3 . g3 . c3 . . .",
     "o . x . o . x x"},
    {"music_battle", .16,
     "a4 . a4 c5 . . b4 . a4 . e4 . g4 . . . a4 . a4 c5 . . d5 . e5 . d5 . c5 . b4 . "
     "f4 . f4 a4 . . g4 . e4 . e4 g4 . . e4 . d4 . e4 . f4 . g#4 . a4 . . . e4 . . .",
     "a3 a3 . a3 a3 . a3 . a3 a3 . a3 g3 . g3 . a3 a3 . a3 a3 . a3 . c3 c3 . c3 g3 . g3 . "
     "f3 f3 . f3 f3 . f3 . c3 c3 . c3 c3 . c3 . d3 d3 . d3 e3 . e3 . a3 a3 . a3 e3 . e3 .",
     "o . x o . o x ."},
    {"music_backpack", .24, "a4 . . e4 . . c5 . b4 . . e4 . . . . a4 . . f4 . . c5 . d5 . . b4 . . . .",
     "a3 . e3 . a3 . e3 . g3 . e3 . g3 . e3 . f3 . c3 . f3 . c3 . e3 . b3 . e3 . b3 .", "x . . . x . x ."},
    {"story_sound", .3, "e4 . . g4 . . b4 . a4 . . . . . . . d4 . . f#4 . . a4 . g4 . . . . . . . ",
     "e3 . b3 . e3 . b3 . c3 . g3 . c3 . g3 . d3 . a3 . d3 . a3 . g3 . d3 . g3 . d3 .", "."},
};

std::vector<std::string> Steps(const char* text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

}

int main(int, char** arguments) {
    const std::string folder = std::string(arguments[1]) + "/";
    for (const auto& [name, tones, thuds] : effects) {
        double end = 0.05;
        for (const auto& tone : tones) end = std::max(end, tone.at + tone.seconds);
        for (const auto& thud : thuds) end = std::max(end, thud.at + thud.seconds);
        Track track(end);
        for (const auto& [at, seconds, from, to, volume, buzz] : tones) track.Tone(at, seconds, from, to, volume, buzz);
        for (const auto& [at, seconds, volume, edge] : thuds) track.Thud(at, seconds, volume, edge);
        Write(folder + name + ".ogg", track);
    }
    for (const auto& [name, step, melody, bass, drums] : songs) {
        auto high = Steps(melody), low = Steps(bass), beat = Steps(drums);
        Track track(step * high.size(), true);
        for (std::size_t i = 0; i < high.size(); i++) {
            if (high[i] != ".") track.Pluck(i * step, Hertz(high[i]), 0.5);
            if (i < low.size() && low[i] != ".") track.Pluck(i * step, Hertz(low[i]) / 2, 0.6);
            if (beat[i % beat.size()] == "o") track.Thud(i * step, 0.18, 2.5, 0.03);
            if (beat[i % beat.size()] == "x") track.Thud(i * step, 0.05, 0.25, 0.9);
        }
        Write(folder + name + ".ogg", track);
    }
}
