#include "ui/tasks/SevenDayTaskWindow.h"

#include "data/sdk/TASDK.h"
#include "framework/UIManager.h"
#include "meta/common/GameConfig.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/tasks/SevenDays.h"
#include "ui/city/Arrival.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
using List = TaskManager::List;

WINDOW(SevenDayTask, "SevenDayTaskWin", UILayer::PopWin, CacheTime::Max, {.deafFor = .5f})

namespace {

enum Tab { TaskTab, OfferTab };

const Listed entry{CityEntry{.System = PlayerSystemUnlock::Task7Day,
                             .Side = ECityListType::Left,
                             .Open = [] { UIManager::Ins().ShowWindow<SevenDayTaskPresenter>(); },
                             .SecondsLeft = [] { return int(SevenDays::GetSecondsLeft()); }}};

// Once a day
int IsNewDay() {
    const auto& shown = *PlayerManager::Ins().PlayerData.SevenActivityPopTime;
    return eng::ins<CommonConfig>().isGreeted && SevenDays::IsOpen() && TimeManager::Ins().IsSet() &&
           shown != TimeManager::Ins().GetPreUtc8();
}
const Listed reminder{PopView{.Kind = EnterGamePopView::SevenActivity,
                              .Due = IsNewDay,
                              .Show = [] { return UIManager::Ins().ShowWindowAsync<SevenDayTaskPresenter>(); },
                              .IsOnce = true}};

eng::Task<> TakeLeft() {
    SevenDays::TakeLeft();
    co_return;
}
const Listed left{PopView{EnterGamePopView::SevenActivity, [] { return int(SevenDays::HasLeft()); }, TakeLeft}};

std::string TimeLeft(std::int64_t seconds) {
    constexpr std::int64_t day = 86400;
    return Text("Common_Left_Time3") +
           (seconds >= day ? eng::fill(Text("Task7Day3"), seconds / day) : CommonTools::GetRemainFormatTime(seconds));
}

std::string OfferLeft(std::int64_t seconds) {
    return seconds < 1 ? "[color=#FF0000]" + Text("Tips_times_out_1") + "[/color]" : TimeLeft(seconds);
}

}

void SevenDayTaskPresenter::OnCreated() {
    OnTap(*view->close, [this] { Close(); });
    view->rows.Claimed = [this] {
        ShowPoints(true);
        ShowDays();
    };
    view->rows.Left = [this] { Close(); };
    view->rows.CountHere(ItemId::SevenDayActivity, view->act->get("score"));
    view->rows.IsOver = [] { return !SevenDays::GetSecondsLeft(); };
    view->baskets.Take = [this](int place, eng::Vec3 from) {
        TakeBaskets(List::SevenDayTask, Package(), from, place);
        ShowPoints(false);
    };
    view->tabs.CanTurn = [this] { return CanTurn(); };
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] { ShowDays(); });
}

// The first day that has something for him, or the last one that has begun.
void SevenDayTaskPresenter::OnOpened() {
    PlayerManager::Ins().PlayerData.SevenActivityPopTime = TimeManager::Ins().GetPreUtc8();
    day_ = SevenDays::GetToday();
    int tab = TaskTab;
    for (int day = SevenDays::GetToday(); day >= 0; day--)
        if (const bool hasTask = SevenDays::HasTask(day); hasTask || SevenDays::HasGift(day)) {
            day_ = day;
            tab = hasTask ? TaskTab : OfferTab;
        }
    const auto turn = [this, isTurned = false](int) mutable { ShowPage(std::exchange(isTurned, true)); };
    view->tabs.Show({Text("Task7Day7"), Text("Task7Day8")}, turn, tab);
    ShowPoints(false);
    const auto over = [this] {
        if (view->tabs.Chosen() == TaskTab) view->rows.Refresh();
    };
    CountDown(view->act->get("clock/text_timer"), {.Left = SevenDays::GetSecondsLeft, .Words = TimeLeft, .Over = over});
    CountDown(view->gift->get("text_gift_countdown"),
              {.Left = [this] { return SevenDays::GetGiftSecondsLeft(day_); }, .Words = OfferLeft});
}

void SevenDayTaskPresenter::ShowDay(int day) {
    if (const int wait = day - SevenDays::GetToday(); wait > 0)
        return SimTools::RefuseWith(eng::fill(Text("Task7Day5"), wait));
    if (day == day_ || !CanTurn()) return;
    day_ = day;
    ShowPage(true);
}

bool SevenDayTaskPresenter::CanTurn() const {
    constexpr double restSeconds = 0.5;  // until the tasks of this page have come
    return eng::ins<eng::Time>().realNow - turnedAt_ >= restSeconds;
}

void SevenDayTaskPresenter::ShowPage(bool isTurned) {
    const bool isOffer = view->tabs.Chosen() == OfferTab;
    turnedAt_ = isTurned ? eng::ins<eng::Time>().realNow : -1;
    view->paper->set("tab", isOffer);
    if (isOffer)
        ShowGift();
    else
        isTurned ? view->rows.Turn(List::SevenDayTask, day_ + 1) : view->rows.Show(List::SevenDayTask, day_ + 1);
    ShowDays();
    TASDK::Ins().Track(
        ta::OpenWindow{.open_window_function = fmt::format("7day_{}_{}", isOffer ? "gift" : "task", day_ + 1)});
}

void SevenDayTaskPresenter::ShowDays() {
    enum State { Shown, Open, Locked };
    const int today = SevenDays::GetToday();
    std::vector<int> days;
    for (int day = 0; day < SevenDays::days; day++) days.push_back(day);
    view->days->setItems(days, [this, today](eng::ui::Component& button, int day) {
        button.set({{"state", day == day_    ? Shown
                              : day <= today ? Open
                                             : Locked},
                    {"seven", day == SevenDays::days - 1},
                    {"text_date", eng::fill(Text("CHECK_IN_DAY"), day + 1)}});
        button.get("loader_reddot").visible = day <= today && (SevenDays::HasTask(day) || SevenDays::HasGift(day));
        button.click.set([this, day] { ShowDay(day); });
    });
    view->tabs.SetRedDot(TaskTab, SevenDays::HasTask(day_));
    view->tabs.SetRedDot(OfferTab, SevenDays::HasGift(day_));
}

void SevenDayTaskPresenter::ShowPoints(bool isGrowing) {
    auto score = ScoreOf(List::SevenDayTask);
    score.IsEven = true;
    view->act->set("score/text_activity", score.Now);

    // She drifts to where the bar ends, so she is nearer to her present every day.
    const float share = BasketBar::ShareOf(score, score.Now);
    const float way = view->tulip->parent()->width - view->tulip->width;
    eng::moveTo(*view->tulip, {way * share, view->tulip->y}, isGrowing ? 0.8f : 0.01f).ease(eng::Ease::SineInOut);
    view->baskets.Show(score, isGrowing);
}

void SevenDayTaskPresenter::ShowGift() {
    using GiftPackTool::PackPrice;
    const GiftStruct gift = SevenDays::GetGift(day_);
    view->gift->visible = gift.Config != nullptr;
    if (!gift.Config) return;
    SevenDays::SeeGift(day_);
    const bool isOver = SevenDays::GetGiftSecondsLeft(day_) < 1, isSoldOut = gift.ResidueNum < 1;
    const auto price = GiftPackTool::PriceOf(*gift.Config);
    const bool isForItem = price.Kind == PackPrice::Item;
    const std::string film = GiftPackTool::IsForFilm(*gift.Config) ? "🎬 " : "";
    const std::string before = GiftPackTool::OldPriceText(*gift.Config);
    view->gift->set(
        {{"text_gift_title", Text(gift.Config->Name)},
         {"tag/text_title_discount", eng::fill(Text("chapter_gift_value"), Text(gift.Config->Discount))},
         {"text_gift_times", isSoldOut ? "" : eng::fill(Text("Common_Forever_Limit_Buy"), gift.ResidueNum)},
         {"text_original_price", before.empty() ? "" : fmt::format("{} {}", Text("Commom_Price"), before)}});
    view->gift->get("tag").visible = !gift.Config->Discount.empty();
    view->gift->get<eng::ui::List>("list_gift")
        .setItems(RewardTools::CommonItemDict2RewardShowList(gift.RwdDic),
                  [isSoldOut](eng::ui::Component& place, const RewardShow& reward) {
                      FillGift(place.get<eng::ui::Component>("cell"), reward);
                      place.set("cell/mask", isSoldOut);
                  });

    auto& buy = view->gift->get<eng::ui::Component>("btn_gift");
    buy.grey = isOver || isSoldOut;
    buy.set({{"state", isForItem && !buy.grey},
             {"title", isSoldOut                        ? Text("Common_Sold_Out")
                       : isOver                         ? Text("Common_Expired")
                       : price.Kind == PackPrice::Money ? GiftPackTool::MoneyText(price.Id)
                                                        : film + Text("Common_Free")}});
    if (isForItem) ShowPrice(buy.get<eng::ui::Component>("price"), price.Id, price.Count);
    OnTap(buy, [this, isOver, isSoldOut]() -> eng::Task<> {
        if (isSoldOut || isOver) co_return SimTools::Refuse(isSoldOut ? "Tips_times_error_1" : "Tips_times_out_1");
        if (!co_await SevenDays::BuyGift(day_, [this] { Close(); })) co_return;
        ShowGift();
        ShowDays();
    });
}

}
