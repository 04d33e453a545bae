#include "engine/device/audio.h"

#include <cmath>
#include <SDL.h>
#include <SDL_mixer.h>

namespace eng {
namespace {

constexpr int rate = 44100, slots = 32, musicSlot = -1;
constexpr double shortestGap = .06;        // seconds between two that sound alike
constexpr int mostAlike = 5;               // at a time
constexpr float headroom = .63f;           // files are nearly as loud as can be, and music, blows and a fanfare add up
constexpr std::size_t bytesPerSample = 4;  // two channels of 16 bits

int loudness(float volume) { return static_cast<int>(std::clamp(volume, 0.f, 1.f) * headroom * MIX_MAX_VOLUME); }

struct FreeChunk {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
};
struct FreeMusic {
    void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
};

// The mixer knows no speed: a faster sound is one with fewer samples.
std::unique_ptr<Mix_Chunk, FreeChunk> atSpeed(const Mix_Chunk& sound, float speed) {
    const auto count = static_cast<std::size_t>(static_cast<float>(sound.alen / bytesPerSample) / speed);
    auto* samples = static_cast<std::int16_t*>(SDL_malloc(std::max<std::size_t>(count, 1) * bytesPerSample));
    const auto* from = reinterpret_cast<const std::int16_t*>(sound.abuf);
    const std::size_t last = sound.alen / bytesPerSample - 1;
    for (std::size_t i = 0; i < count; i++) {
        const double place = static_cast<double>(i) * speed;
        const auto before = std::min(static_cast<std::size_t>(place), last), after = std::min(before + 1, last);
        const double part = place - std::floor(place);
        for (std::size_t side : {0u, 1u})
            samples[i * 2 + side] =
                static_cast<std::int16_t>(from[before * 2 + side] * (1 - part) + from[after * 2 + side] * part);
    }
    auto* chunk = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(samples), static_cast<Uint32>(count * bytesPerSample));
    chunk->allocated = 1;  // so that the samples are freed with it
    return std::unique_ptr<Mix_Chunk, FreeChunk>(chunk);
}

}

// The machine's loudspeaker. Sounds stay in memory at each speed at which they were played; music is read as it plays.
struct Audio::Device {
    ~Device() {
        Mix_HaltMusic();
        Mix_HaltChannel(-1);
        chunks.clear();
        music.reset();
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    Mix_Chunk* chunk(const Sound& sound, float speed) {
        auto& kept = chunks[{sound.file, std::lround(speed * 100)}];
        if (!kept && speed == 1) kept.reset(Mix_LoadWAV(sound.file.c_str()));
        if (!kept && speed != 1)
            if (const Mix_Chunk* plain = chunk(sound, 1); plain && plain->alen >= bytesPerSample)
                kept = atSpeed(*plain, speed);
        return kept.get();
    }

    std::map<std::pair<std::string, long>, std::unique_ptr<Mix_Chunk, FreeChunk>> chunks;
    std::unique_ptr<Mix_Music, FreeMusic> music;
};

Audio::Audio() = default;
Audio::~Audio() = default;

// Opened by the first sound. Without one the game is silent, and says so once.
Audio::Device* Audio::device() {
    if (std::exchange(tried_, true) || !App::current().setup().window) return device_.get();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(rate, AUDIO_S16SYS, 2, 1024) == 0) {
        Mix_AllocateChannels(slots);
        device_ = std::make_unique<Device>();
    } else {
        log(Level::Warning, std::string("no sound: ") + SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    return device_.get();
}

void Audio::forgetEnded() {
    const double now = ins<Time>().realNow;
    std::erase_if(voices_, [&](const Voice& v) {
        return !v.loop && !paused_[static_cast<std::size_t>(v.channel)] && v.end <= now;
    });
}

// A hundred hits a second are to stay a rhythm.
bool Audio::isTooMuch(const Sound& sound) const {
    int alike = 0;
    for (const Voice& v : voices_) {
        if (v.sound.get() != &sound || v.loop) continue;
        if (++alike == mostAlike || ins<Time>().realNow - v.begun < shortestGap) return true;
    }
    return false;
}

int Audio::play(Channel channel, std::string_view location, bool loop, float volume) {
    const auto sound = load<Sound>(location);
    if (!sound) return 0;
    forgetEnded();
    const auto place = static_cast<std::size_t>(channel);
    const bool isMusic = channel == Channel::Music;
    if (hidden_ && !isMusic && !loop) return 0;
    if (isMusic) stop(Channel::Music);
    if (!isMusic && !loop && isTooMuch(*sound)) return 0;

    // With all places taken the oldest sound makes room, but none that goes on until it is stopped.
    int slot = musicSlot;
    if (!isMusic) {
        const auto taken = [&](int s) { return std::ranges::count(voices_, s, &Voice::slot) > 0; };
        for (slot = 0; slot < slots && taken(slot);) slot++;
        if (slot == slots) {
            const auto oldest =
                std::ranges::find_if(voices_, [](const Voice& v) { return v.channel != Channel::Music && !v.loop; });
            if (oldest == voices_.end()) return 0;
            slot = oldest->slot;
            stop(oldest->number);
        }
    }

    const float speed = channel == Channel::Effects ? pitch_ : 1;
    const double length = static_cast<double>(sound->seconds) / speed;
    const double now = ins<Time>().realNow;
    voices_.push_back({++last_, channel, sound, loop, volume, now, paused_[place] ? length : now + length, slot});
    if (Device* out = device()) {
        const int loud = muted_[place] ? 0 : loudness(volume);
        if (isMusic) {
            out->music.reset(Mix_LoadMUS(sound->file.c_str()));
            Mix_VolumeMusic(loud);
            if (out->music) Mix_PlayMusic(out->music.get(), loop ? -1 : 0);
        } else if (Mix_Chunk* chunk = out->chunk(*sound, speed)) {
            Mix_Volume(slot, loud);
            Mix_PlayChannel(slot, chunk, loop ? -1 : 0);
        }
        if (hidden_ || paused_[place]) hold(voices_.back(), true);
    }
    return last_;
}

template <class F> void Audio::end(F which) {
    for (const Voice& v : voices_) {
        if (!device_ || !which(v)) continue;
        if (v.slot == musicSlot)
            Mix_HaltMusic();
        else
            Mix_HaltChannel(v.slot);
    }
    std::erase_if(voices_, which);
}

void Audio::stop(int voice) {
    forgetEnded();  // its place may have been given to another
    end([voice](const Voice& v) { return v.number == voice; });
}

void Audio::stop(Channel channel) {
    end([channel](const Voice& v) { return v.channel == channel; });
}

void Audio::pause(Channel channel) {
    forgetEnded();
    if (std::exchange(paused_[static_cast<std::size_t>(channel)], true)) return;
    for (Voice& v : voices_)
        if (v.channel == channel) {
            v.end -= ins<Time>().realNow;
            hold(v, true);
        }
}

void Audio::resume(Channel channel) {
    if (!std::exchange(paused_[static_cast<std::size_t>(channel)], false)) return;
    for (Voice& v : voices_)
        if (v.channel == channel) {
            v.end += ins<Time>().realNow;
            hold(v, hidden_);
        }
}

// Makes the device keep still in the middle of a sound, or go on.
void Audio::hold(const Voice& v, bool still) {
    if (!device_) return;
    if (v.slot == musicSlot)
        still ? Mix_PauseMusic() : Mix_ResumeMusic();
    else
        still ? Mix_Pause(v.slot) : Mix_Resume(v.slot);
}

void Audio::mute(Channel channel, bool muted) {
    muted_[static_cast<std::size_t>(channel)] = muted;
    if (!device_) return;
    for (const Voice& v : voices_) {
        if (v.channel != channel) continue;
        if (v.slot == musicSlot)
            Mix_VolumeMusic(muted ? 0 : loudness(v.volume));
        else
            Mix_Volume(v.slot, muted ? 0 : loudness(v.volume));
    }
}

void Audio::setPitch(float pitch) { pitch_ = std::clamp(pitch, .25f, 4.f); }

void Audio::preload(std::string_view location) {
    const auto sound = load<Sound>(location);
    if (Device* out = sound ? device() : nullptr) out->chunk(*sound, 1);
}

std::vector<std::string> Audio::playing(Channel channel) {
    forgetEnded();
    std::vector<std::string> names;
    for (const Voice& v : voices_)
        if (v.channel == channel && !paused_[static_cast<std::size_t>(channel)]) names.push_back(v.sound->name);
    return names;
}

// A hidden game is silent.
void Audio::focus(bool here) {
    hidden_ = !here;
    for (const Voice& v : voices_) hold(v, hidden_ || paused_[static_cast<std::size_t>(v.channel)]);
}

}
