#pragma once

#include "server/Codec.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <nlohmann/json.hpp>

namespace server {

using Json = nlohmann::ordered_json;

// What an endpoint throws when it says no; the game shows a text for the codes it knows.
struct Refusal {
    int code{};
    std::string text;
};

std::string text(const Params&, const std::string& name);     // "" when absent
std::int64_t number(const Params&, const std::string& name);  // refused when it is none

// Everything the server remembers: JSON documents, each a file in its folder, written as soon as a request has changed
// them. Its clock can be moved, and the players' days with it.
class World {
public:
    explicit World(std::filesystem::path folder, const std::string& contentFile = "server/content.json");
    ~World();
    World(const World&) = delete;

    Json& document(const std::string& name);         // made on first use, as an empty object
    Json& save(const std::string& uid);              // the cloud save: "dev" and "blocks"
    Json& player(const std::string& uid);            // friends, mails and the like; gives everyone a friend id
    std::string uidOf(const std::string& friendId);  // "" when nobody has it
    const Json* neighbour(const std::string& friendId) const;  // one of those who live in the content; null: a player
    void write();

    // Two servers may work in one folder, for two games side by side: each takes its turn, and reads anew what the
    // other has written since.
    class Turn {
    public:
        explicit Turn(World&);
        ~Turn();
        Turn(const Turn&) = delete;

    private:
        int lock_;
    };

    std::int64_t nowMs();
    std::int64_t now() { return nowMs() / 1000; }

    Json content;  // seasons, tiers, rivals and neighbours: what a live server would be fed by its operators
    std::function<std::int64_t()> clock;  // Unix milliseconds: this machine's, until a device tells its own
    std::int64_t clockShift{};            // seconds
    std::filesystem::path folder;

private:
    struct Document {
        Json json;
        std::string written;
    };
    std::int64_t readCount() const;

    std::map<std::string, Document> documents_;
    int lock_{-1};          // an open file that counts how often any server has written here
    std::int64_t count_{};  // as far as this one knows
    std::int64_t lag_{};    // ms that the clock is behind, when it says what can't be
};

}
