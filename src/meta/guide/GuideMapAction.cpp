#include "meta/guide/GuideMapAction.h"

#include "meta/guide/Define.h"

#include <algorithm>

namespace MainGame {
namespace {

using enum GuidePlace;
using namespace ZavUroz::GameConfig::Guide;

constexpr int flowerpotStep = 30002;
constexpr float toMerge = .75f;  // seconds

constexpr GuideMapAction actions[]{
    {.Step = Guide102, .HandFrom = FirstOffer, .HandTo = Room},
    {.Step = Guide104, .HandFrom = OfferedHero, .HandTo = HeroInGrid, .HandAfter = toMerge},
    {.Step = Guide112, .HandFrom = OfferedLeek, .HandTo = Room},
    {.Step = Guide116, .HandFrom = OfferedPurse, .HandTo = Room},
    {.Step = Guide105, .Spot = Purse},
    {.Step = Guide109, .HandFrom = OfferedBed, .HandTo = Room},
    {.Step = Guide114, .Spot = Storage},
    {.Step = Guide115, .Spot = HeroForSale},
    {.Step = flowerpotStep, .Spot = EmptyFlowerpot, .End = GuideAct::OpenPlants},
    {.Step = DevilGuide90006, .HandFrom = DevilsHero, .HandTo = DevilsSameHero, .HandAfter = toMerge},
    {.Step = DevilGuideEndId, .Spot = DevilsShovel},
};

}

const GuideMapAction GuideMapAction::ForMonster{.Spot = Monster, .End = GuideAct::OpenPictorialBook};

const GuideMapAction* GuideMapAction::Of(int step) {
    const auto* found = std::ranges::find(actions, step, &GuideMapAction::Step);
    return found == std::end(actions) ? nullptr : found;
}

}
