#pragma once

#include "framework/Window.h"

#include <map>

namespace ZavUroz {
struct PlantData;

class PlantManagerView : public BaseView {
public:
    Child<eng::ui::List> pots{this, "act_com/pot_list"};
    Child<eng::ui::Button> sort{this, "act_com/sort_btn"};
    Child<eng::ui::Button> uproot{this, "act_com/uproot_btn"};
    Child<eng::ui::Button> close{this, "act_com/close_btn"};
    Child<eng::ui::Node> mask{this, "pop_mask_btn"};
    Child<eng::ui::Component> seeds{this, "grow_com"};
    Child<eng::ui::Component> water{this, "speed_up_com"};
    Child<eng::ui::Component> sure{this, "uproot_com"};
};

// All flowerpots: here the player sows, sends bees, waters, harvests and digs up.
class PlantManagerPresenter : public BasePersenter<PlantManagerView> {
public:
    void OnCreated() override;
    void OnOpened();
    void OnUpdate(float) override;
    void OnClosed() override;

private:
    enum class EPotState { Growing, Pause, Finished, Empty };
    static EPotState StateOf(const PlantData&);
    void Sort();
    void Refresh();
    void DrawPot(eng::ui::Component& row, int pot);
    static void DrawProgress(eng::ui::Component& row, int pot);

    void OpenPanel(eng::ui::Component&, int pot);
    void ClosePanels();
    void ShowPlantsCom(int pot);
    void ShowWater(int pot);
    void Grow(int plant, bool isGuidePlant);
    eng::Task<> Watch();

    eng::ui::Node* PartOf(std::string_view name);  // of the pot that the tutorial is about
    void PrepareGuide();

    std::vector<int> pots_;  // as they are listed
    bool byProgress_{};
    int pot_{};                // that the open panel, or the tutorial, is about
    float timer_{};            // seconds since the clocks were set
    float guideProgress_{-1};  // seconds that the tutorial still looks at the plant; below 0: it does not
    std::map<int, std::pair<int, int>> before_;  // plant and bees of each pot, when the window was opened
    eng::Sub changed_;
};

}
