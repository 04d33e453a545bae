#pragma once

#include "framework/BaseManager.h"
#include "meta/modes/DayTries.h"
#include "meta/player/Friend.h"
#include "meta/tables/ModeTables.h"

namespace ZavUroz {

class TeamUpData : public DataBlock {
public:
    TeamUpData();

    DayTries Tries;
    Prop<std::string> ShopRefreshTime{this, "ShopRefreshTime"};  // of the neighbours' stall: Unix seconds
    Prop<std::vector<std::string>> FriendIdsTeamFormed{this, "FriendIdsTeamFormed"};  // have helped today
    Prop<std::string> FriendIdInTeam{this, "FriendIdInTeam"};                         // comes along next time
};

// The boss for two. A friend need not be there to come along, for his heroes are.
class TeamUpManager : public BaseManager<TeamUpManager> {
public:
    TeamUpManager();
    void Init() override;

    TeamUpData& Data;
    static const FightGroupCfg& Rules();  // there is one such boss

    enum class Invite { Free, HelpedToday, ComesAlong };
    Invite GetInviteFriendState(const std::string& friendId) const;
    void Take(const std::string& friendId) { Data.FriendIdInTeam = friendId; }  // none: he goes alone
    const Friend* GetTeamUpFriend() const;                                      // null: nobody, or no friend any more
    void EndBattle();                                                           // costs the try; notes who has helped
};

}
