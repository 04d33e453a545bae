#pragma once

#include "engine/scene/scene.h"
#include "meta/garden/GardenData.h"

namespace garden {
class Bee;
class GardenGamePlay;

// A flowerpot as it stands in the garden: what grows in it, the bees that help, and a bubble with what it wants. A tap
// on any of that is a tap on the pot.
class Flowerpot : public eng::Behaviour {
public:
    int ID{};

    void Begin(GardenGamePlay&, int pot, bool isNew);
    void Refresh();  // to what the rules say
    bool IsEmpty() const { return plant_ == 0; }
    void onTap() override;

private:
    void ShowPlant(const PlantData&);
    void ShowBees(int count);
    void ShowBubble();
    static eng::Task<> Welcome(Flowerpot*);

    GardenGamePlay* garden_{};
    int plant_{-1}, period_{};  // as they are shown
    bool isBubbleLate_{};
    eng::Ref<eng::Object> model_;
    std::vector<Bee*> bees_;
};

// On whatever belongs to a pot and can be tapped.
class PotPart : public eng::Behaviour {
public:
    void onTap() override;
};

// Keeps the bubble of a pot on the screen: at its edge, when the pot is further away.
class GardenBubble : public eng::Behaviour {
public:
    void onLateUpdate(float) override;
};
}
