#include "ui/common/Cells.h"

#include "meta/services/Numbers.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

std::string Frame(int quality) { return fmt::format("Common/quality_{}", std::max(quality, 1)); }

}

void FillReward(eng::ui::Component& cell, const RewardShow& show) {
    bool isHero = show.Type == RewardType::Hero;
    cell.set({{"n22", Frame(show.Quality)},
              {"isHero", isHero},
              {isHero ? "hero_icon" : "item_icon", show.Icon},
              {"number", "x" + MainGame::CommonTools::FormatNum(show.Number)},
              {"isSelected", show.Selected},
              {"mask", show.ShowMask},
              {"red_dot", show.RedDot},
              {"light", show.ShowLight || show.Rarity == 100}});
    cell.get("number").visible = show.Number > 0;
    cell.get("ssr_border").visible = show.Rarity == 100;
    cell.get<eng::ui::List>("list_star").setCount(show.QualityLv);
}

void FillHero(eng::ui::Component& card, const HeroShow& show) {
    card.set({{"state", show.State},
              {"n22", Frame(show.Quality)},
              {"icon", show.Icon},
              {"title", show.Name},
              {"text_level", fmt::format("Lv.{}", show.Level)},
              {"isSelected", show.IsSelected},
              {"red_dot", show.RedDot}});
    card.get<eng::ui::List>("list_star").setCount(show.QualityLv);
}

}
