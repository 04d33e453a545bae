#include "ui/common/TabBar.h"

namespace ZavUroz {

void TabBar::Bind(eng::ui::Component& content) {
    bar_ = &content.get<eng::ui::Component>(Path);
    tabs_ = &bar_->get<eng::ui::List>("tabs");
}

void TabBar::Show(const std::vector<std::string>& titles, std::function<void(int)> chosen, int first) {
    chosen_ = std::move(chosen);
    now_ = first;
    bar_->settle();
    const float width = tabs_->width / float(std::max<std::size_t>(titles.size(), 1));
    tabs_->setItems(titles, [this, width](eng::ui::Component& tab, const std::string& title, int place) {
        tab.width = width;
        tab.set({{"title", title}, {"chosen", place == now_}});
        tab.click.set([this, place] { Choose(place); });
    });
    bar_->settle();
    MoveLight(0);
    chosen_(now_);
}

void TabBar::Choose(int tab) {
    if (tab == now_ && Again) return Again();
    if (tab == now_ || tab < 0 || tab >= tabs_->itemCount() || (CanTurn && !CanTurn())) return;
    tabs_->item(now_)->set("chosen", false);
    now_ = tab;
    tabs_->item(now_)->set("chosen", true);
    constexpr float slideSeconds = 0.22f;
    MoveLight(slideSeconds);
    chosen_(now_);
}

void TabBar::SetRedDot(int tab, bool isShown, bool isNew) {
    auto* item = tabs_->item(tab);
    if (!item) return;
    item->get("red_dot").visible = isShown;
    item->set("red_dot/isNew", isNew);
}

void TabBar::SetIcon(int tab, const std::string& picture) {
    if (auto* item = tabs_->item(tab)) item->set({{"icon", picture}, {"pictured", true}});
}

void TabBar::MoveLight(float seconds) {
    auto& light = bar_->get("light");
    const auto* tab = tabs_->item(now_);
    light.visible = tab;
    if (!tab) return;
    light.width = tab->width;
    const float to = tabs_->x + tab->x;
    if (seconds > 0)
        eng::moveTo(light, {to, light.y}, seconds).ease(eng::Ease::BackOut);
    else
        light.x = to;
}

}
