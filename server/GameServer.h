#pragma once

#include "server/World.h"

namespace server {

struct Keys {
    std::string app, cipher;  // what requests are signed with, and what cloud saves are encrypted with
};

struct Question {
    std::string method, path;
    Params params;  // of the address, and of a form
    std::string body{};
    std::string base;  // how the game reached us, "http://127.0.0.1:8080"
};

struct Answer {
    int status{200};
    std::string body{};
    float delay{};  // seconds until it shall be sent
};

// The game's server, for play and tests: cloud saves, the start-up configuration, rankings, friends, mails and duels.
// It knows nothing of sockets, so that it can answer inside the game's own process as well.
class GameServer {
public:
    GameServer(std::filesystem::path folder, Keys, const std::string& contentFile = "server/content.json");

    Answer answer(const Question&);

    // A developer's orders:
    //   slow SECONDS, refuse CODE, garbage, well (ends the three)   how it treats every request from now on
    //   clock SECONDS                                               moves its clock on
    //   config                                                      sets members of the start-up configuration
    //   resave NAMES                                                asks for these blocks with the next save
    //   block UID NAME                                              the copy it holds of a save block
    //   mail UID CAP TXT ITEMS, or ITEM COUNT in place of a list    sends a mail that is valid for a week
    Json order(const std::string& command, const Params&);

    World world;

private:
    Answer treat(const Question&);
    Json signedRequest(const Question&);
    Json startUp(const Question&);
    Json saveData(const Question&);
    Json loadData(const Question&);

    Keys keys_;
    float slow_{};
    int refuse_{};
    bool garbage_{};
    Json resave_;
};

}
