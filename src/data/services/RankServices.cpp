/*
 * Wraps the leaderboard requests of two contests, one under /rank and one under /dkRank. The
 * methods send a request, decode what they need of the answer and leave it to a wrapper what a
 * failure becomes. OrRefused lets a ServerException through and turns other failures into none;
 * OrNone and OrDefault swallow refusals as well. UpdGroup in both classes posts a value and
 * returns the one the server answers with.
 */
#include "data/services/RankServices.h"

namespace Main::Module::Services {
using eng::Task;
using Tessel::Service::OrDefault, Tessel::Service::OrNone, Tessel::Service::OrRefused;

Task<std::optional<ArenaSeason>> ArenaService::InitSeason() {
    return OrRefused(Read<ArenaSeason>(Get("/rank/init_season")));
}

Task<ArenaService::Group> ArenaService::GetGroup() {
    // This coroutine may outlive GetGroup, which only hands on its task. It captures nothing,
    // since captures would die with the lambda object; the answer is a parameter and so lives in
    // the coroutine's own frame.
    const auto read = [](Task<std::string> answer) -> Task<Group> {
        const std::string data = co_await std::move(answer);
        // GroupData has no field for rank_value, so the same text is read a second time. If either
        // part fails, both are lost: the caller gets no Data and a RankValue of 0.
        co_return Group{Decode<GroupData>(data), Decode<std::int64_t>(Member(data, "rank_value"))};
    };
    return OrDefault(read(Get("/rank/init_group")));
}

Task<std::int64_t> ArenaService::UpdGroup(std::string group, std::string uname, int icon, int frame,
                                          std::int64_t rankValue, std::int64_t checkTime) {
    const auto best = co_await OrRefused(Read<std::int64_t>(Post("/rank/upd", {{"group", group},
                                                                               {"uname", uname},
                                                                               {"icon", icon},
                                                                               {"frame", frame},
                                                                               {"rank_value", rankValue},
                                                                               {"check_time", checkTime}}),
                                                            "rank_value"));
    co_return best.value_or(0);
}

Task<std::optional<RankData>> ArenaService::GetRankList(std::string group) {
    return OrRefused(Read<RankData>(Get("/rank/list", {{"group", group}})));
}

Task<> ArenaService::ClearUserData() { co_await OrNone(Post("/rank/gm_clear_user_data")); }

Task<std::optional<CrusadeGroup>> CrusadeService::GetGroup(std::string tag, int lv) {
    return OrNone(Read<CrusadeGroup>(Get("/dkRank/init_group", {{"tag", tag}, {"lv", lv}})));
}

// The total is of use even when the rank is missing.
Task<CrusadeService::Standing> CrusadeService::UpdGroup(std::string group, std::string tag, std::string uname, int icon,
                                                        int frame, std::int64_t rankValue, std::int64_t checkTime) {
    const auto data = co_await OrRefused(Post("/dkRank/upd", {{"group", group},
                                                              {"tag", tag},
                                                              {"uname", uname},
                                                              {"icon", icon},
                                                              {"frame", frame},
                                                              {"rank_value", rankValue},
                                                              {"check_time", checkTime}}));
    Standing standing;
    if (!data) co_return standing;
    try {
        // Member throws on a missing name, so the order matters. An answer with only a rank_value
        // of 500 gives Total 500 and Rank 0; one with only a rank of 3 gives 0 for both, because
        // the second line is not reached.
        standing.Total = Decode<std::int64_t>(Member(*data, "rank_value"));
        standing.Rank = Decode<int>(Member(*data, "rank"));
    } catch (const std::exception& failure) {
        eng::log(eng::Level::Error, failure.what());
    }
    co_return standing;
}

Task<std::optional<RankData>> CrusadeService::GetRankList(std::string group, std::string tag) {
    return OrRefused(Read<RankData>(Get("/dkRank/list", {{"group", group}, {"tag", tag}})));
}

Task<> CrusadeService::ClearUserData() { co_await OrNone(Post("/dkRank/gm_clear_user_data")); }

}
