#include "ui/common/ResourcesBar.h"

#include "framework/UIManager.h"
#include "meta/common/Numbers.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/items/TicketClock.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/shop/Define.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/RewardPopWindow.h"
#include "ui/offers/GetTicketWindow.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

constexpr int patienceMs = 100;  // what was granted is shown soon after
constexpr int flightMs = 900;    // from that window to here
constexpr float countSeconds = 0.4f;

struct Patience {
    int held{};
};

bool AreRewardsShown() { return UIManager::Ins().GetWindow<RewardPopPresenter>(); }

}

ResourcesBar::ResourcesBar(BaseView* view) : ChildBase(view, "ResBar") {}

eng::Defer ResourcesBar::Wait() {
    eng::ins<Patience>().held++;
    return {[] { eng::ins<Patience>().held--; }};
}

void ResourcesBar::Bind(eng::ui::Component& content) {
    bar_ = &content.get<eng::ui::Component>(Path);
    for (auto [name, item] :
         {std::pair{"gold", ItemId::Gold}, {"diamond", ItemId::Diamond}, {"ticket", ItemId::Ticket}})
        boxes_.push_back({item, &bar_->get<eng::ui::Component>(name), 0, {}});
    for (auto& box : boxes_) Show(box, SimDataManager::Ins().GetResItemNum(box.item));
    auto& tickets = boxes_.back();
    KeepTrue(tickets.node->get("title"), [this, &tickets] { Show(tickets, tickets.shown); });  // a card may end

    auto& events = eng::ins<eng::Events>();
    subs_.push_back(events.on(EventConfig::OnResourceChange, [this] { Refresh(); }));
    // Money that flies counts when it has arrived.
    for (const auto& event : {EventConfig::OnGoldChange, EventConfig::OnDiamondChange, EventConfig::OnTicketChange})
        subs_.push_back(events.on(event, [this] { Refresh(); }));

    const bool hasShop = CanGoTo(PlayerSystemUnlock::Shop);
    for (auto& box : boxes_) {
        const bool isTicket = box.item == ItemId::Ticket;
        box.node->touchable = hasShop || isTicket;
        box.node->set("add", box.node->touchable);
        box.node->click.set([item = box.item] {
            if (item == ItemId::Ticket)
                UIManager::Ins().ShowWindow<GetTicketPresenter>();
            else
                GoTo(item == ItemId::Gold ? EShopModule::Gold : EShopModule::Diamond);
        });
    }
    CountDown(bar_->get("title_clock"),
              {.Left = [this] { return boxes_.back().item == ItemId::Ticket ? TicketClock::Ins().SecondsToNext() : 0; },
               .Words = [](std::int64_t left) { return left ? CommonTools::GetRemainFormatTimeWithTag(left) : ""; }});
}

void ResourcesBar::ShowInsteadOfTickets(int item) {
    auto& box = boxes_.back();
    box.item = item;
    box.node->touchable = false;
    box.node->visible = item && std::ranges::count(boxes_, item, &Box::item) == 1;  // money stands there already
    if (!item) return;
    box.node->set({{"add", false}, {"icon", RewardTools::GetRewardShowById(item).Icon}});
    Show(box, SimDataManager::Ins().GetResItemNum(item));
}

void ResourcesBar::Show(Box& box, int count) {
    box.shown = count;
    std::string text = CommonTools::FormatNum(count);
    if (box.item == ItemId::Ticket) text += fmt::format("/{}", PlayerManager::Ins().GetTickLimit());
    box.node->set("title", text);
}

// What was spent is gone at once.
void ResourcesBar::Refresh() {
    bool isMore = false;
    for (auto& box : boxes_) {
        const int count = SimDataManager::Ins().GetResItemNum(box.item);
        isMore = isMore || count > box.shown;
        if (count > box.shown) continue;
        box.counting.stop();
        Show(box, count);
    }
    if (isMore && !counting_.busy()) counting_.start(CountUp());
}

eng::Task<> ResourcesBar::CountUp() {
    co_await eng::until([] { return !eng::ins<Patience>().held; });
    co_await eng::delay(patienceMs, eng::Clock::Real);
    if (AreRewardsShown()) {
        co_await eng::until([] { return !AreRewardsShown(); });
        co_await eng::delay(flightMs, eng::Clock::Real);
    }
    for (auto& box : boxes_) {
        const int from = box.shown, more = SimDataManager::Ins().GetResItemNum(box.item) - from;
        if (more <= 0) continue;
        SoundManager::Ins().PlayBeside(SoundNameDefine::GetCoins);
        box.counting.stop();
        box.counting = eng::tween(*box.node, countSeconds,
                                  [this, &box, from, more](float part) { Show(box, from + int(double(more) * part)); });
        auto& icon = box.node->get("icon");
        icon.centrePivot();
        icon.scaleX = icon.scaleY = 1.4f;
        eng::scaleTo(icon, {1, 1}, countSeconds);
    }
}

std::optional<eng::Vec2> ResourcesBar::PlaceOf(int item) const {
    const auto box = std::ranges::find(boxes_, item, &Box::item);
    if (box == boxes_.end()) return std::nullopt;
    const auto& icon = box->node->get("icon");
    return icon.toRoot({icon.width / 2, icon.height / 2});
}

}
