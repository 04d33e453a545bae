#include "ui/offers/CarnivalWindow.h"

#include "data/sdk/TASDK.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/activities/Carnival.h"
#include "meta/common/GameRules.h"
#include "meta/common/Numbers.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/GiftPackTool.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Moves.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(Carnival, "CarnivalWin", UILayer::PopWin, CacheTime::Once)
static const Listed begun{WindowExample{"Carnival", [] {
                                            Carnival::Begin();
                                            UIManager::Ins().ShowWindow<CarnivalPresenter>();
                                        }}};

namespace {
constexpr int ofCarnival = 1;  // ActivityExchangeCfg.Activity

Countdown Left(const char* key, std::int64_t end, std::function<void()> over) {
    return {.Left = Until(end),
            .Words =
                [key](std::int64_t left) {
                    if (left < 1) return Text("Carnivaltips15");
                    return Text(key) + CommonTools::GetRemainFormatTime(left);
                },
            .Over = std::move(over)};
}
}

void CarnivalPresenter::OnCreated() {
    OnTap(view->pop->get("btn_mask"), [this] { view->pop->visible = false; });
    OnTap(view->pop->get("act/btn_close"), [this] { view->pop->visible = false; });
    view->tasks.Claimed = [this] { ShowHeld(); };
    view->tasks.Left = [this] { Close(); };
    view->tasks.IsOver = [] { return Carnival::GetTaskEnd() <= TimeManager::Ins().GetCurSeconds(); };
    changed_ = RedDots::Ins().Changed.on([this] { ShowHeld(); });
}

void CarnivalPresenter::OnOpened() {
    if (Carnival::GetEnd() <= TimeManager::Ins().GetCurSeconds()) return Close();
    if (TaskManager::Ins().Data.CarnivalTasks->empty()) TaskManager::Ins().BeginCarnival();  // their table had a slip
    CountDown(view->paper->get("text_time"), Left("Carnivaltips13", Carnival::GetEnd(), [this] { Close(); }));
    CountDown(view->paper->get("text_task_time"),
              Left("Carnivaltips14", Carnival::GetTaskEnd(), [this] { view->tasks.Refresh(); }));
    view->tabs.Show({Text("Carnivaltips01"), Text("Carnivaltips02"), Text("Carnivaltips03")},
                    [this](int tab) { TagChange(tab); });
    ShowHeld();
}

void CarnivalPresenter::ShowHeld() {
    view->content->set(
        {{"held/icon", RewardTools::GetRewardShowById(ItemId::CarnivalItems).Icon},
         {"held/title", CommonTools::FormatNum(SimDataManager::Ins().GetResItemNum(ItemId::CarnivalItems))}});
    view->tabs.SetRedDot(Tasks, TaskManager::Ins().HasRewards(TaskManager::List::Carnival));
    view->tabs.SetRedDot(Exchange, CommonTools::HasExchangebleByType(ofCarnival));
    view->tabs.SetRedDot(Gifts, GiftPackTool::HasFreeNow(int(EGiftType::Carnival)));
}

void CarnivalPresenter::TagChange(int tab) {
    view->content->set("state", tab);
    if (tab == Tasks) view->tasks.Show(TaskManager::List::Carnival);
    if (tab == Exchange) {
        SetExchangeView();
        view->exchanges->show(0);
    }
    if (tab != Gifts) return;
    SetGifts();
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = "carnaval_shop"});
}

// ---- Lanterns for other things ----

void CarnivalPresenter::SetExchangeView() {
    view->exchanges->setItems(
        CommonTools::GetExchangeCfg(ofCarnival), [this](eng::ui::Component& row, const ExchangeStruct& each) {
            FillGift(row.get<eng::ui::Component>("lab_reward"), each.RwdShow);
            row.set({{"state", each.State},
                     {"text_des", each.RwdShow.Name},
                     {"text_times", std::to_string(each.ResidueTimes) + "/" + std::to_string(each.MaxTimes)}});
            ShowPrice(row.get<eng::ui::Component>("btn_exchange/price"), each.NeedShow.Id, each.NeedShow.Number);
            OnTap(row.get("btn_exchange"), [this, each] {
                if (each.State == EExchangeType::Able) SetExchangePop(each);
            });
        });
}

void CarnivalPresenter::SetExchangePop(const ExchangeStruct& exchange) {
    OpenSheet(*view->pop);  // on long phones it pays where he has touched
    auto& act = view->pop->get<eng::ui::Component>("act");
    FillReward(act.get<eng::ui::Component>("lab_rwd"), exchange.RwdShow);
    const int most = Carnival::GetMost(exchange);
    const auto times = std::make_shared<int>(1);
    const auto choose = [&act, exchange, times, most](int count) {
        *times = std::clamp(count, 1, most);
        act.set("text_num", *times);
        act.get("btn_sub").grey = *times == 1;
        act.get("btn_add").grey = *times == most;
        ShowPrice(act.get<eng::ui::Component>("btn_exchange/price"), exchange.NeedShow.Id,
                  *times * exchange.NeedShow.Number);
    };
    choose(1);
    OnTap(act.get("btn_sub"), [choose, times] { choose(*times - 1); });
    OnTap(act.get("btn_add"), [choose, times] { choose(*times + 1); });
    OnTap(act.get("btn_max"), [choose, most] { choose(most); });
    OnTap(act.get("btn_exchange"), [this, times, id = exchange.ID] {
        view->pop->visible = false;
        Carnival::Exchange(id, *times);
        SetExchangeView();
    });
}

void CarnivalPresenter::SetGifts() {
    const auto gifts = GiftPackTool::GetGiftCfg(int(EGiftType::Carnival), true, true);
    view->gifts->setItems(gifts, [this](eng::ui::Component& row, const GiftStruct& gift) {
        SetGift(row, gift, 0, [](const GiftStruct&) {});
        OnTap(row, [this, gift]() -> eng::Task<> {
            if (co_await Carnival::TakeGift(gift)) SetGifts();
        });
    });
}

}
