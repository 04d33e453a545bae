/*
 * Fetches an opponent for a wave and reports how the wave went, both through the signed requests
 * of ServiceBase. The two differ in how they fail: Matching logs the exception and answers none,
 * while UploadWaveResult lets it reach whoever awaits the task. Neither keeps state between calls;
 * the match id and the wave number travel with each request.
 */
#include "data/services/PvPService.h"

namespace Main::Module::Services {
using eng::Task;

Task<std::optional<ServerOpponentData>> PvPService::Matching(std::string matchID, int stars, int rank, int cp,
                                                             int opport, int wave, float lower, float upper) {
    // Declared outside the try so that the log line can show an answer that could not be decoded;
    // it is still empty when Get itself threw.
    std::string data;
    try {
        data = co_await Get("/duel_field/matching", {{"match_uid", matchID},
                                                     {"stars", stars},
                                                     {"rank", rank},
                                                     {"cp", cp},
                                                     {"opport", opport},
                                                     {"wave", wave},
                                                     {"lower", lower},
                                                     {"upper", upper}});
        co_return Decode<ServerOpponentData>(data);
    } catch (const std::exception& failure) {
        eng::log(eng::Level::Warning, std::string(failure.what()) + " result:" + data);
    }
    // A refusal by the server, a dead network and an unreadable answer all end here, so the caller
    // cannot tell them apart.
    co_return std::nullopt;
}

Task<> PvPService::UploadWaveResult(std::string matchID, int wave, bool win, int opport, int icon, std::string uname,
                                    int frame, int stars, int rank, int cp, std::string attrs) {
    co_await Post("/duel_field/wave_result", {{"match_uid", matchID},
                                              {"wave", wave},
                                              {"win", win},
                                              {"opport", opport},
                                              {"icon", icon},
                                              {"uname", uname},
                                              {"frame", frame},
                                              {"stars", stars},
                                              {"rank", rank},
                                              {"cp", cp},
                                              {"attrs", attrs}});
}

}
