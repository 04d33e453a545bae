#pragma once

#include "framework/UIManager.h"

namespace ZavUroz {

class DivineFruitRefineView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::Button> notice{this, "ActMain/exchange/btn_notice"};
    Child<eng::ui::Component> others{this, "com_allSkill"};
    Child<eng::ui::Button> sure{this, "ActMain/btn_sure"};
};

// A pear becomes another of its colour. He sees the price and what it can become before he says yes, and then the new
// one stands there, ready for the next exchange.
class DivineFruitRefinePresenter : public BasePersenter<DivineFruitRefineView> {
public:
    void OnCreated() override;
    void OnOpened(int fruit) { RefreshView(fruit); }

private:
    void RefreshView(int fruit);
    void ShowOthers(bool isShown);
    eng::Task<> OnClickSureBtn();

    int fruit_{};
    eng::Sub touched_;
};

}
