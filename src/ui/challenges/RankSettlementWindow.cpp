#include "ui/challenges/RankSettlementWindow.h"

#include "framework/WindowExample.h"

namespace ZavUroz {

WINDOW(RankSettlement, "RankSettlementWin", UILayer::PopWin, CacheTime::Once)
EXAMPLE(RankSettlement, RankSettlement{.Title = "Arena",
                                       .Result = "Your rank last week: [color=#27C2C2]4[/color]",
                                       .Label = "Your group now",
                                       .Icon = "Common/arena_tier_2",
                                       .Name = "Rose Bed",
                                       .Mail = "Your rewards are in the mail"})

void RankSettlementPresenter::OnOpened(RankSettlement end) {
    auto& panel = view->content->get<eng::ui::Component>("action");
    panel.set("title", end.Title);
    panel.set("rank_level_icon", end.Icon);
    panel.get("rank_level_icon").visible = !end.Icon.empty();
    for (const auto& [line, text] : {std::pair{"tag_last_rank", end.Result},
                                     {"current_rank_level_info", end.Label},
                                     {"current_rank_level", end.Name},
                                     {"tag_email", end.Mail}}) {
        panel.set(line, text);
        panel.get(line).visible = !text.empty();
    }
}

}
