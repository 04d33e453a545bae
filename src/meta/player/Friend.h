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

// His heroes come from his game: those that this one does not know are left out, and all when they cannot be read.
Friend Convert2Friend(const Main::Module::Services::FriendMsg&);

std::string ShownName(std::string_view name);  // of somebody else, who may have written anything: one short line

}
