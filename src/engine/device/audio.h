#pragma once

#include "engine/assets.h"

namespace eng {
enum class Channel { Music, Effects, Skills };  // stopping one never cuts another

// Plays sounds, or keeps the same books about them when there is no device: without a window, or on a silent machine.
class Audio : public EngineModule {
public:
    Audio();
    ~Audio() override;

    // The voice's number. 0 = no such sound, or so many of it already that one more would only be noise.
    int play(Channel, std::string_view location, bool loop = false, float volume = 1);
    void stop(int voice);
    void stop(Channel);  // Music holds one track: a new one replaces it at once
    void pause(Channel);
    void resume(Channel);
    void mute(Channel, bool);
    void setPitch(float);  // of effects started from now on
    void preload(std::string_view location);

    std::vector<std::string> playing(Channel);  // names of what is heard now, oldest first

    void focus(bool) override;

private:
    struct Device;
    struct Voice {
        int number{};
        Channel channel{};
        std::shared_ptr<const Sound> sound;
        bool loop{};
        float volume{1};
        double begun{}, end{};  // seconds of the real clock; end: while it is paused what is left
        int slot{};             // of the device
    };
    Device* device();
    void forgetEnded();
    bool isTooMuch(const Sound&) const;
    void hold(const Voice&, bool still);
    template <class F> void end(F which);

    std::vector<Voice> voices_;
    std::array<bool, 3> paused_{}, muted_{};
    float pitch_{1};
    int last_{};
    std::unique_ptr<Device> device_;
    bool tried_{};  // to open a device
    bool hidden_{};
};
}
