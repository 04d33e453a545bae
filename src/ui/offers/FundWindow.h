#pragma once

#include "framework/Window.h"
#include "meta/activities/Define.h"
#include "ui/common/ResourcesBar.h"
#include "ui/common/TabBar.h"

namespace ZavUroz {

class FundView : public BaseView {
public:
    Child<eng::ui::Component> body{this, "action"};
    Child<eng::ui::List> stages{this, "action/table/list"};
    TabBar funds{this, "action/btn_list"};
    ResourcesBar money{this};
};

// What the growth funds pay for each level: one column for everybody, and two that are bought.
class FundPresenter : public BasePersenter<FundView> {
public:
    void OnOpened();

private:
    void SwitchType(int fund);
    void RefreshView();
    void ShowPrice(const std::string& column, FundLevel);
    void FillCell(eng::ui::Component&, const struct ActivityFundCfg&, FundLevel);

    std::vector<int> open_;  // funds
    int fund_{};
};

}
