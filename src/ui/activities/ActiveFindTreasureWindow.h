#pragma once

#include "meta/activities/TreasureHunt.h"
#include "ui/common/BasketBar.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class ActiveFindTreasureView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::Component> stage{this, "stage"};
    Child<eng::ui::Component> act{this, "act"};
    BasketBar presents{this, "act/presents"};
    Child<eng::ui::Component> board{this, "act/board"};
    Child<eng::ui::List> rows{this, "act/board/list"};
    Child<eng::ui::Node> light{this, "act/board/light"};
    Child<eng::ui::Button> once{this, "act/btn_start_1times"};
    Child<eng::ui::Button> ten{this, "act/btn_start_10times"};
    Child<eng::ui::Button> skip{this, "act/btn_skip"};
    Child<eng::ui::Node> mask{this, "mask"};
};

// The treasure hunt: a dog digs up a lawn. What he finds was drawn and saved before he began.
class ActiveFindTreasurePresenter : public BasePersenter<ActiveFindTreasureView> {
public:
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();

private:
    void ShowLawn(const Lawn&, int loop);
    void Refresh();
    eng::Task<> Dig(int times);
    eng::Task<> Play(const TreasureFind&, int stepMs);
    eng::Task<> ComeTo(const Lawn&, int loop);

    int loop_{};  // lawns before the one that is shown
};

}
