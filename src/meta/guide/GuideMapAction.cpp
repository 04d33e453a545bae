#include "meta/guide/GuideMapAction.h"

#include "meta/guide/Define.h"

#include <algorithm>

namespace MainGame {
namespace {

using enum GuidePlace;
using namespace ZavUroz::GameConfig::Guide;

constexpr int flowerpotStep = 30002;

constexpr GuideMapAction actions[]{
    {.Step = Guide102, .Begin = GuideAct::ShowGridMask, .Spot = Top, .HandFrom = FirstOffer, .HandTo = GridFloor},
    {.Step = Guide104,
     .Begin = GuideAct::ShowGridMask,
     .Spot = Top,
     .HandFrom = OfferedHero,
     .HandTo = HeroInGrid,
     .HandDelayMs = 750},
    {.Step = Guide105, .Spot = Purse, .TakesTaps = true},
    {.Step = Guide109, .Begin = GuideAct::ShowGridMask, .Spot = Top, .HandFrom = LastOfferedCell, .HandTo = GridFloor},
    {.Step = Guide114, .Spot = Storage, .TakesTaps = true},
    {.Step = Guide115, .TakesTaps = true},
    {.Step = flowerpotStep, .Spot = EmptyFlowerpot, .TakesTaps = true, .End = GuideAct::OpenPlants},
    {.Step = DevilGuide90006, .Spot = Centre, .HandFrom = DevilsHero, .HandTo = DevilsSameHero, .HandDelayMs = 750},
    {.Step = DevilGuideEndId, .Spot = DevilsShovel, .TakesTaps = true, .End = GuideAct::LetDevilsCome},
};

}

const GuideMapAction GuideMapAction::ForMonster{.Spot = Monster, .TakesTaps = true, .End = GuideAct::OpenPictorialBook};

const GuideMapAction* GuideMapAction::Of(int step) {
    const auto* found = std::ranges::find(actions, step, &GuideMapAction::Step);
    return found == std::end(actions) ? nullptr : found;
}

}
