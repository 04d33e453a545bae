#pragma once

#include "framework/BaseManager.h"
#include "meta/settings/Define.h"

namespace MainGame {

// Music and sound effects by what they are for; the sound table names their files. One effect sounds at a time, and the
// same one not again within its time in the table, so a burst of hits is one sound.
class SoundManager : public BaseManager<SoundManager> {
public:
    using Name = ZavUroz::SoundNameDefine;

    void Init() override;

    void PlayEft(Name name) { Play(eng::nameOf(name)); }
    void PlayEftDely(Name);  // half a second later
    void PlayBeside(Name);   // an effect that sounds already goes on, such as a fanfare
    void Play(std::string_view soundName);
    void StopEft();

    void PlayBgm(Name, bool loop);
    eng::Task<> PlayBgm(Name);  // once; ends when the music has
    void StopBgm();
    void PauseBgm();
    void UnPauseBgm();

    // Skills sound all at once, and by the names of their files.
    void PlaySkill(const std::string& soundName, float volume = 1);
    void PreLoadCombatSound();

private:
    std::map<std::string, double, std::less<>> lastPlayed_;  // in real time: a faster battle isn't a louder one
};

}
