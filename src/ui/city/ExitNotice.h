#pragma once

#include "engine/events.h"

namespace ZavUroz {

// The server sends the player away: he must log in anew, or get a newer version. He is told so in the city, and then
// the game ends. What comes during a battle waits for his return.
class ExitNotice {
public:
    ExitNotice();
    static ExitNotice& Ins() { return eng::ins<ExitNotice>(); }
    void ShowInCity();

private:
    static eng::Task<> Tell(int errorCode);

    std::optional<int> errorCode_;
    eng::Sub heard_;
    eng::Scope tasks_;
};

}
