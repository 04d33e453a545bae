#include "meta/settings/SoundManager.h"

#include "data/TableManager.h"
#include "engine/assets.h"
#include "engine/device/audio.h"
#include "engine/play/play.h"
#include "engine/ui/ui.h"
#include "meta/settings/SettingManager.h"
#include "meta/tables/CommonTables.h"
#include "meta/tables/SkillTables.h"

namespace MainGame {
using eng::Channel;
using eng::ins;
using ZavUroz::SoundTableCfg;

namespace {

const SoundTableCfg* RowOf(std::string_view soundName) { return TableManager::Ins().Row<SoundTableCfg>(soundName); }
std::string PathOf(const std::string& file) { return "Sound/" + file; }

}

void SoundManager::Init() {
    if (auto* click = RowOf(eng::nameOf(Name::ClickTheButton))) ins<eng::ui::Ui>().clickSound = PathOf(click->Name);

    ins<eng::Play>().value("sound SOUND", [](const eng::Play::Words& words) {
        for (auto channel : {Channel::Music, Channel::Effects, Channel::Skills})
            if (std::ranges::count(ins<eng::Audio>().playing(channel), words.at(0))) return "heard";
        return "silent";
    });
}

void SoundManager::Play(std::string_view soundName) {
    auto& audio = ins<eng::Audio>();
    auto& time = ins<eng::Time>();
    audio.setPitch(time.paused() ? 1 : time.scale);
    auto* row = RowOf(soundName);
    if (!row) return;

    auto last = lastPlayed_.find(soundName);
    if (last != lastPlayed_.end() && time.realNow < last->second + row->Cd / 10000.0) return;
    lastPlayed_[row->ID] = time.realNow;

    audio.stop(Channel::Effects);
    audio.play(Channel::Effects, PathOf(row->Name));
}

void SoundManager::PlayEftDely(Name name) {
    tasks_.start([](SoundManager* sounds, Name name) -> eng::Task<> {
        co_await eng::delay(500);
        sounds->PlayEft(name);
    }(this, name));
}

void SoundManager::PlayBeside(Name name) { PlaySkill(std::string(eng::nameOf(name))); }

void SoundManager::StopEft() { ins<eng::Audio>().stop(Channel::Effects); }

void SoundManager::PlayBgm(Name name, bool loop) {
    StopBgm();
    if (auto* row = RowOf(eng::nameOf(name))) ins<eng::Audio>().play(Channel::Music, PathOf(row->Name), loop);
}

eng::Task<> SoundManager::PlayBgm(Name name) {
    PlayBgm(name, false);
    auto* row = RowOf(eng::nameOf(name));
    auto sound = row ? eng::load<eng::Sound>(PathOf(row->Name)) : nullptr;
    if (sound) co_await eng::delay(int(sound->seconds) * 1000);
}

void SoundManager::StopBgm() { ins<eng::Audio>().stop(Channel::Music); }
void SoundManager::PauseBgm() { ins<eng::Audio>().pause(Channel::Music); }
void SoundManager::UnPauseBgm() { ins<eng::Audio>().resume(Channel::Music); }

void SoundManager::PlaySkill(const std::string& soundName, float volume) {
    if (!SettingManager::Ins().GetEftActive()) return;
    auto* row = TableManager::Ins().Find<SoundTableCfg>(soundName);
    ins<eng::Audio>().play(Channel::Skills, PathOf(row ? row->Name : soundName), false, volume);
}

void SoundManager::PreLoadCombatSound() {
    for (const auto& skill : TableManager::Ins().Rows<ZavUroz::SkillCfg>())
        for (const auto& name : {skill.SoundAttID, skill.SoundID})
            if (!name.empty() && !name.starts_with("M_")) ins<eng::Audio>().preload(PathOf(name));  // M_: a gesture
}

}
