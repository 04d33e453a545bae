#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class SettingsView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain/panel"};
    Child<eng::ui::Component> share{this, "ShareFriend"};
    Child<eng::ui::Component> game{this, "GameSetting"};
};

// Sound, music, language, the account, and the ways to the game's community, which reward the first visit.
class SettingsPresenter : public BasePersenter<SettingsView> {
public:
    void OnCreated() override;
    void OnOpened();
    void RefreshWays();  // to the news and the letter box: each has a red dot until it was rewarded

private:
    struct Community;
    static const Community communities[2];

    void RefreshSwitches();
    void RefreshShareView();
    void OpenPage(const Community&);
    void TakeReward(const Community&, eng::ui::Component& cell);
    static void OpenAccountCenter();
};

}
