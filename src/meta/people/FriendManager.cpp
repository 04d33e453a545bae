#include "meta/people/FriendManager.h"

#include "data/HotFixManager.h"
#include "data/LocalDataManager.h"
#include "engine/text.h"
#include "framework/GameFacade.h"
#include "meta/common/SimTools.h"
#include "meta/hero/Define.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/tables/ItemTables.h"

#include <algorithm>
#include <sstream>

namespace ZavUroz {
using Main::Module::Services::FriendService, Main::Module::Services::Friends;

namespace {

const Listed requests{RedDot{PlayerSystemUnlock::Friend, [] { return FriendManager::Ins().HasPetitionReddot(); }}};

std::vector<Friend> Converted(const Friends& players) {
    std::vector<Friend> list;
    for (const auto& player : players) list.push_back(Convert2Friend(player));
    return list;
}

// "1.4" is older than "1.4.0". What is no number counts as the oldest.
std::vector<int> Parts(const std::string& version) {
    std::vector<int> parts;
    std::istringstream text(version);
    for (std::string part; std::getline(text, part, '.');) parts.push_back(eng::parseInt(part, -1));
    return parts;
}

}

FriendManager::FriendManager() : self_(LocalDataManager::Ins().GetData<SelfData>()) {}

void FriendManager::Init() {
    UpdateSelf();
    auto& events = eng::ins<eng::Events>();
    subs_.push_back(HeroRoleManager::Ins().Changed.on([this] { UpdateSelf(); }));
    subs_.push_back(PlayerManager::Ins().FaceChanged.on([this] { UpdateSelf(); }));
    subs_.push_back(events.on(EventConfig::CityLvUp, [this] { UpdateSelf(); }));
    subs_.push_back(events.on(EventConfig::OnHeroUpgrade, [this] { UpdateSelf(); }));
}

void FriendManager::EnterScene(BaseScene*) {
    const auto refresh = [](FriendManager& friends) -> eng::Task<> { co_await friends.RefreshFriends(); };
    tasks_.start(refresh(*this));
}

void FriendManager::UpdateSelf() {
    auto& player = PlayerManager::Ins();
    Friend self;
    self.Id = Scripts::Modules::HotFix::HotFixManager::Ins().FriendId();
    self.Nickname = player.GetPlayerName();
    if (const auto* avatar = player.GetPlayerAvatar()) self.Avatar = avatar->ID;
    if (const auto* frame = player.GetPlayerAvatarFrame()) self.AvatarFrame = frame->ID;
    self.Level = player.GetLv();
    for (const auto* hero : HeroRoleManager::Ins().GetAllHeroWithLocation())
        if (hero) self.DressHeros.push_back(*hero);
    self.V = GameFacade::Ins().Settings.AppVer;
    self_.Data = std::move(self);
}

const Friend* FriendManager::GetFriendWithId(const std::string& id) const {
    const auto found = std::ranges::find(friends_, id, &Friend::Id);
    return id.empty() || found == friends_.end() ? nullptr : &*found;
}

eng::Task<bool> FriendManager::RefreshFriends() {
    UpdateSelf();
    auto petitions = tasks_.run(RefreshPetitionList());  // side by side: without a network nobody waits for both
    const bool hasFriends = co_await RefreshFriendList(), hasPetitions = co_await petitions;
    RedDots::Ins().Renew();
    co_return hasFriends&& hasPetitions;
}

eng::Task<bool> FriendManager::RefreshFriendList() {
    const auto answer = co_await FriendService::Ins().GetFriends();
    if (answer.List) friends_ = Converted(*answer.List);
    co_return answer.List.has_value();
}

eng::Task<bool> FriendManager::RefreshPetitionList() {
    const auto list = co_await FriendService::Ins().GetPetitions();
    if (list) petitions_ = Converted(*list);
    co_return list.has_value();
}

eng::Task<Reply> FriendManager::HandlePetition(Friend who, bool accept) {
    using Handle = FriendService::Handle;
    const Reply reply =
        co_await AskServer(FriendService::Ins().HandleRequest(who.Id, accept ? Handle::Accept : Handle::Refuse),
                           {{40002, "Tips_friend_1"}, {40003, "Tips_friend_2"}});
    if (reply != Reply::Yes) co_return reply;
    std::erase(petitions_, who);
    if (accept && !GetFriendWithId(who.Id)) friends_.push_back(std::move(who));
    co_return reply;
}

eng::Task<Reply> FriendManager::BatchHandlePetition(bool accept) {
    using Handle = FriendService::Handle;
    Reply reply{};
    const auto lists =
        co_await AskServerFor(FriendService::Ins().BatchHandle(accept ? Handle::Accept : Handle::Refuse), reply);
    if (!lists) co_return reply;
    friends_ = Converted(lists->friend_list);
    petitions_ = Converted(lists->application_list);
    if (accept && IsFriendFull()) SimTools::ShowStringTipHud("Tips_friend_1");
    co_return reply;
}

eng::Task<std::optional<Friend>> FriendManager::FindFriend(std::string id) {
    Reply reply{};
    const auto found =
        co_await AskServerFor(FriendService::Ins().FindFriend(std::move(id)), reply, {{40001, "Tips_friend_3"}});
    if (!found) co_return std::nullopt;
    co_return Convert2Friend(*found);
}

eng::Task<Reply> FriendManager::AddFriend(std::string id) {
    return AskServer(
        FriendService::Ins().AddFriend(std::move(id)),
        {{40002, "Tips_friend_1"}, {40003, "Tips_friend_2"}, {40004, "Tips_friend_8"}, {40005, "Tips_friend_7"}});
}

eng::Task<Reply> FriendManager::DeleteFriend(std::string id) {
    const Reply reply = co_await AskServer(FriendService::Ins().DelFriend(id));
    if (reply == Reply::Yes) std::erase_if(friends_, [&id](const Friend& each) { return each.Id == id; });
    co_return reply;
}

bool FriendManager::CanMeet(const Friend& other) const { return GetVersion(Self().V) == GetVersion(other.V); }

std::vector<Friend> FriendManager::SortByVersion(std::vector<Friend> list) const {
    std::ranges::stable_sort(list, std::greater(),
                             [this](const Friend& each) { return std::pair(CanMeet(each), Parts(each.V)); });
    return list;
}

std::vector<int> GetHeroCidAndLvList(const Friend& player) {
    std::vector<int> list;
    for (const auto& hero : player.DressHeros) list.insert(list.end(), {int(hero.Cid), hero.Lv});
    return list;
}

}
