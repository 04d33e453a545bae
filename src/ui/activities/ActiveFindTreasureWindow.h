#pragma once

#include "meta/activities/TreasureHunt.h"
#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class ActiveFindTreasureView : public Tessel::BaseView {
public:
    ResourcesBar money{this};
    Tessel::Child<eng::ui::Component> stage{this, "stage"};
    Tessel::Child<eng::ui::Component> act{this, "act"};
    BasketBar presents{this, "act/presents"};
    Tessel::Child<eng::ui::Component> board{this, "act/board"};
    Tessel::Child<eng::ui::List> rows{this, "act/board/list"};
    Tessel::Child<eng::ui::Node> light{this, "act/board/light"};
    Tessel::Child<eng::ui::Button> once{this, "act/btn_start_1times"};
    Tessel::Child<eng::ui::Button> ten{this, "act/btn_start_10times"};
    Tessel::Child<eng::ui::Button> skip{this, "act/btn_skip"};
    Tessel::Child<eng::ui::Node> mask{this, "mask"};
};

// The treasure hunt: a dog digs up a lawn. What he finds was drawn and saved before he began.
class ActiveFindTreasurePresenter : public Tessel::BasePersenter<ActiveFindTreasureView> {
public:
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();

private:
    void ShowLawn(const Lawn&, int loop);
    void Refresh();
    eng::Task<> Dig(int times);
    eng::Task<> Play(const TreasureFind&, int stepMs);
};

}
