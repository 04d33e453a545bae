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
                MainGame::SoundManager::Ins().PlayEft(sound);
            });
    }
}

eng::Task<> SlideDown(eng::ui::List& list, int place, std::function<int()> refresh) {
    auto& leaving = list.item(place)->transition("leave");
    leaving.play();
    co_await leaving.finished();
    const int now = refresh();
    for (int i = place; i < now; i++)
        if (auto* row = list.item(i)) row->transition("rise").play();
    if (auto* row = now < 0 ? nullptr : list.item(now)) row->transition("arrive").play();
}

}
