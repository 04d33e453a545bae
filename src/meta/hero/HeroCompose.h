#pragma once

#include "meta/hero/Define.h"
#include "meta/hero/HeroData.h"

// Heroes become their next form by using up others, or items that stand for them. What was composed within one quality
// can be taken apart again.
namespace ZavUroz {

enum class EMixRarity { All = 0, A = 1, S = 100 };  // A: items, no hero has it

// One material that a recipe asks for: a certain hero, or anyone without stars, or an item, of a family and quality.
struct HeroMixTag {
    HeroCid Cid{};
    int CampType{};
    int Quality{};
    EMixRarity Rarity{};
};
struct HeroRecipe {
    const HeroCfg* Target{};  // null: the hero has no next form
    std::vector<HeroMixTag> Tags;
};

// A hero or one compose item on the list from which the player composes.
struct HeroMixInfo {
    int Id{};  // the same in every order of the list
    HeroUid Uid{};
    const HeroCfg* Hero{};  // null: an item
    int Lv{};
    const ItemsCfg* Item{};
    bool HasMaterial{};  // all that its recipe asks for is on the list
    bool IsMaterial{};   // promised to another hero already
};
using HeroMixList = std::vector<HeroMixInfo>;

// Which of the chosen entries fills which material of a recipe, and which entries could fill those still open.
struct HeroMixChoice {
    std::vector<int> Filled;  // an Id for each material; -1: open
    std::vector<int> Selectable;
};

// What becomes of a hero that is taken apart.
struct HeroReturn {
    const HeroCfg* Hero{};
    ItemCounts Refund;  // heroes and items
};

namespace HeroCompose {

HeroRecipe GetHeroComposeTags(HeroCid);
const ItemsCfg* StandIn(int camp, int quality);  // the item of a family and quality

HeroMixList CalComposeableList(SortModeType);
bool HasComposeableHero();
std::vector<int> GetMaterials(const HeroMixList&, const HeroMixInfo& main);  // their places on the list
HeroMixChoice GetSelectableIdxs(const HeroMixList&, const std::vector<HeroMixTag>&, const std::vector<int>& chosen);

// The hero keeps its level and location; what the levels of the others had cost comes back. False: somebody or
// something is missing, and nothing has changed.
bool Compose(HeroUid main, const HeroMixList& materials);

// Composes whoever finds his materials, up to blue heroes, until nobody does any more.
struct AllComposed {
    std::vector<HeroUid> Heroes;  // those who have grown and are still there
    bool HasPrecious{};           // somebody above blue could grow: the player does that himself
};
AllComposed ComposeAll();

HeroReturn GetHeroReturnResource(HeroCid);
HeroUid ReturnHero(HeroUid);  // takes it apart and answers who stands in its place

}

}
