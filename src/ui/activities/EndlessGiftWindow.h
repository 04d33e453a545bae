#pragma once

#include "engine/events.h"
#include "framework/Window.h"

namespace ZavUroz {
struct ShopGiftPackCfg;

class EndlessGiftView : public BaseView {
public:
    Child<eng::ui::Component> act{this, "action"};
    Child<eng::ui::List> gifts{this, "action/list"};
};

// The chain of gifts: a path of two columns that winds down the sheet.
class EndlessGiftPresenter : public BasePersenter<EndlessGiftView> {
public:
    std::string Package() const override;
    void OnCreated() override;
    void OnOpened();

private:
    void Refresh();
    void FillGift(eng::ui::Component&, const ShopGiftPackCfg&);

    eng::Sub changed_;
};

}
