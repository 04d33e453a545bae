#include "meta/garden/GardenData.h"

namespace ZavUroz {

eng::OrderedMap<int, PlantData> GardenData::OnePot() {
    eng::OrderedMap<int, PlantData> pots;
    pots[0] = {};
    return pots;
}

int GardenData::GetFreeBeeCount() const {
    int free = AllBeeCount;
    for (const auto& [id, pot] : *Plants) free -= pot.BeeCount;
    return std::max(0, free);
}

}
