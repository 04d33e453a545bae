#pragma once

#include "framework/UIManager.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {
struct TechnologyCfg;

class TechnologyView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::List> tiers{this, "list"};
    Child<eng::ui::List> held{this, "list_held"};
    Child<eng::ui::Button> gene{this, "btn_gene"};
    Child<eng::ui::Button> back{this, "btn_back"};
};

// Two vines climb the wall of the shed. The one for heroes winds from side to side with three leaves in each tier; the
// one for the wall and the purse has one leaf there, or none. What the player's level does not reach lies in the dark.
class TechnologyPresenter : public BasePersenter<TechnologyView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    struct TechItem {
        const TechnologyCfg* Config{};
        bool IsSpecial{};
        int Row{};           // its tier, from the top
        std::string Button;  // its leaf there
    };
    void RefreshView();  // what he holds to pay with
    void UpdateTechList();
    void ShowTier(eng::ui::Component&, int row);
    void ShowTech(eng::ui::Component& button, const TechnologyCfg&);
    int Grown(int row, bool isSpecial) const;  // so many leaves of that vine in the tier
    eng::ui::Node* LeafOf(int id) const;       // null: there is no such technology

    std::vector<int> levels_;  // of the tiers, the highest first
    std::vector<TechItem> items_;
};

}
