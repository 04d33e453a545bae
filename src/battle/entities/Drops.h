#pragma once

#include "battle/entities/Fighter.h"
#include "meta/items/Define.h"
#include "meta/tables/ItemTables.h"

namespace DAded {

// Something that the beaten leave behind: it pops out of them, lies there, and flies to the hero as soon as he is near.
// What the player takes home flies to him from anywhere.
struct DropItem {
    int id{};              // DropCfg, or the thing that he takes home
    const DropCfg* cfg{};  // of what only counts in this battle
    Vec2 at{}, from{}, goal{};
    float age{}, called{};  // seconds; called: since somebody has picked it up
    int group{};            // of all that one of them has left
    bool isOfBoss{}, isCalled{}, isOver{};
};

// All that lies on a field.
class Drops {
public:
    void Spawn(BaseBattle&, int drop, int count, Vec2 at, bool isOfBoss = false);
    void Frame(BaseBattle&, float dt);
    void CallBoxes() { Call(EDropType::XRandomBox); }  // the wave is over
    void CallAll() { Call({}); }                       // the battle is
    std::span<const DropItem> All() const { return items_; }
    std::span<const DropItem> PickedUp() const { return pickedUp_; }  // seen beside the hero, one of a kind
    int Boxes{};                                                      // that he has picked up

private:
    void Call(std::optional<EDropType>);
    void PickUp(BaseBattle&, Fighter* hero, DropItem);
    Vec2 goal_{};  // where the hero is, or was last
    std::vector<DropItem> items_, pickedUp_;
    int groups_{};
};

}
