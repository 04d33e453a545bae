#include "server/Endpoints.h"

#include <cmath>

namespace server {
namespace {

constexpr std::size_t keptSnapshots = 50;  // for each wave

}

// The opponent is the newest snapshot of this wave whose strength lies in the wanted range; without one, the nearest.
// Somebody alone on the server meets their own earlier self.
Json duelMatch(World& world, const Params& params) {
    const std::string uid = text(params, "uid"), match = text(params, "match_uid");
    const double power = double(number(params, "cp"));
    const double lower = power * std::atof(text(params, "lower").c_str());
    const double upper = power * std::atof(text(params, "upper").c_str());
    const Json* best{};
    double bestDistance = INFINITY;
    for (const Json& snapshot : world.document("duels")[text(params, "wave")]) {
        if (snapshot["match_uid"] == match) continue;
        const double theirs = snapshot["cp"];
        double distance = theirs >= lower && theirs <= upper ? 0 : std::abs(theirs - power);
        if (snapshot["uid"] == uid) distance += 1e12;
        if (distance > bestDistance) continue;
        best = &snapshot;
        bestDistance = distance;
    }
    if (!best) throw Refusal{50001, "no opponent yet"};
    Json opponent = *best;
    opponent.erase("uid");  // whoever knows it can play as them
    return opponent;
}

Json duelResult(World& world, const Params& params) {
    Json& wave = world.document("duels")[text(params, "wave")];
    if (!wave.is_array()) wave = Json::array();
    Json snapshot{
        {"uid", text(params, "uid")}, {"match_uid", text(params, "match_uid")}, {"uname", text(params, "uname")}};
    for (const char* name : {"icon", "frame", "stars", "rank", "cp", "wave", "opport"})
        snapshot[name] = number(params, name);
    snapshot["attrs"] = text(params, "attrs");
    wave.push_back(snapshot);
    if (wave.size() > keptSnapshots) wave.erase(0);
    return Json::object();
}

}
