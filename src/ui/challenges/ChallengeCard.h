#pragma once

#include "framework/Listed.h"
#include "meta/modes/Define.h"
#include "ui/common/LiveTexts.h"

namespace ZavUroz {

// What the board of challenges says about one of them, and where its button leads. Each lists its own beside its
// window; until then its card is there, and locked.
//
//   const Listed card{ChallengeCard{.View = ChallengeView::Arena,
//                                           .Tries = [] { return TriesLeft(ArenaManager::Ins().Data.Tries.Left()); },
//                                           .Clock = [] { return Countdown{.Left = Until(end)}; },
//                                           .Open = [] { ArenaManager::Ins().Enter(); }}};
//
// Whether it is open stands in SystemUnlockCfg, and its red dot in meta/player/RedDot.h. Name, picture and preview of
// all cards belong to the board.
struct ChallengeCard {
    ChallengeView View{};
    std::string (*Tries)(){};  // a line about what is left to do
    Countdown (*Clock)(){};    // none: it has no end
    void (*Open)(){};          // only called while it is open
};
std::string TriesLeft(int tries);  // "Left: 2"

// From anywhere in the city: the board, and on it as if the player had tapped that card.
void EnterChallenge(ChallengeView);

// Nobody goes into battle with an empty place in his formation. No: the player was told, and is led to his heroes.
bool CheckFormation();

}
