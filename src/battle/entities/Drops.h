#pragma once

#include "battle/entities/Fighter.h"
#include "meta/tables/ItemTables.h"

namespace DAded {

// Something that the beaten leave behind: it pops out of them, lies there, and flies to the hero as soon as he is near.
struct DropItem {
    const DropCfg* cfg{};
    Vec2 at{}, from{}, goal{};
    float age{}, called{};  // seconds; called: since somebody has picked it up
    int group{};            // of all that one of them has left
    bool isOfBoss{}, isCalled{}, isOver{};
};

// All that lies on a field. No kind of battle has any yet, for the beaten pay at once; whoever wants it holds one,
// calls Frame, and draws what All tells.
class Drops {
public:
    enum Kind { Coin = 3, Box };  // DropCfg.Type

    void Spawn(BaseBattle&, int drop, int count, Vec2 at, bool isOfBoss = false);
    void Frame(BaseBattle&, float dt);
    void CallBoxes() { Call(Box); }  // the wave is over
    void CallAll() { Call({}); }     // the battle is
    std::span<const DropItem> All() const { return items_; }
    int Boxes{};  // that he has picked up

private:
    void Call(std::optional<Kind>);
    void PickUp(BaseBattle&, Fighter& hero, const DropItem&);
    std::vector<DropItem> items_;
    int groups_{};
};

}
