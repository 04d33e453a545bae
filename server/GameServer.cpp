#include "server/GameServer.h"

#include "server/Endpoints.h"

#include <algorithm>
#include <fstream>
#include <sstream>

namespace server {
namespace {

using Endpoint = Json (*)(World&, const Params&);

const std::map<std::string, Endpoint, std::less<>> endpoints{
    {"/rank/init_season", arenaSeason},
    {"/rank/init_group", arenaGroup},
    {"/rank/upd", arenaUpload},
    {"/rank/list", arenaList},
    {"/rank/gm_clear_user_data", forgetRanks},
    {"/dkRank/init_group", bossGroup},
    {"/dkRank/upd", bossUpload},
    {"/dkRank/list", bossList},
    {"/dkRank/gm_clear_user_data", forgetRanks},
    {"/friend/list", friendList},
    {"/friend/application_list", friendApplications},
    {"/friend/find_frid", friendFind},
    {"/friend/add_frid", friendAdd},
    {"/friend/del_frid", friendRemove},
    {"/friend/handle_request", friendAnswer},
    {"/friend/batch_handle", friendAnswerAll},
    {"/mail/get", mailList},
    {"/mail/award", mailClaim},
    {"/mail/del", mailDelete},
    {"/mail/send_local_mail", mailSend},
    {"/duel_field/matching", duelMatch},
    {"/duel_field/wave_result", duelResult},
    {"/Feedback/report", feedback},
};

constexpr int unknownPlayer = 1001, otherDevice = 1002, oldVersion = 1003, sendAgain = 1004, badRequest = 400;
constexpr std::size_t keptAnswers = 100;  // of each player

std::string dump(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

Json saveReply(int code, std::string message = "", std::string data = "") {
    return {{"code", code}, {"message", std::move(message)}, {"data", std::move(data)}};
}

// Versions of saved data are numbers. An older game would lose what a newer one has saved.
bool isTooOld(const std::string& version, const Json& save) {
    return std::atoi(version.c_str()) < std::atoi(save.value("v", "").c_str());
}

// The newest archive in the folder "hotfix"; its name is its version: 12.zip.
int newestHotFix(const std::filesystem::path& folder) {
    int newest{};
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none))
        if (entry.path().extension() == ".zip") newest = std::max(newest, std::atoi(entry.path().stem().c_str()));
    return newest;
}

std::string readFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

}

GameServer::GameServer(std::filesystem::path folder, Keys keys, const std::string& contentFile)
    : world(std::move(folder), contentFile), keys_(std::move(keys)) {}

Answer GameServer::answer(const Question& question) {
    if (garbage_) return {.body = "<html><body>Welcome to the hotel network</body></html>", .delay = slow_};
    const World::Turn turn(world);
    Answer answer = treat(question);
    answer.delay = slow_;
    world.write();
    return answer;
}

Answer GameServer::treat(const Question& question) {
    const std::string& path = question.path;
    if (path.starts_with("/hotfix/")) {
        const int version = std::atoi(path.substr(8).c_str());
        std::string archive = readFile(world.folder / "hotfix" / (std::to_string(version) + ".zip"));
        return archive.empty() ? Answer{.status = 404} : Answer{.body = std::move(archive)};
    }
    if (path == "/version.txt") {  // the newest version of the game, when a developer has put one there
        std::string version;       // without the end of its line: the game takes each letter at its word
        std::ifstream(world.folder / "version.txt") >> version;
        return version.empty() ? Answer{.status = 404} : Answer{.body = std::move(version)};
    }
    if (path.starts_with("/api/data/")) {
        if (refuse_) return {.body = dump(saveReply(refuse_, "refused"))};
        if (path == "/api/data/saveData") return {.body = dump(saveData(question))};
        if (path == "/api/data/loadData") return {.body = dump(loadData(question))};
        if (path == "/api/data/time") return {.body = dump({{"code", 0}, {"data", {{"ts", world.nowMs()}}}})};
        if (path == "/api/data/deleteData") {
            world.save(text(question.params, "uid")) = Json::object();
            return {.body = dump(saveReply(0))};
        }
    }
    if (!path.starts_with("/api/")) return {.status = 404};
    try {
        return {.body = dump({{"status", "success"}, {"data", signedRequest(question)}})};
    } catch (const Refusal& no) {
        return {.body = dump({{"status", "fail"}, {"data", {{"error_code", no.code}, {"error", no.text}}}})};
    } catch (const Json::exception& wrong) {
        return {.status = 500, .body = wrong.what()};
    }
}

// A game that has not heard the answer asks again, with the same request_id: it gets that answer, and nothing happens
// twice.
Json GameServer::signedRequest(const Question& question) {
    if (refuse_) throw Refusal{refuse_, "refused"};
    const Params& params = question.params;
    if (text(params, "sign") != signature(params, keys_.app)) throw Refusal{badRequest, "wrong signature"};
    if (text(params, "uid").empty()) throw Refusal{badRequest, "nobody asks"};
    const std::string path = question.path.substr(4);
    if (path == "/config/sys_init") return startUp(question);
    const auto endpoint = endpoints.find(path);
    if (endpoint == endpoints.end()) throw Refusal{404, "no such request"};
    const std::string uid = text(params, "uid"), id = text(params, "request_id");
    if (id.empty()) return endpoint->second(world, params);
    if (const Json& known = world.player(uid)["answers"]; known.contains(id)) return known[id];
    Json answer = endpoint->second(world, params);
    Json& known = world.player(uid)["answers"];
    known[id] = answer;
    if (known.size() > keptAnswers) known.erase(known.begin());
    return answer;
}

Json GameServer::startUp(const Question& question) {
    Json config{{"need_upd", false}, {"snrw", true}, {"user_data_status", 0}, {"once", true}};
    config.update(world.document("config"));
    if (const int version = newestHotFix(world.folder / "hotfix")) {
        const std::string name = std::to_string(version) + ".zip";
        config["hot_fix"] = {{"md5", md5(readFile(world.folder / "hotfix" / name))},
                             {"url", question.base + "/hotfix/" + name},
                             {"version", version}};
    }
    config["frid"] = world.player(text(question.params, "uid"))["frid"];
    return config;
}

Json GameServer::saveData(const Question& question) {
    const auto body = unpack(question.body, keys_.cipher);
    const Json request = body ? Json::parse(*body, nullptr, false) : Json();
    if (!request.is_object() || !request.contains("data")) return saveReply(badRequest, "unreadable");
    Json& save = world.save(request.value("uid", ""));
    if (isTooOld(request.value("v", ""), save)) return saveReply(oldVersion, "saved by a newer version");
    const std::string device = request.value("dev", "");
    if (save.value("dev", device) != device) return saveReply(otherDevice, "loaded on another device since");
    save["dev"] = device;
    save["v"] = request.value("v", "");
    for (const auto& [name, block] : request["data"].items()) save["blocks"][name] = block;
    if (resave_.empty()) return saveReply(0);
    return saveReply(sendAgain, "", dump({{"db_name", std::exchange(resave_, Json())}}));
}

// The device that loaded a save last owns it.
Json GameServer::loadData(const Question& question) {
    Json& save = world.save(text(question.params, "uid"));
    if (isTooOld(text(question.params, "v"), save)) return saveReply(oldVersion, "saved by a newer version");
    save["dev"] = text(question.params, "dev");
    if (!save.contains("blocks")) return saveReply(unknownPlayer, "a new player");
    return saveReply(0, "", pack(dump({{"currTS", world.nowMs()}, {"data", save["blocks"]}}), keys_.cipher));
}

Json GameServer::order(const std::string& command, const Params& params) {
    const World::Turn turn(world);
    if (command == "slow") {
        slow_ = float(std::atof(text(params, "seconds").c_str()));
    } else if (command == "refuse") {
        refuse_ = int(number(params, "code"));
    } else if (command == "garbage") {
        garbage_ = true;
    } else if (command == "well") {
        slow_ = 0;
        refuse_ = 0;
        garbage_ = false;
    } else if (command == "clock") {
        world.clockShift += number(params, "seconds");
    } else if (command == "config") {
        for (const auto& [name, value] : params) world.document("config")[name] = Json::parse(value, nullptr, false);
    } else if (command == "resave") {
        std::istringstream names(text(params, "names"));
        for (std::string name; std::getline(names, name, ',');) resave_.push_back(name);
    } else if (command == "block") {
        return world.save(text(params, "uid")).value("blocks", Json::object()).value(text(params, "name"), Json());
    } else if (command == "mail") {
        Params mail = params;
        mail["aim_frid"] = world.player(text(params, "uid"))["frid"];
        mail["mail_id"] = "news";
        if (params.contains("item"))  // item=100001 count=50; a play script can't write a list
            mail["items"] =
                dump(Json::array({{{"item_id", number(params, "item")}, {"item_num", number(params, "count")}}}));
        mail["canDel"] = "True";
        mail["ts"] = std::to_string(world.now());
        mail["validTS"] = std::to_string(world.now() + 7 * 24 * 3600);
        mailSend(world, mail);
    } else {
        throw Refusal{404, "no such order: " + command};
    }
    world.write();
    return Json::object();
}

}
