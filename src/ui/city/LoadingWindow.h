#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class LoadingView : public BaseView {
public:
    Child<eng::ui::Progress> bar{this, "bar"};
    Child<eng::ui::Text> waiting{this, "text_waiting"};
};

class LoadingPresenter : public BasePersenter<LoadingView> {
public:
    void OnCreated() override;
    void OnOpened() {}
    void SetProgress(int percent, bool isWaiting);  // isWaiting: it says for what
};

// The bar from the first frame until the first scene is complete. It climbs towards what the start has reached, and a
// new target first lifts it to the one before. At 100 the game has started.
class LoadingWinTool {
public:
    static LoadingWinTool& Ins() { return eng::ins<LoadingWinTool>(); }
    void Start();  // shows the window
    void SetProgress(int percent);

private:
    eng::Task<> Climb();
    eng::Task<> EndLoading();
    eng::Task<> CheckAnnouncement();  // once a day, unless the server has no news

    int shown_{}, target_{};
    eng::Scope tasks_;
};

}
