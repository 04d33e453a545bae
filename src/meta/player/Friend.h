#pragma once

#include "data/services/FriendService.h"
#include "meta/hero/HeroData.h"

namespace ZavUroz {

// A player as others know him. Their games read this from his save, so its names are final.
struct Friend {
    std::string Id;
    std::string Nickname;
    int Avatar{};
    int AvatarFrame{};
    int Level{};
    std::vector<HeroData> DressHeros;  // in the formation
    std::string V;                     // the version he played last

    bool operator==(const Friend& other) const { return Id == other.Id; }
};
FIELDS(Friend, Id, Nickname, Avatar, AvatarFrame, Level, DressHeros, V)

Friend Convert2Friend(const Main::Module::Services::FriendMsg&);  // without heroes when his save cannot be read

}
