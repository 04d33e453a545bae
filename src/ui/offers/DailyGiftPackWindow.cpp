#include "ui/offers/DailyGiftPackWindow.h"

#include "data/sdk/TASDK.h"
#include "framework/UIManager.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(DailyGiftPack, "DailyGiftPackWin", UILayer::PopWin, CacheTime::Once)

static const Listed entry{CityEntry{.System = PlayerSystemUnlock::DailyGiftPack,
                                    .Side = ECityListType::Left,
                                    .Open = [] { UIManager::Ins().ShowWindow<DailyGiftPackPresenter>(); }}};

void DailyGiftPackPresenter::OnCreated() {
    OnTap(*view->close, [this] { Close(); });
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] { RefreshView(); });
    view->presents.Take = [this](int, eng::Vec3) {
        DailyPacks::Ins().TakeStage();
        RefreshRewardProgressView();
    };
}

void DailyGiftPackPresenter::OnOpened() {
    view->tabs.Show({Text("ShopGiftPack2"), Text("ShopGiftPack4"), Text("ShopGiftPack6")},
                    [this](int) { RefreshView(); });
    RefreshView();
    const auto after = [](const char* words) {
        return [words](std::int64_t left) { return Text(words) + CommonTools::GetRemainFormatTime(left); };
    };
    CountDown(view->act->get("clock/text_countdown_time"),
              {.Left = [this] { return DailyPacks::Ins().GetPartRemainTime(Shelf()); },
               .Words = after("Common_Refresh_Time")});
    CountDown(view->month->get("text_countdown_remainder"),
              {.Left = [] { return DailyPacks::Ins().GetMonthRemainTime(); }, .Words = after("ShopGiftPack8")});
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = "day_gift_pack"});
}

void DailyGiftPackPresenter::RefreshView() {
    constexpr const char* titles[]{"ShopGiftPack1", "ShopGiftPack3", "ShopGiftPack5"};
    auto& packs = DailyPacks::Ins();
    const int tab = view->tabs.Chosen();
    view->content->set("bg_color", tab);
    view->act->set("text_title/title", Text(titles[tab]));
    for (int i = 0; i < std::ssize(DailyPacks::shelves); i++)
        view->tabs.SetRedDot(i, packs.HasFreeNow(DailyPacks::shelves[i]));
    view->packs->setItems(packs.GetPacks(Shelf()), [this](eng::ui::Component& row, const GiftStruct& pack) {
        SetGift(row, pack, view->tabs.Chosen(), [this](const GiftStruct& taken) {
            view->tasks.start([](DailyGiftPackPresenter& self, int id) -> eng::Task<> {
                co_await DailyPacks::Ins().Take(id);
                self.RefreshView();
            }(*this, taken.Id));
        });
    });
    RefreshRewardProgressView();
}

void DailyGiftPackPresenter::RefreshRewardProgressView() {
    using TaskDefine::TaskBoxState;
    auto& packs = DailyPacks::Ins();
    view->month->set("text_day", eng::fill(Text("ShopGiftPack7"), packs.GetDays()));
    BasketBar::Score score{.Now = packs.GetDays(), .IsEven = true, .IsOpen = true};
    for (const auto& stage : packs.GetStages()) {
        const auto gifts = RewardTools::GetAllRewardShowListByDrop(stage.Reward);
        if (gifts.size() != 1)
            return eng::log(eng::Level::Error,
                            fmt::format("stage {} of the days with a purchase holds no single reward", stage.Number));
        const auto& all = score.Baskets;
        score.Baskets.push_back({.At = stage.NeedDay,
                                 .State = stage.State == DailyPacks::Stage::Taken   ? TaskBoxState::Opened
                                          : stage.State == DailyPacks::Stage::Ready ? TaskBoxState::Available
                                                                                    : TaskBoxState::Deficiency,
                                 .Drop = stage.Reward,
                                 .Picture = gifts[0].Icon,
                                 .Waits = !all.empty() && all.back().State != TaskBoxState::Opened});
    }
    view->presents.Show(std::move(score));
}

}
