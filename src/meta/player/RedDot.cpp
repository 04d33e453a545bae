#include "meta/player/RedDot.h"

#include "framework/GameFacade.h"
#include "meta/common/TimeManager.h"
#include "meta/hero/Define.h"
#include "meta/items/Define.h"
#include "meta/player/PlayerManager.h"
#include "meta/tasks/Define.h"

namespace ZavUroz {

BtnState Badge(PlayerSystemUnlock system) {
    if (!PlayerManager::Ins().CheckSystemUnlock(system, nullptr, true)) return BtnState::Lock;
    for (auto* dot = Listed<RedDot>::first; dot; dot = dot->next) {
        if (dot->System != system) continue;
        if (dot->Calls()) return BtnState::ShowRedPonit;
        if (dot->IsNew && dot->IsNew()) return BtnState::New;
    }
    return BtnState::HideRedPoint;
}

static eng::Task<> RenewEachMinute() {
    constexpr int minuteMs = 60'000;
    while (true) {
        co_await eng::delay(minuteMs, eng::Clock::Real);
        RedDots::Ins().Renew();
    }
}

RedDots::RedDots() {
    using namespace EventConfig;
    auto& events = eng::ins<eng::Events>();
    subs_.push_back(events.on(TesselEventConfig::CloseWindow, [this] { Renew(); }));
    subs_.push_back(events.on(EventConfig::AppFocusState, [this] { Renew(); }));  // much may have ripened meanwhile
    for (const auto& event : {OnResourceChange, OnSelectPropChange, OnTaskRedPointEvent, CityLvUp, DailyChange,
                              CityViewRedPoint, OnFruitChange, OnHeroChange})
        subs_.push_back(events.on(event, [this] { Renew(); }));
    tasks_.start(RenewEachMinute());
}

void RedDots::Renew() {
    if (std::exchange(isDue_, true)) return;
    eng::App::current().post([this] {
        isDue_ = false;
        Changed();
    });
}

}
