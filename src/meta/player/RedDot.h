#pragma once

#include "engine/app.h"
#include "framework/Listed.h"
#include "meta/city/Define.h"
#include "meta/player/Define.h"

namespace ZavUroz {

// What the buttons that lead to a part of the game say about it: something can be done there, or is new. Each feature
// lists its own where its rules stand:
//
//   const Listed letters{RedDot{PlayerSystemUnlock::Mail, [] { return MailManager::Ins().CheckRedDot(); }}};
//
// It is asked often, and only while that part is open. Several may speak for one part: the first that has something to
// say counts.
struct RedDot {
    PlayerSystemUnlock System{};
    bool (*Calls)(){};  // something can be done there
    bool (*IsNew)(){};  // something has not been looked at
};

// The one answer for the city's buttons, the tabs and the challenges: Lock while that part of the game is closed.
BtnState Badge(PlayerSystemUnlock);

// Buttons ask anew in the frame after most things that happen: a window has closed, something was gained or spent, a
// level reached, a task done, a day begun; and once a minute, for what only takes its time. Whoever changes a red dot
// at another moment says so with Renew.
class RedDots {
public:
    RedDots();
    static RedDots& Ins() { return eng::ins<RedDots>(); }
    void Renew();
    eng::Signal<> Changed;

private:
    bool isDue_{};
    std::vector<eng::Sub> subs_;
    eng::Scope tasks_;
};

}
