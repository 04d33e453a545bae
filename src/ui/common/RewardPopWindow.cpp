#include "ui/common/RewardPopWindow.h"

#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/common/Displays.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/ItemTables.h"
#include "ui/common/Cells.h"
#include "ui/common/Moves.h"
#include "ui/common/RewardAnimWindow.h"
#include "ui/garden/GardenGainElementWindow.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

constexpr int columns = 5, mostRows = 6;
constexpr float rowHeight = 180, panelHeight = 200, belowPanel = 40;
constexpr int few = 4;  // are shown larger
constexpr float larger = 1.2f;

}

WINDOW(RewardPop, "RewardPopWin", UILayer::RewardWin, CacheTime::Max, {.waitsForOpen = 2})
EXAMPLE(RewardPop, std::vector{RewardTools::GetRewardShowById(100001, 500), RewardTools::GetRewardShowById(100002, 20)},
        "")

static bool IsFlowerpot(const RewardShow& show) {
    const auto* item = TableManager::Ins().Find<ItemsCfg>(show.Id);
    return item && item->Type == int(ResourceType::Pot);
}

static eng::Task<> ShowThem(std::vector<RewardShow> shows, std::function<void()> closed, std::string title) {
    const bool hasPot = std::ranges::any_of(shows, IsFlowerpot);
    co_await UIManager::Ins().ShowInTurn<RewardPopPresenter>(std::move(shows), std::move(title));
    if (hasPot) co_await WelcomeFlowerpots();
    if (closed) closed();
}

void ShowRewardPop(std::vector<RewardShow> shows, std::function<void()> closed, std::string title) {
    eng::App::current().tasks.start(ShowThem(std::move(shows), std::move(closed), std::move(title)));
}

void RewardPopPresenter::OnOpened(std::vector<RewardShow> shows, std::string title) {
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    RewardTools::RewardShowSortBySortId(shows);
    if (title.empty()) title = LanguageManager::Ins().GetString("reward_tips");
    view->title->text = fmt::format("[color=#FFE573,#FFC723]{}[/color]", title);

    const int rows = std::min((int(shows.size()) + columns - 1) / columns, mostRows);
    view->panel->height = float(rows) * rowHeight + panelHeight;
    view->panel->y = (view->mask->height - view->panel->height) / 2;
    view->content->get("text_tag").y = view->panel->y + view->panel->height + belowPanel;
    view->rewards->setItems(shows, [](eng::ui::Component& cell, const RewardShow& show) {
        FillReward(cell, show);
        if (Displays::Ins().Explain) ExplainOnTap(cell, show.Id);
    });
    view->rewards->scaleX = view->rewards->scaleY = std::ssize(shows) <= few ? larger : 1;
    OnTap(*view->mask, [this, shows] { Leave(shows); });
    PopIn(*view->rewards, {.FirstMs = int(view->content->transition("Open").seconds() * 1000)});
}

void RewardPopPresenter::Leave(const std::vector<RewardShow>& shows) {
    Close();  // first: over the open garden, they fly to its own backpack
    for (int i = 0; i < std::ssize(shows); i++) {
        const auto* cell = view->rewards->item(i);
        if (!cell || shows[std::size_t(i)].Type != RewardType::Item) continue;
        const eng::Vec2 from = cell->toRoot({cell->width / 2, cell->height / 2});
        AnimStruct flight;
        flight.StartPos = {from.x, from.y, 0};
        flight.Id = shows[std::size_t(i)].Id;
        FlyReward(flight);
    }
}

}
