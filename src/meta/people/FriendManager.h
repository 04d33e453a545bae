#pragma once

#include "data/DataBlock.h"
#include "framework/BaseManager.h"
#include "meta/common/Requests.h"
#include "meta/player/Friend.h"

namespace ZavUroz {

// The player as others see him: their games read it from his save.
class SelfData : public DataBlock {
public:
    SelfData() : DataBlock("Self_DB") {}
    Prop<Friend> Data{this, "Data"};
};

// The player's friends, and those who ask to be. Both lists are the server's; here stands what it told last.
class FriendManager : public BaseManager<FriendManager> {
public:
    static constexpr int MaxFriends = 50, MaxPetitions = 100;

    FriendManager();
    void Init() override;
    void EnterScene(BaseScene*) override;

    const Friend& Self() const { return *self_.Data; }
    const std::vector<Friend>& GetFriends() const { return friends_; }
    const std::vector<Friend>& GetPetitions() const { return petitions_; }
    const Friend* GetFriendWithId(const std::string& id) const;  // null: no friend
    bool IsFriendFull() const { return std::ssize(friends_) >= MaxFriends; }
    bool HasPetitionReddot() const { return !petitions_.empty(); }

    // What the player does. He is told when it did not work. Yes and No: the server has answered.
    eng::Task<bool> RefreshFriends();  // quietly; false: one of the lists is the old one
    eng::Task<Reply> HandlePetition(Friend, bool accept);
    eng::Task<Reply> BatchHandlePetition(bool accept);
    eng::Task<std::optional<Friend>> FindFriend(std::string id);
    eng::Task<Reply> AddFriend(std::string id);
    eng::Task<Reply> DeleteFriend(std::string id);

    // Players can meet when they have the same version, by major and minor. Those come first in lists, and newer ones
    // before older ones.
    bool CanMeet(const Friend&) const;
    std::vector<Friend> SortByVersion(std::vector<Friend>) const;

private:
    void UpdateSelf();
    eng::Task<bool> RefreshFriendList();
    eng::Task<bool> RefreshPetitionList();

    SelfData& self_;
    std::vector<Friend> friends_, petitions_;
    std::vector<eng::Sub> subs_;
};

std::vector<int> GetHeroCidAndLvList(const Friend&);  // form, level, form, level…

}
