#pragma once

namespace MainGame {

// What the tutorial points at in a battle or in the garden. Whoever has it says where it is: GuideManager::OnPlace.
enum class GuidePlace {
    None,
    Top,     // of the screen, near its edge
    Centre,  // of the screen
    FirstOffer,
    LastOfferedCell,
    OfferedHero,  // the one that the tutorial has the player merge …
    HeroInGrid,   // … with this one
    GridFloor,
    Purse,
    Storage,
    DevilsHero,
    DevilsSameHero,
    DevilsShovel,
    Monster,  // the lowest of the kind that is introduced
    EmptyFlowerpot,
};

// What it asks them to do, as events of the game's text bus.
namespace GuideAct {
inline constexpr const char* ShowGridMask = "Guide_ShowGridMask";
inline constexpr const char* HideGridMask = "Guide_HideGridMask";
inline constexpr const char* OpenPlants = "Guide_OpenPlants";
inline constexpr const char* LetDevilsCome = "Guide_LetDevilsCome";
inline constexpr const char* OpenPictorialBook = "Guide_OpenPictorialBook";  // on the monster that is introduced
}

// How one step of the tutorial points at the map, and what a tap there does. A step whose move the player has to make
// himself takes no taps: the game completes it.
struct GuideMapAction {
    int Step{};
    const char* Begin{};              // GuideAct
    GuidePlace Spot{};                // lit up
    GuidePlace HandFrom{}, HandTo{};  // a hand leads from here to there
    int HandDelayMs{};                // real time, once the step is shown
    bool TakesTaps{};
    const char* End{};  // GuideAct, after a tap

    static const GuideMapAction* Of(int step);  // none: nothing on the map belongs to it
    static const GuideMapAction ForMonster;     // of every step that introduces a monster
};

}
