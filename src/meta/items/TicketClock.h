#pragma once

#include "framework/BaseManager.h"

namespace ZavUroz {

// Tickets grow back, one every twenty minutes up to the player's limit, also while the game is not running. What he has
// beyond that he keeps. They come in the city: some of what ran over while he was away or in a battle comes by mail.
class TicketClock : public BaseManager<TicketClock> {
public:
    int SecondsToNext() const;  // 0: he has as many as grow back

    void EnterScene(BaseScene*) override;
    void Update(float) override;

private:
    void SendOverflow(std::int64_t now);

    bool isBack_{};          // what ran over has not been looked at since
    std::int64_t fullAt_{};  // when he last had all of them, in this run
};

}
