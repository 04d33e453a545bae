#include "ui/common/ResourcesBar.h"

#include "meta/common/EventConfig.h"
#include "meta/common/GameConfig.h"
#include "meta/common/Numbers.h"
#include "meta/common/Times.h"
#include "meta/items/SimDataManager.h"
#include "meta/items/TicketClock.h"
#include "meta/player/PlayerManager.h"
#include "ui/common/CityEntry.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

constexpr struct {
    const char* name;
    int item;
} boxes[] = {{"gold", ItemId::Gold}, {"diamond", ItemId::Diamond}, {"ticket", ItemId::Ticket}};

}

ResourcesBar::ResourcesBar(Tessel::BaseView* view) : ChildBase(view, "ResBar") {}

void ResourcesBar::Bind(eng::ui::Component& content) {
    bar_ = &content.get<eng::ui::Component>(Path);
    auto& events = eng::ins<eng::Events>();
    subs_.push_back(events.on(EventConfig::OnResourceChange, [this] { Refresh(); }));
    // Money that flies counts when it has arrived.
    for (const auto& event : {EventConfig::OnGoldChange, EventConfig::OnDiamondChange, EventConfig::OnTicketChange})
        subs_.push_back(events.on(event, [this] { Refresh(); }));
    const bool hasShop = CanGoTo(PlayerSystemUnlock::Shop);
    for (const char* money : {"gold", "diamond"}) {
        auto& box = bar_->get<eng::ui::Component>(money);
        box.touchable = hasShop;
        box.set("add", hasShop);
        box.click.set([] { GoTo(PlayerSystemUnlock::Shop); });
    }
    Refresh();
    clock_.start(ShowClock());
}

void ResourcesBar::Refresh() {
    const auto& ledger = SimDataManager::Ins();
    for (const auto& box : boxes) {
        std::string text = MainGame::CommonTools::FormatNum(ledger.GetResItemNum(box.item));
        if (box.item == ItemId::Ticket) text += fmt::format("/{}", MainGame::PlayerManager::Ins().GetTickLimit());
        bar_->set(box.name, text);
    }
}

eng::Task<> ResourcesBar::ShowClock() {
    while (true) {
        const int seconds = TicketClock::Ins().SecondsToNext();
        bar_->get("title_clock").visible = seconds > 0;
        if (seconds) bar_->set("title_clock", MainGame::CommonTools::GetRemainFormatTimeWithTag(seconds));
        co_await eng::delay(1000, eng::Clock::Real);
    }
}

eng::Vec2 ResourcesBar::IconPlace(int item) const {
    for (const auto& box : boxes) {
        if (box.item != item) continue;
        auto& icon = bar_->get(fmt::format("{}/icon", box.name));
        return icon.toRoot({icon.width / 2, icon.height / 2});
    }
    return bar_->toRoot();
}

}
