#include "meta/garden/GardenCommands.h"

#include "engine/play/play.h"
#include "meta/garden/GardenManager.h"

#include <fmt/format.h>

namespace ZavUroz {

void RegisterGardenCommands() {
    using Words = eng::Play::Words;
    auto& play = eng::ins<eng::Play>();
    play.value("pot NUMBER", [](const Words& words) -> std::string {
        const int pot = std::stoi(words.at(0));
        const auto* plant = GardenManager::Ins().GetPlantData(pot);
        if (!plant) return "none";
        if (!plant->IsHasPlant()) return "empty";
        return fmt::format("{} {} {} {}", plant->PlantID, eng::nameOf(EPlantState(plant->Period)), plant->BeeCount,
                           int(GardenManager::Ins().GetGrowth(pot).Part * 100));
    });
    play.value("bees", [](const Words&) { return std::to_string(*GardenManager::Ins().Data.AllBeeCount); });
}

}
