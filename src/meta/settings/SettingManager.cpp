#include "meta/settings/SettingManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/RUVURA.h"
#include "engine/device/audio.h"
#include "engine/play/play.h"
#include "engine/ui/ui.h"
#include "framework/SceneManager.h"

#include <fmt/format.h>

namespace MainGame {
namespace {

int ShareState(const std::vector<int>& firstShare, bool isRewarded) {
    if (isRewarded) return 3;
    return firstShare.empty() ? 1 : 2;
}

}

SettingData::SettingData() : DataBlock("LocalSetting"), LangueType(this, "LangueType", int(GetSystemLanguage())) {}

SettingManager::SettingManager() : data_(LocalDataManager::Ins().GetData<SettingData>()) {}

void SettingManager::Init() {
    SetLanguageType(Language(*data_.LangueType));
    RefreshSound();
    AddCommands();
}

void SettingManager::AddCommands() {
    using Words = eng::Play::Words;
    auto& play = eng::ins<eng::Play>();
    play.action("language LANGUAGE", [this](const Words& words) {
        auto language = eng::named<Language>(words.at(0));
        if (!language) throw std::runtime_error("there is no language " + words[0]);
        if (SetLanguageType(*language)) SceneManager::Ins().ReloadScene();
    });
    play.action("music on|off", [this](const Words& words) { SetBgmActive(words.at(0) == "on"); });
    play.action("effects on|off", [this](const Words& words) { SetEftActive(words.at(0) == "on"); });
    play.value("language", [this](const Words&) { return std::string(eng::nameOf(language_)); });
    play.value("music", [this](const Words&) { return GetBgmActive() ? "on" : "off"; });
    play.value("effects", [this](const Words&) { return GetEftActive() ? "on" : "off"; });
}

bool SettingManager::SetLanguageType(Language language) {
    bool isKnown = !eng::nameOf(language).empty();
    if (!isKnown)
        eng::log(eng::Level::Error, fmt::format("无语言类型为：{} 的语言配置！ (no such language)", int(language)));
    bool isOther = isKnown && language != language_;
    if (isOther) {
        language_ = language;
        data_.LangueType = int(language);
    } else if (isKnown) {
        eng::log(eng::Level::Log, "当前语言与设置语言一致，无需设置！ (it is the language already)");
    }
    SetLanguageFont(language_);
    if (auto* account = eng::tryIns<SDK::OrbikG::RUVURA>()) account->SetLanguage(GetLanguageEnum());
    return isOther;
}

void SettingManager::SetBgmActive(bool isOn) {
    data_.Bgm = isOn;
    RefreshSound();
}

void SettingManager::SetEftActive(bool isOn) {
    data_.Eft = isOn;
    RefreshSound();
}

void SettingManager::RefreshSound() const {
    auto& audio = eng::ins<eng::Audio>();
    audio.mute(eng::Channel::Music, data_.Bgm == 0);
    audio.mute(eng::Channel::Effects, data_.Eft == 0);
    eng::ins<eng::ui::Ui>().sounds = data_.Eft != 0;
}

int SettingManager::GetShareFacebookState() const {
    return ShareState(data_.FirstShareFacebookData, data_.IsGetShareFacebookReward);
}

int SettingManager::GetShareDiscardState() const {
    return ShareState(data_.FirstShareDiscardData, data_.IsGetShareDiscardReward);
}

}
