#include "ui/common/Moves.h"

#include "meta/settings/SoundManager.h"

namespace ZavUroz {

void PopIn(eng::ui::List& list, const PopInStyle& style) {
    constexpr float springSeconds = 0.2f, atOnce = 0.01f;
    float start = float(style.FirstMs) / 1000;
    for (int i = 0; i < list.itemCount(); i++, start += float(style.BetweenMs) / 1000) {
        auto* item = list.item(i);
        if (!item) continue;
        item->centrePivot();
        item->scaleX = item->scaleY = 0;
        eng::scaleTo(*item, {1, 1}, springSeconds).after(start).ease(eng::Ease::BackOut);
        if (style.Sound)
            eng::tween(*item, atOnce, [](float) {}).after(start).onDone([sound = *style.Sound] {
                SoundManager::Ins().PlayEft(sound);
            });
    }
}

eng::Task<> SlideDown(eng::ui::List& list, int place, std::function<int()> refresh, bool isToRight) {
    constexpr float seconds = 0.2f, returnSeconds = 0.1f;
    const auto cardOf = [&list](int row) -> eng::ui::Node& { return list.item(row)->get("card"); };
    auto& leaving = cardOf(place);
    const float way = isToRight ? list.width : -list.width;
    co_await eng::moveTo(leaving, {leaving.x + way, leaving.y}, seconds).ease(eng::Ease::SineIn).finished();
    const int now = refresh();
    if (now < 0) co_return;
    list.settle();
    for (int row = place; row < now && list.item(row + 1); row++) {
        auto& card = cardOf(row);
        const eng::Vec2 home{card.x, card.y};
        card.y += list.item(row + 1)->y - list.item(row)->y;
        eng::moveTo(card, home, seconds).ease(eng::Ease::SineOut);
    }
    if (!list.item(now)) co_return;
    auto& arriving = cardOf(now);
    arriving.centrePivot();
    arriving.scaleX = arriving.scaleY = 0;
    eng::scaleTo(arriving, {1, 1}, returnSeconds).after(seconds);  // its place is free by then
}

void SlideTo(eng::ui::List& pages, int page, bool isAtOnce) {
    constexpr float seconds = 0.35f;
    // At rest the others are hidden: `check texts` would take theirs for cut off.
    const auto show = [&pages](int only) {
        for (int i = 0; i < pages.itemCount(); i++) pages.item(i)->alpha = only < 0 || i == only;
    };
    eng::stopTweens(pages);
    pages.parent()->settle();
    show(-1);  // all, as long as they move
    eng::moveTo(pages, {-pages.item(page)->x, pages.y}, isAtOnce ? 0 : seconds)
        .ease(eng::Ease::CubicOut)
        .onDone([show, page] { show(page); });
}

// As broad as the screen, in the units in which it is placed.
static eng::Vec2 WayOut(const eng::ui::Node& sheet) {
    const auto& around = *sheet.parent();
    return {around.fromRoot({eng::ins<eng::ui::Ui>().root().width, 0}).x - around.fromRoot({}).x, 0};
}

eng::Task<> SlideOut(eng::ui::Node& sheet) {
    constexpr float seconds = 0.25f;
    const eng::Vec2 home{sheet.x, sheet.y};
    const eng::Defer back{[sheet = eng::Ref<eng::ui::Node>(&sheet), home] {  // also when its window closes meanwhile
        if (!sheet) return;
        eng::stopTweens(*sheet);
        sheet->x = home.x;
    }};
    co_await eng::moveTo(sheet, home - WayOut(sheet), seconds).ease(eng::Ease::SineIn).finished();
}

eng::Tween SlideIn(eng::ui::Node& sheet) {
    constexpr float seconds = 0.5f;
    sheet.parent()->settle();
    const eng::Vec2 home{sheet.x, sheet.y};
    sheet.x += WayOut(sheet).x;
    return eng::moveTo(sheet, home, seconds).ease(eng::Ease::CubicOut);
}

void OpenSheet(eng::ui::Component& sheet) {
    sheet.visible = true;
    sheet.transition("Open").play();
    eng::ins<eng::ui::Ui>().dropEcho();
}

}
