#include "server/World.h"

#include <charconv>
#include <chrono>
#include <fcntl.h>
#include <fstream>
#include <iostream>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace server {
namespace {

constexpr std::string_view neighbours = "neighbour-";  // how their user ids begin
constexpr std::int64_t firstMorning = 1'799'049'600;   // 2027-01-04, where nobody knows the time

// The game believes no other times: 2023 to 2038.
bool canBe(std::int64_t ms) { return ms > 1'700'000'000'000 && ms < 2'147'483'647'000; }

std::int64_t machineClock() {
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(sinceEpoch).count();
}

std::string readText(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// User ids come from outside and name files: only harmless letters stay as they are.
std::string fileName(const std::string& id) {
    std::string name;
    for (const unsigned char c : id) {
        if (std::isalnum(c) || c == '-' || c == '_')
            name += char(c);
        else
            name += '%' + std::to_string(int(c));
    }
    return name;
}

}

std::string text(const Params& params, const std::string& name) {
    const auto found = params.find(name);
    return found == params.end() ? "" : found->second;
}

std::int64_t number(const Params& params, const std::string& name) {
    const std::string value = text(params, name);
    std::int64_t out{};
    const auto [end, failed] = std::from_chars(value.data(), value.data() + value.size(), out);
    if (failed != std::errc{} || end != value.data() + value.size()) throw Refusal{400, name + " is no number"};
    return out;
}

World::World(std::filesystem::path folder, const std::string& contentFile) : folder(std::move(folder)) {
    clock = machineClock;
    std::error_code none;  // without its folder it forgets everybody at its end, and the game says what is wrong
    std::filesystem::create_directories(this->folder, none);
    content = Json::parse(readText(contentFile), nullptr, false);
    if (!content.is_object()) throw std::runtime_error("The server's content cannot be read: " + contentFile);
    lock_ = open((this->folder / "in use").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    count_ = readCount();
}

World::~World() {
    if (lock_ >= 0) close(lock_);
}

World::Turn::Turn(World& world) : lock_(world.lock_) {
    flock(lock_, LOCK_EX);
    const auto count = world.readCount();
    if (std::exchange(world.count_, count) != count) world.documents_.clear();
}

World::Turn::~Turn() { flock(lock_, LOCK_UN); }

std::int64_t World::readCount() const {
    std::int64_t count{};
    return pread(lock_, &count, sizeof count, 0) == sizeof count ? count : 0;
}

// A machine with a flat battery says that it is 2001. Until its clock is set, time goes on from when we last wrote
// here. That is the last time, not the greatest: a clock that was ahead once and is right again leaves no trace.
std::int64_t World::nowMs() {
    const std::int64_t told = clock();
    if (canBe(told)) lag_ = 0;
    if (!canBe(told + lag_)) {
        struct stat file;
        const std::int64_t last = fstat(lock_, &file) == 0 ? file.st_mtim.tv_sec : 0;
        lag_ = (canBe(last * 1000) ? last : firstMorning) * 1000 - told;
        std::cerr << "This machine's clock can't be right: until it is set, days pass only while you play" << std::endl;
    }
    return told + lag_ + clockShift * 1000;
}

Json& World::document(const std::string& name) {
    const auto [entry, fresh] = documents_.try_emplace(name);
    Document& document = entry->second;
    if (fresh) {
        document.written = readText(folder / (name + ".json"));
        document.json = Json::parse(document.written, nullptr, false);
        if (!document.json.is_object()) document.json = Json::object();
    }
    return document.json;
}

Json& World::save(const std::string& uid) { return document("saves/" + fileName(uid)); }

Json& World::player(const std::string& uid) {
    Json& player = document("players/" + fileName(uid));
    if (player.contains("frid")) return player;
    player = {{"frid", ""}, {"friends", Json::array()}, {"applications", Json::array()}, {"mails", Json::array()}};
    if (uid.starts_with(neighbours)) {
        player["frid"] = uid.substr(neighbours.size());
        return player;
    }
    Json& ids = document("friend_ids");
    const std::string id = std::to_string(10000001 + ids.size());
    ids[id] = uid;
    player["frid"] = id;
    for (const Json& each : content["neighbours"])
        if (each.value("asks", false)) player["applications"].push_back(each["frid"]);
    if (const Json& letter = content["welcome"]; letter.is_object())
        player["mails"].push_back({{"mail_id", "welcome"},
                                   {"unique_id", "welcome"},
                                   {"cap", letter["cap"]},
                                   {"txt", letter["txt"]},
                                   {"items", Json::array()},
                                   {"can_del", true},
                                   {"ts", now()},
                                   {"valid_ts", 0},
                                   {"status", 1},
                                   {"forever", true}});
    return player;
}

std::string World::uidOf(const std::string& friendId) {
    if (neighbour(friendId)) return std::string(neighbours) + friendId;
    return document("friend_ids").value(friendId, "");
}

const Json* World::neighbour(const std::string& friendId) const {
    const auto all = content.find("neighbours");
    if (all == content.end()) return nullptr;
    for (const Json& each : *all)
        if (each["frid"] == friendId) return &each;
    return nullptr;
}

void World::write() {
    bool hasWritten = false;
    for (auto& [name, document] : documents_) {
        std::string text = document.json.dump(1, ' ', false, Json::error_handler_t::replace);
        if (text == document.written) continue;
        const auto file = folder / (name + ".json");
        const auto fresh = folder / (name + ".new");
        std::error_code failed;
        std::filesystem::create_directories(file.parent_path(), failed);
        std::ofstream out(fresh, std::ios::binary);
        out << text;
        out.close();
        if (out) std::filesystem::rename(fresh, file, failed);
        if (!out || failed)
            std::cerr << "Cannot write " << file << std::endl;
        else
            document.written = std::move(text), hasWritten = true;
    }
    if (!hasWritten) return;
    if (pwrite(lock_, &++count_, sizeof count_, 0) < 0) std::cerr << "Cannot write " << folder << std::endl;
    if (!lag_) return;
    const timespec times[]{{0, UTIME_OMIT}, {now(), 0}};  // the machine would note its own
    futimens(lock_, times);
}

}
