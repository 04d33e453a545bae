#pragma once

#include "data/services/ServiceBase.h"

namespace Main::Module::Services {

// A player as the server describes one.
struct FriendMsg {
    std::string name;
    int icon{};
    int frame{};
    int lv{};
    std::string frid;
    std::string friend_db;  // their public profile, as saved: its "Data" names the heroes
    std::string v;          // the version they played last
};
FIELDS(FriendMsg, name, icon, frame, lv, frid, friend_db, v)
using Friends = std::vector<FriendMsg>;

// Friends and friend requests. A player is named by the "frid". The two lists never fail, the other requests throw.
class FriendService : public Tessel::Service::ServiceBase {
public:
    static FriendService& Ins() { return eng::ins<FriendService>(); }

    struct FriendList {
        std::optional<Friends> List;  // none: the request failed
        bool NewApplication{};
    };
    struct BothLists {
        Friends friend_list, application_list;
    };
    enum class Handle { Accept = 1, Refuse };

    eng::Task<FriendList> GetFriends();
    eng::Task<std::optional<Friends>> GetPetitions();
    eng::Task<> HandleRequest(std::string id, Handle);
    eng::Task<BothLists> BatchHandle(Handle);
    eng::Task<FriendMsg> FindFriend(std::string id);
    eng::Task<> AddFriend(std::string id);
    eng::Task<> DelFriend(std::string id);
};

}
