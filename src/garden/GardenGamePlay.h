#pragma once

#include "engine/events.h"
#include "engine/scene/scene.h"

// What lives in the city's garden: flowerpots, plants and bees. They show what meta/garden says.
namespace garden {
class Bee;
class Flowerpot;
class FollowCamera;
class TouchCameraControl;

// On the object that holds the places of the garden: "Flowerpots", one child for each pot, whose part "Ground" is seen
// before the pot is there, and the points where bees find what they need, "Pool/Points" and "Warehouse/Points".
class GardenGamePlay : public eng::Behaviour {
public:
    void onStart() override;

    void Click(int pot);  // a ripe one is harvested, every other one opens the list of pots
    Bee& NewBee(eng::Vec2 pot);
    void ReleaseBee(Bee&);
    eng::Vec2 GetPoolPoint() const { return AnyOf("Pool/Points"); }
    eng::Vec2 GetWarehousePoint() const { return AnyOf("Warehouse/Points"); }

private:
    Flowerpot* Find(int pot) const;
    bool Create(int pot, bool isNew);
    void ShowPlaces();
    void WelcomeNewPots();
    std::optional<eng::Vec2> ShowEmptyPot();  // on the screen, once it is in sight
    eng::Vec2 AnyOf(std::string_view points) const;

    std::vector<Flowerpot*> pots_;
    std::vector<Bee*> resting_;
    TouchCameraControl* view_{};
    FollowCamera* camera_{};
    std::vector<eng::Sub> subs_;
};
}
