#pragma once

#include "engine/http.h"

namespace Tessel::Service {

// Orders to the local game server: "slow" with seconds, "gone", "back", "clock" … as its GameServer.h lists them.
// Throws what the server complains about.
eng::Task<std::string> OrderLocalServer(std::string command, eng::Form = {});

}
