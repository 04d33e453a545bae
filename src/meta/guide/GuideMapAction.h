#pragma once

namespace MainGame {

// What the tutorial points at in a battle or in the garden. Whoever has it says where it is: GuideManager::OnPlace.
enum class GuidePlace {
    None,
    FirstOffer,   // that the player can pay
    OfferedHero,  // the one that the tutorial has the player merge …
    HeroInGrid,   // … with this one
    OfferedLeek,
    OfferedPurse,
    OfferedBed,
    Room,  // for the one that is to be dragged
    StageBegin,
    StageEnd,  // corners of what it is dragged about in
    Purse,
    Storage,
    HeroForSale,
    DevilsHero,
    DevilsSameHero,
    DevilsShovel,
    Monster,  // the lowest of the kind that is introduced
    EmptyFlowerpot,
};

// What a tap on it does beyond what the tap itself does, as events of the game's text bus.
namespace GuideAct {
inline constexpr const char* OpenPlants = "Guide_OpenPlants";
inline constexpr const char* OpenPictorialBook = "Guide_OpenPictorialBook";  // on the monster that is introduced
}

// How one step of the tutorial points at the map: at something to tap, or with a hand that leads from here to there.
struct GuideMapAction {
    int Step{};
    GuidePlace Spot{};
    GuidePlace HandFrom{}, HandTo{};
    const char* End{};  // GuideAct, after a tap
    float HandAfter{};  // seconds: first he sees what lies there

    static const GuideMapAction* Of(int step);  // none: nothing on the map belongs to it
    static const GuideMapAction ForMonster;     // of every step that introduces a monster
};

}
