#pragma once

#include "framework/BaseManager.h"
#include "meta/garden/Define.h"
#include "meta/garden/GardenData.h"

namespace ZavUroz {
struct GardenHeroCfg;

// The flowerpots and their bees. A plant grows one point a second for each bee, by the server's clock, whether anybody
// looks or not, and twice as fast while the player fights. Whatever the player does here is on disk before he sees it.
class GardenManager : public BaseManager<GardenManager> {
public:
    GardenManager();
    void Init() override;
    void Update(float) override;
    void EnterScene(BaseScene*) override;
    void ExitScene(BaseScene*) override;

    GardenData& Data;
    eng::Signal<> Changed;  // what grows somewhere, how far it is, or who works there
    eng::Signal<> NewPots;  // the player has seen that he has won some: now they stand in the garden

    const PlantData* GetPlantData(int pot) const { return Data.Plants->find(pot); }
    Growth GetGrowth(int pot) const;
    std::int64_t GetProgress(const PlantData&) const;  // points, also beyond those that it needs
    bool CanHarvest(int pot) const;
    std::vector<int> GetEnablePlants() const;  // GardenHeroCfg: one for each kind of hero, if it grows nowhere yet
    bool HasEmptyPot() const;

    // What the player does. False: not possible now, and nothing has happened.
    bool GrowPlant(int pot, int plant, bool isGuidePlant = false);
    bool HarvestPlant(int pot);  // the same plant begins anew, with the same bees
    bool UprootPlant(int pot);   // the plant is lost, and its bees are free
    bool CanAllocateBee(int pot, bool isAdd) const;
    bool AllocateBee(int pot, bool isAdd);

    // Water lets a plant grow by a part of its whole way at once, a few times each.
    static int GetWaterPrice();  // diamonds
    static int GetWaterTimes();  // for each plant
    int GetWaterTimesLeft(int pot) const;
    bool BuyWater(int pot);
    eng::Task<bool> WatchForWater(int pot);  // a film; it is watered also when the window has gone meanwhile

    // For the tutorial: so many points are missing, whatever they were.
    void SetGuidePlantInfo(int pot, int left);

private:
    int GetPeriod(const PlantData&, std::int64_t progress) const;
    PlantData* Edit(int pot);
    void SetProgress(PlantData&, std::int64_t progress);
    void Keep();
    void FastGrowPlant(int pot, bool isFilm);
    void AddBees(int count);
    void AddPots(int count);
    void ProcessOldUser();

    std::vector<int> stages_;                       // points of each growing period
    std::int64_t total_{};                          // of all of them
    std::int64_t checkedAt_{};                      // the second in which growth was looked at
    double leftAt_{eng::ins<eng::Time>().realNow};  // when he was last in the city
};

// What a plant will give beyond its harvest: 1 nothing, 2 its first extra reward … The lesson's plant has the best.
int GetRewardQuality(const GardenHeroCfg&, bool isGuidePlant);

// Who has grown there. The better the harvest, the more stars he has.
struct RipeLook {
    std::string Model;  // object file, and picture
    int Star{1};
};
RipeLook LookOfRipe(int hero, int quality);

}
