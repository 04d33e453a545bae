#pragma once

#include "engine/events.h"
#include "framework/Window.h"
#include "meta/common/Records.h"
#include "ui/common/TabBar.h"

#include <map>

namespace ZavUroz {

class FirstRechargeView : public BaseView {
public:
    Child<eng::ui::Component> body{this, "action"};
    Child<eng::ui::List> pages{this, "action/paper/shelf/list_price"};  // the days of each step
    Child<eng::ui::Component> buy{this, "action/paper/btn_buy"};
    TabBar steps{this, "action/paper/list_btn"};
};

// The first purchase: its steps side by side, with what each brings day by day.
class FirstRechargePresenter : public BasePersenter<FirstRechargeView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void SwitchPriceView(int step);  // from 0
    void ShowDays();
    void Fill(eng::ui::List& days, const struct FirstRechargeCfg&);
    std::string HeroOf(const FirstRechargeCfg&);
    eng::Task<> Leave();

    int step_{};
    std::map<int, std::vector<RewardShow>> presents_;  // by the drop of a day
    eng::Sub changed_;
};

}
