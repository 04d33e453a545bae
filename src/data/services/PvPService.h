#pragma once

#include "data/services/ServiceBase.h"

namespace Main::Module::Services {

// The opponent of one wave: what another player was in that wave of a duel.
struct ServerOpponentData {
    int icon{};
    std::string uname;
    int frame{};
    int stars{};  // trophies
    int rank{};   // PvP rank
    int cp{};     // combat power
    int wave{};
    int opport{};       // tries that player had left
    std::string attrs;  // heroes and wall
};
FIELDS(ServerOpponentData, icon, uname, frame, stars, rank, cp, wave, opport, attrs)

// Duels with players who are not there: before a wave an opponent, after it the own snapshot for others to meet.
class PvPService : public Tessel::Service::ServiceBase {
public:
    static PvPService& Ins() { return eng::ins<PvPService>(); }

    // lower and upper bound the opponent's strength. None: there is no opponent.
    eng::Task<std::optional<ServerOpponentData>> Matching(std::string matchID, int stars, int rank, int cp, int opport,
                                                          int wave, float lower, float upper);
    eng::Task<> UploadWaveResult(std::string matchID, int wave, bool win, int opport, int icon, std::string uname,
                                 int frame, int stars, int rank, int cp, std::string attrs);  // throws
};

}
