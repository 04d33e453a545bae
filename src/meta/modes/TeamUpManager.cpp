#include "meta/modes/TeamUpManager.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "meta/common/GMCommand.h"
#include "meta/common/TimeManager.h"
#include "meta/people/FriendManager.h"
#include "meta/player/RedDot.h"

namespace ZavUroz {

namespace {
const Listed dot{RedDot{PlayerSystemUnlock::TeamUp, [] { return TeamUpManager::Ins().Data.Tries.Left() > 0; }}};
const Listed more{GMCommand{
    .Place = 7, .Label = "增加组队挑战次数", .Run = [](auto&) { TeamUpManager::Ins().Data.Tries.Extra = 500; }}};
}

TeamUpData::TeamUpData()
    : DataBlock("TeamUpData"),
      Tries(this, {.Used = "DayChallengeCount", .Date = "DayChallengeDate", .Bought = "DayDiamondBuyCount"},
            [] { return TeamUpManager::Rules().ChallengeNum; }) {}

TeamUpManager::TeamUpManager() : Data(LocalDataManager::Ins().GetData<TeamUpData>()) {}

void TeamUpManager::Init() {
    TimeManager::Ins().OnNewDay(NewDayStep::TeamUp, [this](bool) {
        if (!Data.Tries.Renew()) return;
        Data.FriendIdsTeamFormed = {};
        Data.FriendIdInTeam = "";
    });
}

const FightGroupCfg& TeamUpManager::Rules() {
    static const FightGroupCfg none{};
    const auto& rows = TableManager::Ins().Rows<FightGroupCfg>();
    return rows.empty() ? none : rows[0];
}

TeamUpManager::Invite TeamUpManager::GetInviteFriendState(const std::string& friendId) const {
    if (!friendId.empty() && Data.FriendIdInTeam == friendId) return Invite::ComesAlong;
    return std::ranges::count(*Data.FriendIdsTeamFormed, friendId) ? Invite::HelpedToday : Invite::Free;
}

const Friend* TeamUpManager::GetTeamUpFriend() const {
    return Data.FriendIdInTeam->empty() ? nullptr : FriendManager::Ins().GetFriendWithId(Data.FriendIdInTeam);
}

void TeamUpManager::EndBattle() {
    Data.Tries.Use();
    if (Data.FriendIdInTeam->empty()) return;
    Data.FriendIdsTeamFormed.Edit().push_back(Data.FriendIdInTeam);
    Data.FriendIdInTeam = "";
}

}
