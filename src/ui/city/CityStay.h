#pragma once

#include "engine/app.h"

namespace ZavUroz {

// How long the player stays in the city between two battles, without the time in which the game sleeps. Analytics want
// to know.
class CityStay : public eng::Module {
public:
    static CityStay& Ins() { return eng::ins<CityStay>(); }
    void Begin();   // the city is open
    void Report();  // a battle begins

    void focus(bool hasFocus) override;

private:
    void Note();

    std::optional<std::int64_t> since_;  // Unix seconds; none: not there, or asleep
};

}
