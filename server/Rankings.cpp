#include "server/Endpoints.h"

#include <algorithm>

namespace server {
namespace {

constexpr std::int64_t hour = 3600, day = 24 * hour, week = 7 * day;
constexpr std::int64_t firstMonday = 4 * day - 8 * hour;  // Monday 00:00 at UTC+8 after the epoch

std::int64_t weekOf(std::int64_t time) { return (time - firstMonday) / week; }
std::int64_t startOfWeek(std::int64_t number) { return firstMonday + number * week; }

int tierCount(const World& world) { return int(world.content["arena"]["tiers"].size()); }

// A group's entries, best first. Invented rivals keep a lonely player company; their strength follows the group's.
Json entries(World& world, const std::string& group, std::int64_t strength) {
    Json list = Json::array();
    for (const auto& [uid, entry] : world.document("ranks")[group].items()) list.push_back(entry);
    int place = 0;
    for (const Json& name : world.content["rivals"]) {
        ++place;
        list.push_back(
            {{"rank_value", strength * place * place / 10}, {"name", name}, {"icon", 0}, {"frame", 0}, {"frid", ""}});
    }
    std::stable_sort(list.begin(), list.end(),
                     [](const Json& a, const Json& b) { return a["rank_value"] > b["rank_value"]; });
    int rank = 0;
    for (Json& entry : list) entry["rank"] = ++rank;
    return list;
}

Json board(World& world, const Params& params, std::int64_t strength) {
    const std::string group = text(params, "group");
    if (group.empty()) throw Refusal{20005, "no such group"};
    const std::string friendId = world.player(text(params, "uid"))["frid"];
    Json board{{"on_rank", false}, {"rank_value", 0}, {"rank", 0}, {"uname", ""}, {"icon", 0}, {"frame", 0}};
    board["rank_list"] = entries(world, group, strength);
    for (const Json& entry : board["rank_list"]) {
        if (entry["frid"] != friendId) continue;
        board["on_rank"] = true;
        board["uname"] = entry["name"];
        for (const char* same : {"rank_value", "rank", "icon", "frame"}) board[same] = entry[same];
    }
    return board;
}

// An upload that arrives twice bears the same time and counts once.
Json& enter(World& world, const Params& params, bool adds) {
    const std::string uid = text(params, "uid"), group = text(params, "group");
    if (group.empty()) throw Refusal{20005, "no such group"};
    const std::int64_t value = number(params, "rank_value"), time = number(params, "check_time");
    const std::string friendId = world.player(uid)["frid"];
    Json& entry = world.document("ranks")[group][uid];
    const std::int64_t before = entry.is_object() ? entry.value("rank_value", std::int64_t{}) : 0;
    const bool again = entry.is_object() && entry.value("check_time", std::int64_t{}) == time;
    const std::int64_t after = again ? before : adds ? before + value : std::max(before, value);
    entry = {{"rank_value", after},
             {"name", text(params, "uname")},
             {"icon", number(params, "icon")},
             {"frame", number(params, "frame")},
             {"frid", friendId},
             {"check_time", time}};
    return entry;
}

std::int64_t arenaStrength(World& world, const Params& params) {
    const int tier = std::max(1, std::atoi(text(params, "group").c_str()));
    return world.content["arena"]["rival_damage"].get<std::int64_t>() * tier;
}

std::int64_t bossStrength(World& world) { return world.content["boss"]["rival_points"]; }

// At the end of a week the best of a group rise by a tier and the last fall.
int tierAfter(World& world, const std::string& uid, const Json& arena) {
    const int tier = arena["tier"];
    const Params params{{"uid", uid}, {"group", arena["group"]}};
    const Json last = board(world, params, arenaStrength(world, params));
    if (!last["on_rank"]) return tier;
    const Json& rules = world.content["arena"]["tiers"][tier - 1];
    if (last["rank"] <= rules["up"]) return std::min(tier + 1, tierCount(world));
    if (last["rank"] > rules["up"].get<int>() + rules["maintain"].get<int>()) return std::max(tier - 1, 1);
    return tier;
}

}

Json arenaSeason(World& world, const Params& params) {
    const Json& arena = world.content["arena"];
    const std::int64_t weeks = arena["season_weeks"];
    const std::int64_t season = weekOf(world.now()) / weeks;
    const std::int64_t end = startOfWeek((season + 1) * weeks);
    const Json& own = world.player(text(params, "uid"));
    return {{"season_id", season},
            {"season_name", arena["season_name"]},
            {"end_time", end - hour},
            {"show_end_time", end},
            {"arena_level", arena["arena_level"]},
            {"rank_group_config", arena["tiers"]},
            {"on_season", own.contains("arena")},
            {"rank_group", own.contains("arena") ? own["arena"]["tier"] : Json(1)},
            {"duration", weeks * 7}};
}

Json arenaGroup(World& world, const Params& params) {
    const std::string uid = text(params, "uid");
    const std::int64_t number = weekOf(world.now());
    const Json before = world.player(uid).value("arena", Json::object());
    if (before.value("week", std::int64_t{-1}) != number) {
        const int tier = before.empty() ? 1 : tierAfter(world, uid, before);
        world.player(uid)["arena"] = {{"week", number},
                                      {"tier", tier},
                                      {"group", std::to_string(tier) + "-" + std::to_string(number)},
                                      {"old_group", before.value("group", "")}};
    }
    const Json arena = world.player(uid)["arena"];
    const Params own{{"uid", uid}, {"group", arena["group"]}};
    const Json standing = board(world, own, arenaStrength(world, own));
    const std::int64_t end = startOfWeek(number + 1);
    return {{"group", arena["group"]},
            {"old_group", arena["old_group"]},
            {"not_allowed_battle_time", end - 2 * hour},
            {"settlement_start_time", end - hour},
            {"settlement_end_time", end},
            {"rank_group", arena["tier"]},
            {"rank", standing["rank"]},
            {"on_rank", standing["on_rank"]},
            {"rank_value", standing["rank_value"]}};
}

Json arenaUpload(World& world, const Params& params) {
    return {{"rank_value", enter(world, params, false)["rank_value"]}};
}

Json arenaList(World& world, const Params& params) { return board(world, params, arenaStrength(world, params)); }

Json bossGroup(World& world, const Params& params) {
    const std::int64_t playerLevel = number(params, "lv");
    const Json& levels = world.content["boss"]["group_levels"];
    const auto level =
        std::count_if(levels.begin(), levels.end(), [&](const Json& from) { return from <= playerLevel; });
    return {{"group", text(params, "tag") + "-" + std::to_string(level)}, {"group_level", level}};
}

Json bossUpload(World& world, const Params& params) {
    const Json total = enter(world, params, true)["rank_value"];
    return {{"rank_value", total}, {"rank", board(world, params, bossStrength(world))["rank"]}};
}

Json bossList(World& world, const Params& params) {
    Json list = board(world, params, bossStrength(world));
    const std::string group = text(params, "group");
    list["group_level"] = std::atoi(group.substr(group.rfind('-') + 1).c_str());
    return list;
}

Json forgetRanks(World& world, const Params& params) {
    const std::string uid = text(params, "uid");
    for (Json& group : world.document("ranks")) group.erase(uid);
    world.player(uid).erase("arena");
    return Json::object();
}

}
