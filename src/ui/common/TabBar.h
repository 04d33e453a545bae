#pragma once

#include "framework/Window.h"

namespace ZavUroz {

// Tabs side by side; a light sheet slides below the one that is chosen. The layout has a Common/TabBar.
//
//   TabBar tabs{this, "ActMain/tabs"};
//   view->tabs.Show({Text("Shop_Daily"), Text("Shop_Gems")}, [this](int tab) { ShowShelf(tab); });
class TabBar : public ChildBase {
public:
    using ChildBase::ChildBase;
    void Bind(eng::ui::Component& content) override;

    void Show(const std::vector<std::string>& titles, std::function<void(int tab)> chosen, int first = 0);
    void Choose(int tab);           // as a tap on it does
    std::function<void()> Again;    // a tap on the one that is chosen
    std::function<bool()> CanTurn;  // no: taps do nothing just now
    void SetRedDot(int tab, bool isShown, bool isNew = false);
    void SetIcon(int tab, const std::string& picture);  // beside its title
    int Chosen() const { return now_; }

private:
    void MoveLight(float seconds);

    eng::ui::Component* bar_{};
    eng::ui::List* tabs_{};
    std::function<void(int)> chosen_;
    int now_{};
};

}
