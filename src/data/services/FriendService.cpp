#include "data/services/FriendService.h"

namespace Main::Module::Services {
using eng::Level, eng::Task;
using Tessel::Service::OrNone;

Task<FriendService::FriendList> FriendService::GetFriends() {
    FriendList friends;
    try {
        const std::string data = co_await Get("/friend/list");
        friends.List = Decode<Friends>(Member(data, "friend_list"));
        friends.NewApplication = Decode<bool>(Member(data, "new_application"));
    } catch (const std::exception& failure) {
        eng::log(Level::Warning, failure.what());
    }
    co_return friends;
}

Task<std::optional<Friends>> FriendService::GetPetitions() {
    return OrNone(Read<Friends>(Get("/friend/application_list"), "application_list"), Level::Warning);
}

Task<> FriendService::HandleRequest(std::string id, Handle handle) {
    co_await Post("/friend/handle_request", {{"id", id}, {"handle", int(handle)}});
}

Task<FriendService::BothLists> FriendService::BatchHandle(Handle handle) {
    const std::string data = co_await Post("/friend/batch_handle", {{"handle", int(handle)}});
    co_return BothLists{Decode<Friends>(Member(data, "friend_list")),
                        Decode<Friends>(Member(data, "application_list"))};
}

Task<FriendMsg> FriendService::FindFriend(std::string id) {
    return Read<FriendMsg>(Get("/friend/find_frid", {{"id", id}}));
}

Task<> FriendService::AddFriend(std::string id) { co_await Post("/friend/add_frid", {{"id", id}}); }

Task<> FriendService::DelFriend(std::string id) { co_await Post("/friend/del_frid", {{"id", id}}); }

}
