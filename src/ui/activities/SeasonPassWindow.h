#pragma once

#include "ui/common/ResourcesBar.h"

namespace ZavUroz {
struct SeasonPassCfg;

class SeasonPassView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::Component> act{this, "act"};
    Child<eng::ui::Component> paper{this, "act/paper"};
    Child<eng::ui::List> levels{this, "act/paper/list"};
    Child<eng::ui::Button> all{this, "act/btn_getAll"};
};

// The pass of the season: its levels with their three rows of rewards, two of which can be bought.
class SeasonPassPresenter : public BasePersenter<SeasonPassView> {
public:
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();

private:
    void Refresh();
    void FillLevel(eng::ui::Component&, const SeasonPassCfg&, bool isFirst, bool isLast);

    eng::Sub changed_;
};

void ShowSeasonLevel(eng::ui::Component&);  // its parts probar and badge: the level, and the way to the next one

}
