#pragma once

#include "framework/UIManager.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {
struct TechnologyCfg;

class TechnologyView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::List> levels{this, "list"};
    Child<eng::ui::List> held{this, "list_held"};
    Child<eng::ui::Button> back{this, "btn_back"};
};

// Two vines climb the wall of the shed, one for heroes and one for the wall and the purse. Each level of the player has
// a row, and more of them where several leaves of a vine wait for it; what is not reached yet lies in the dark.
class TechnologyPresenter : public BasePersenter<TechnologyView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    struct Row {
        int level{};
        const TechnologyCfg *normal{}, *special{};
    };
    void UpdateTechList();
    void ShowHeld();
    int GrownTo(const TechnologyCfg* Row::*vine) const;  // the row of its last open leaf
    void ShowTech(eng::ui::Component& button, const TechnologyCfg*);

    std::vector<Row> rows_;  // the highest level first
};

}
