#pragma once

#include "engine/ui/ui.h"
#include "meta/shop/Define.h"

// How the shared cells of the package Common are filled, one function each.
namespace ZavUroz {
struct HeroCfg;
struct HeroMixTag;
struct PlayerIconCfg;

void FillReward(eng::ui::Component& cell, const RewardShow&);
void FillGift(eng::ui::Component& cell, const RewardShow&);   // the same, and a tap tells what it is
void FillPrize(eng::ui::Component& cell, const RewardShow&);  // for sale or to win: a hero shows all that he can do
std::string PictureOf(const RewardShow&);                     // where no cell is around it: a hero as he stands there
// What that item, hero or fruit is. With `left` also where there is more of it: the player goes there, and that is
// called.
void ExplainOnTap(eng::ui::Component& cell, int id, std::function<void()> left = {});

// A list that is as wide as its items (size="auto,150" pivot="0.5,0.5") stands smaller where there is too little room.
void FitInto(float room, eng::ui::List&);

// A player's picture and its frame, in a Common/Portrait or what has the same parts. Without a level no plate shows
// one.
void FillPortrait(eng::ui::Component& portrait, int avatar, int frame, int level = 0);
void FillOwnPortrait(eng::ui::Component& portrait);                  // the player himself
void ShowFace(eng::ui::Node& picture, const PlayerIconCfg& avatar);  // heroes and heads alike fill the round

// A hero as cards show it.
struct HeroShow {
    std::string Icon{};
    int Quality{1};
    int QualityLv{};  // stars
    int Level{};
    int Family{1}, Shape{1};
    bool IsRare{};
    enum class State { Owned, NotOwned, EmptyPlace, Asked } State{};  // Asked: a recipe wants somebody like him
    bool IsSelected{};
    bool RedDot{};
    bool CanGrow{};        // a green arrow, in place of the red dot
    std::string Banner{};  // over the card: "Planted"
    std::string Lock{};    // why he cannot be had yet: "Level 12"
};
HeroShow HeroShowOf(const HeroCfg&, int level);
HeroShow HeroShowOf(const HeroMixTag&);  // a material that is still missing: a certain hero, or anybody like that
void FillHero(eng::ui::Component& card, const HeroShow&);

// A pack on sale, in a Common/GiftRow or what has the same parts. A tap on the row asks for the pack, one on a reward
// tells what that is. The colour is a page of the row.
void SetGift(eng::ui::Component& row, const GiftStruct&, int colour, std::function<void(const GiftStruct&)> taken);

}
