#pragma once

#include "framework/Listed.h"
#include "meta/city/Define.h"
#include "meta/player/Define.h"

namespace ZavUroz {
enum class EShopModule;

enum class ECityListType { None, Left, Right, RightTop };  // the columns of buttons over the garden

// The way from the city into a part of the game. Each feature lists its own beside its window. What is listed has its
// button, and tasks and shortages can lead there; what is not does not show.
//
//   const Listed mail{CityEntry{.System = PlayerSystemUnlock::Mail,
//                               .Side = ECityListType::RightTop,
//                               .Open = [] { UIManager::Ins().ShowWindow<MailListPresenter>(); }}};
//
// Name and picture of the button stand in SystemUnlockCfg, its red dot in meta/player/RedDot.h. In each column the
// buttons stand in the order of PlayerSystemUnlock.
struct CityEntry {
    PlayerSystemUnlock System{};
    ECityListType Side{};    // None: no button, but GoTo leads there
    void (*Open)(){};        // only called while that part of the game is open
    bool (*IsOffered)(){};   // for what comes and goes; without it the button shows as SystemUnlockCfg says
    int (*SecondsLeft)(){};  // counts down under the button, which goes at 0; below 0 it does not run yet
    bool IsLively{};         // the button moves to be seen
    bool IsNeverLocked{};    // the button shows from the start, without a lock; a tap tells when that part opens
};

// Where a player can be sent: to what one of the entries opens, or to a tab of the bottom bar. While that part of the
// game is closed he is told when it opens, and the answer is no.
bool GoTo(PlayerSystemUnlock);
bool GoTo(EMainBtnTag);
bool GoTo(EShopModule);            // a section of the shop
bool CanGoTo(PlayerSystemUnlock);  // it exists, open or not: ways that lead nowhere are not offered

}
