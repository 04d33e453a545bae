#pragma once

#include "server/World.h"

// One function for each request the game makes. It returns the "data" of the answer or throws a Refusal.
namespace server {

// The weekly arena, in groups of one tier, and the ranked boss events.
Json arenaSeason(World&, const Params&);
Json arenaGroup(World&, const Params&);
Json arenaUpload(World&, const Params&);
Json arenaList(World&, const Params&);
void settleArena(World&, const std::string& uid);  // sends what the player has won, if his week is over
Json bossGroup(World&, const Params&);
Json bossUpload(World&, const Params&);
Json bossList(World&, const Params&);
Json forgetRanks(World&, const Params&);

Json friendList(World&, const Params&);
Json friendApplications(World&, const Params&);
Json friendFind(World&, const Params&);
Json friendAdd(World&, const Params&);
Json friendRemove(World&, const Params&);
Json friendAnswer(World&, const Params&);
Json friendAnswerAll(World&, const Params&);

Json mailList(World&, const Params&);
Json mailClaim(World&, const Params&);
Json mailDelete(World&, const Params&);
Json mailSend(World&, const Params&);

Json duelMatch(World&, const Params&);
Json duelResult(World&, const Params&);

Json feedback(World&, const Params&);

}
