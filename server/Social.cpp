#include "server/Endpoints.h"

#include <algorithm>
#include <fstream>

namespace server {
namespace {

constexpr std::size_t mostFriends = 50;
constexpr const char* mailBetweenPlayers = "676a81c3e1cd7e6a300ddf55";
constexpr int newMail = 1, claimedMail = 2;
constexpr std::int64_t month = 30 * 24 * 3600;

// A neighbour has always the version of the game that is asking.
Json profile(const Json& neighbour, const std::string& version) {
    Json heroes = Json::array();
    for (const Json& hero : neighbour["heroes"]) {
        const int place = int(heroes.size());
        heroes.push_back({{"Uid", place + 1}, {"Cid", hero[0]}, {"Lv", hero[1]}, {"DressedIndex", place}});
    }
    Json player = neighbour;
    player["v"] = version;
    player["friend_db"] = Json{{"Data", {{"DressHeros", heroes}}}}.dump();
    return player;
}

// A player as others see them: from the public profile that the game keeps in the cloud save.
Json profile(World& world, const std::string& friendId, const std::string& version) {
    if (const Json* neighbour = world.neighbour(friendId)) return profile(*neighbour, version);
    const std::string uid = world.uidOf(friendId);
    const std::string block = world.save(uid).value("/blocks/Self_DB"_json_pointer, "");
    const Json stored = Json::parse(block, nullptr, false);
    const Json data = stored.is_object() ? stored.value("Data", Json::object()) : Json::object();
    const auto word = [&](const char* name) { return data.contains(name) && data[name].is_string() ? data[name] : ""; };
    return {{"name", word("Nickname")},
            {"icon", data.value("Avatar", 0)},
            {"frame", data.value("AvatarFrame", 0)},
            {"lv", data.value("Level", 0)},
            {"frid", friendId},
            {"friend_db", block},
            {"v", word("V")}};
}

Json profiles(World& world, const Json& friendIds, const Params& params) {
    Json list = Json::array();
    for (const std::string id : friendIds) list.push_back(profile(world, id, text(params, "v")));
    return list;
}

bool has(const Json& list, const std::string& id) {
    return std::find(list.begin(), list.end(), Json(id)) != list.end();
}

void drop(Json& list, const std::string& id) {
    for (std::size_t i = list.size(); i-- > 0;)
        if (list[i] == id) list.erase(i);
}

Json& other(World& world, const std::string& friendId) {
    const std::string uid = world.uidOf(friendId);
    if (uid.empty()) throw Refusal{40001, "no such player"};
    return world.player(uid);
}

void answer(World& world, const std::string& uid, const std::string& friendId, bool accept) {
    Json& own = world.player(uid);
    Json& asker = other(world, friendId);
    if (!has(own["applications"], friendId)) throw Refusal{40001, "no such request"};
    if (accept) {
        if (own["friends"].size() >= mostFriends) throw Refusal{40002, "your list is full"};
        if (asker["friends"].size() >= mostFriends) throw Refusal{40003, "their list is full"};
        if (!has(own["friends"], friendId)) own["friends"].push_back(friendId);
        if (!has(asker["friends"], own["frid"])) asker["friends"].push_back(own["frid"]);
    }
    drop(own["applications"], friendId);
}

bool accepts(const Params& params) { return text(params, "handle") == "1"; }

// One that is claimed stays for another month: the answer may have been lost, and only the list can tell the game.
bool isKept(const Json& mail, std::int64_t now) {
    return mail["forever"] || mail["valid_ts"] > (mail["status"] == claimedMail ? now - month : now);
}

// What happens to each mail of a list, told one by one.
template <class Act> Json forEachMail(World& world, const Params& params, Act act) {
    Json& mails = world.player(text(params, "uid"))["mails"];
    Json results = Json::array();
    std::istringstream ids(text(params, "unique_id_list"));
    for (std::string id; std::getline(ids, id, ',');) {
        const auto found =
            std::find_if(mails.begin(), mails.end(), [&](const Json& mail) { return mail["unique_id"] == id; });
        const int reason = found == mails.end() ? 104 : act(mails, found);
        results.push_back({{"unique_id", id}, {"status", reason == 0}, {"fail_reason", reason}});
    }
    return {{"mail_status", results}};
}

}

Json friendList(World& world, const Params& params) {
    const Json& own = world.player(text(params, "uid"));
    return {{"friend_list", profiles(world, own["friends"], params)},
            {"new_application", !own["applications"].empty()}};
}

Json friendApplications(World& world, const Params& params) {
    return {{"application_list", profiles(world, world.player(text(params, "uid"))["applications"], params)}};
}

Json friendFind(World& world, const Params& params) {
    const std::string id = text(params, "id");
    other(world, id);
    return profile(world, id, text(params, "v"));
}

Json friendAdd(World& world, const Params& params) {
    const std::string id = text(params, "id");
    const Json& own = world.player(text(params, "uid"));
    Json& asked = other(world, id);
    if (own["friends"].size() >= mostFriends) throw Refusal{40002, "your list is full"};
    if (asked["friends"].size() >= mostFriends) throw Refusal{40003, "their list is full"};
    if (has(own["friends"], id)) throw Refusal{40004, "already a friend"};
    if (own["frid"] == id || has(asked["applications"], own["frid"])) throw Refusal{40005, "already asked"};
    asked["applications"].push_back(own["frid"]);
    if (world.neighbour(id)) answer(world, world.uidOf(id), own["frid"], true);
    return Json::object();
}

Json friendRemove(World& world, const Params& params) {
    const std::string id = text(params, "id");
    Json& own = world.player(text(params, "uid"));
    drop(other(world, id)["friends"], own["frid"]);
    drop(own["friends"], id);
    return Json::object();
}

Json friendAnswer(World& world, const Params& params) {
    answer(world, text(params, "uid"), text(params, "id"), accepts(params));
    return Json::object();
}

Json friendAnswerAll(World& world, const Params& params) {
    const std::string uid = text(params, "uid");
    const Json waiting = world.player(uid)["applications"];
    for (const std::string id : waiting) {
        try {
            answer(world, uid, id, accepts(params));
        } catch (const Refusal&) {
            // Who does not fit goes on waiting.
        }
    }
    const Json& own = world.player(uid);
    return {{"friend_list", profiles(world, own["friends"], params)},
            {"application_list", profiles(world, own["applications"], params)}};
}

Json mailList(World& world, const Params& params) {
    settleArena(world, text(params, "uid"));
    Json& mails = world.player(text(params, "uid"))["mails"];
    Json valid = Json::array();
    for (const Json& mail : mails)
        if (isKept(mail, world.now())) valid.push_back(mail);
    mails = valid;
    for (Json& mail : valid)  // some are written in all languages
        for (const char* part : {"cap", "txt"})
            if (mail[part].is_object())
                mail[part] = Json(mail[part].value(text(params, "language"), mail[part].value("en", "")));
    return {{"mail_list", valid}};
}

Json mailClaim(World& world, const Params& params) {
    return forEachMail(world, params, [](Json&, auto mail) {
        if ((*mail)["status"] == claimedMail) return 105;
        (*mail)["status"] = claimedMail;
        return 0;
    });
}

Json mailDelete(World& world, const Params& params) {
    return forEachMail(world, params, [](Json& mails, auto mail) {
        if (!(*mail)["can_del"]) return 106;
        mails.erase(mail);
        return 0;
    });
}

Json mailSend(World& world, const Params& params) {
    const Json items = Json::parse(text(params, "items"), nullptr, false);
    if (!items.is_array()) throw Refusal{400, "items are no list"};
    Json& mails = other(world, text(params, "aim_frid"))["mails"];
    const Json& number = world.document("mails")["last"] = world.document("mails").value("last", 0) + 1;
    mails.push_back({{"mail_id", text(params, "mail_id").empty() ? mailBetweenPlayers : text(params, "mail_id")},
                     {"unique_id", "m" + number.dump()},
                     {"cap", text(params, "cap")},
                     {"txt", text(params, "txt")},
                     {"items", items},
                     {"can_del", text(params, "canDel") == "True"},
                     {"ts", server::number(params, "ts")},
                     {"valid_ts", server::number(params, "validTS")},
                     {"status", newMail},
                     {"forever", false}});
    return Json::object();
}

Json feedback(World& world, const Params& params) {
    std::ofstream out(world.folder / "feedback.txt", std::ios::app);
    out << Json(params).dump(-1, ' ', false, Json::error_handler_t::replace) << '\n';
    return Json::object();
}

}
