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
    const Json& faces = world.content["rival_icons"];
    int place = 0;
    for (const Json& name : world.content["rivals"]) {
        ++place;
        list.push_back({{"rank_value", strength * place * place / 10},
                        {"name", name},
                        {"icon", faces[std::size_t(place) % faces.size()]},
                        {"frame", 0},
                        {"frid", ""}});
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

std::int64_t seasonOf(const World& world, std::int64_t week) {
    return week / world.content["arena"]["season_weeks"].get<std::int64_t>();
}

const Json& rulesOf(const World& world, int tier) { return world.content["arena"]["tiers"].at(std::size_t(tier - 1)); }

void send(World& world, Json& player, const std::string& id, const Json& text, const Json& items) {
    constexpr std::int64_t month = 30 * day;  // from now on: he may have been away for long
    if (items.empty()) return;
    player["mails"].push_back({{"mail_id", "arena"},
                               {"unique_id", id},
                               {"cap", text["cap"]},
                               {"txt", text["txt"]},
                               {"items", items},
                               {"can_del", true},
                               {"ts", world.now()},
                               {"valid_ts", world.now() + month},
                               {"status", 1},
                               {"forever", false}});
}

// What a rank earns: the first interval that reaches so far, or what stands behind the last one.
Json rewardOf(const Json& rules, int rank) {
    std::size_t place = 0;
    while (place < rules["settlement_rank"].size() && rules["settlement_rank"][place] < rank) place++;
    return place < rules["settlement_rewards"].size() ? rules["settlement_rewards"][place] : Json::array();
}

// At the end of a week the best of a group rise by a tier and the last fall.
int tierAfter(const World& world, int tier, int rank) {
    const Json& rules = rulesOf(world, tier);
    if (rank <= rules["up"]) return std::min(tier + 1, tierCount(world));
    if (rank > rules["up"].get<int>() + rules["maintain"].get<int>()) return std::max(tier - 1, 1);
    return tier;
}

}

// The player's last week is over: its rewards are sent, with those of the season if that is over, too, and he stands in
// his new group. All of it is in one document, so it happens once, whenever he comes back.
void settleArena(World& world, const std::string& uid) {
    const std::int64_t week = weekOf(world.now());
    Json& player = world.player(uid);
    if (!player.contains("arena") || player["arena"]["week"] == week) return;
    const Json before = player["arena"];
    const std::int64_t lastWeek = before["week"], season = seasonOf(world, lastWeek);
    int tier = before["tier"];
    const Params params{{"uid", uid}, {"group", before["group"]}};
    const Json last = board(world, params, arenaStrength(world, params));
    const Json& texts = world.content["arena"]["mails"];
    if (last["on_rank"])
        send(world, player, "week-" + std::to_string(lastWeek), texts["week"],
             rewardOf(rulesOf(world, tier), last["rank"]));
    if (season != seasonOf(world, week)) {
        if (before.value("fought", std::int64_t{-1}) == season)
            send(world, player, "season-" + std::to_string(season), texts["season"],
                 rulesOf(world, tier)["season_rewards"]);
        tier = rulesOf(world, tier)["reset_rank"];
    } else if (last["on_rank"]) {
        tier = tierAfter(world, tier, last["rank"]);
        if (tier > before["tier"])
            send(world, player, "reach-" + std::to_string(lastWeek), texts["reach"],
                 rulesOf(world, tier)["reach_rewards"]);
    }
    player["arena"].update({{"week", week},
                            {"tier", tier},
                            {"group", std::to_string(tier) + "-" + std::to_string(week)},
                            {"old_group", before["group"]}});
}

Json arenaSeason(World& world, const Params& params) {
    const std::string uid = text(params, "uid");
    settleArena(world, uid);
    const Json& arena = world.content["arena"];
    const std::int64_t weeks = arena["season_weeks"];
    const std::int64_t season = seasonOf(world, weekOf(world.now()));
    const std::int64_t end = startOfWeek((season + 1) * weeks);
    const Json own = world.player(uid).value("arena", Json::object());
    return {{"season_id", season},
            {"season_name", arena["season_name"]},
            {"end_time", end - hour},
            {"show_end_time", end},
            {"arena_level", arena["arena_level"]},
            {"rank_group_config", arena["tiers"]},
            {"on_season", own.value("fought", std::int64_t{-1}) == season},
            {"rank_group", own.value("tier", 1)},
            {"duration", weeks * 7}};
}

Json arenaGroup(World& world, const Params& params) {
    const std::string uid = text(params, "uid");
    settleArena(world, uid);
    const std::int64_t number = weekOf(world.now());
    Json& player = world.player(uid);
    if (!player.contains("arena"))
        player["arena"] = {{"week", number}, {"tier", 1}, {"group", "1-" + std::to_string(number)}, {"old_group", ""}};
    const Json arena = player["arena"];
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
    Json& player = world.player(text(params, "uid"));
    if (player.contains("arena")) player["arena"]["fought"] = seasonOf(world, player["arena"]["week"]);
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
