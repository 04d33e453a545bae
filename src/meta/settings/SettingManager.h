#pragma once

#include "data/DataBlock.h"
#include "framework/BaseManager.h"
#include "meta/settings/Languages.h"

namespace MainGame {

// What a player has set on this device.
class SettingData : public DataBlock {
public:
    SettingData();

    Prop<int> BagAutoMixState{this, "BagAutoMixState", 2};  // how the backpack merges by itself
    Prop<int> IsFirst{this, "IsFirst", 1};                  // 1 until the city has been open once
    Prop<int> LangueType;
    Prop<int> Bgm{this, "Bgm", 1};  // music: 1 on, 0 off
    Prop<int> Eft{this, "Eft", 1};  // sound effects

    // When a community's page was shared first, and whether that has been rewarded
    Prop<std::vector<int>> FirstShareFacebookData{this, "FirstShareFacebookData"};
    Prop<std::vector<int>> FirstShareDiscardData{this, "FirstShareDiscardData"};
    Prop<bool> IsGetShareFacebookReward{this, "IsGetShareFacebookReward"};
    Prop<bool> IsGetShareDiscardReward{this, "IsGetShareDiscardReward"};
};

// Language, music and sounds, as the player has set them, now and after a restart.
class SettingManager : public BaseManager<SettingManager> {
public:
    using Language = LanguageEnum;

    SettingManager();
    void Init() override;
    SettingData& Data() { return data_; }

    bool SetLanguageType(Language);  // true: it is another one, and whoever asked loads the scene anew
    Language GetLanguageType() const { return language_; }
    const char* GetLanguageEnum() const { return InfoOf(language_).Code; }

    void SetBgmActive(bool);
    void SetEftActive(bool);
    bool GetBgmActive() const { return data_.Bgm == 1; }
    bool GetEftActive() const { return data_.Eft == 1; }

    // 1 not shared yet, 2 shared, 3 rewarded
    int GetShareFacebookState() const;
    int GetShareDiscardState() const;

private:
    void RefreshSound() const;
    void AddCommands();

    SettingData& data_;
    Language language_{};
};

}
