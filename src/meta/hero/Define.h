#pragma once

#include "engine/events.h"
#include "meta/common/Records.h"

// Heroes, technology and the divine tree: how they are sorted, and what they tell.
namespace ZavUroz {

enum class SortModeType { Quality, Type, Level, Rarity };  // the button of a list goes through the first three

namespace GameConfig::PotatoStory {
inline constexpr int PotatoHeroCID = 511999;  // a guest: he stands in the roster until the player comes home
}

struct OnHeroUpgrade {
    int CampType{}, Lv{}, Times{};
};
struct OnHeroCompose {
    ItemCounts Result;
};
struct OnFruitCompose {
    ItemCounts Result;
};

namespace EventConfig {
inline constexpr eng::Event<ZavUroz::OnHeroUpgrade> OnHeroUpgrade{904};
inline constexpr eng::Event<> OnPowerUpgrade{906};
inline constexpr eng::Event<> OnFruitChange{937};
inline constexpr eng::Event<ZavUroz::OnFruitCompose> OnFruitCompose{938};
inline constexpr eng::Event<> OnHeroChange{939};
inline constexpr eng::Event<ZavUroz::OnHeroCompose> OnHeroCompose{940};
}
}
