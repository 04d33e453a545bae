#include "ui/activities/ActiveSumWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace ZavUroz {

WINDOW(ActiveSum, "ActiveSumWin", UILayer::ActiveSum, CacheTime::Once)

namespace {

OperationActivityManager& Events() { return OperationActivityManager::Ins(); }
const ActivityShow* Group() { return Events().FindShow(Events().ClickGroupId); }

// One for each kind that the calendar has for this board: it stands where its first round belongs, and looks like the
// last one. Of those with the same place that is the one that runs.
std::vector<const ActiveCenterCfg*> EventsOf(int group) {
    std::vector<const ActiveCenterCfg*> rounds;
    for (const auto& round : TableManager::Ins().Rows<ActiveCenterCfg>())
        if (GroupOf(round) == group && HasWindow(EActivityType(round.ActiveType))) rounds.push_back(&round);
    std::ranges::stable_sort(rounds, {}, [](const auto* round) {
        return std::pair(PlaceInGroup(*round), Events().GetRound(EActivityType(round->ActiveType)) == round);
    });
    eng::OrderedMap<int, const ActiveCenterCfg*> kinds;
    for (const auto* round : rounds) kinds[round->ActiveType] = round;
    std::vector<const ActiveCenterCfg*> events;
    for (const auto& [type, round] : kinds) events.push_back(round);
    return events;
}

// Why nobody can enter: it is over, or it will come. What began while he was here opens when he comes home.
std::string WordsOfClosed(EActivityType type) {
    if (Events().IsDue(type)) return Text("Event_AfterBattle");
    const auto days = Events().GetDaysToNext(type);
    if (!days) return Text("Common_End");
    return *days ? eng::fill(Text("Event_InDays"), *days) : Text("Event_NotYet");
}

}

std::string ActiveSumPresenter::Package() const {
    const auto* group = Group();
    return group ? group->GroupUI + "Win" : BasePersenter::Package();
}

void ActiveSumPresenter::OnCreated() {
    changed_ = RedDots::Ins().Changed.on([this] { Refresh(); });
    view->tasks.start(FlyRockets());
}

// Now and then one shoots up over the fair, from either side.
eng::Task<> ActiveSumPresenter::FlyRockets() {
    constexpr float aside = 200, flySeconds = 1, drawnAt = 45;  // degrees: its picture points up to the right
    auto* rocket = view->content->find("graph_anim_fly");
    if (!rocket) co_return;
    auto& chance = eng::ins<eng::LookRandom>();
    while (true) {
        const float width = view->content->width, middle = view->content->height / 2;
        float from = -aside, to = width + aside;
        if (chance.number(0, 2)) std::swap(from, to);
        const eng::Vec2 end{to, chance.real(0, middle)};
        rocket->x = from;
        rocket->y = chance.real(middle, 2 * middle);
        rocket->scaleX = rocket->scaleY = chance.real(0.5f, 1.2f);
        rocket->turn = std::atan2(end.y - rocket->y, end.x - rocket->x) * 180 / std::numbers::pi_v<float> + drawnAt;
        co_await eng::moveTo(*rocket, end, flySeconds).ease(eng::Ease::Linear).finished();
        co_await eng::delay(chance.number(8000, 20000), eng::Clock::Real);
    }
}

void ActiveSumPresenter::OnOpened() {
    const auto* group = Group();
    if (!group) return Close();
    openedAt_ = TimeManager::Ins().GetCurSeconds();
    view->content->set("top/title", Text(group->GroupSumTitle));
    ShowRulesOnTap(*view->rules, Text(group->GroupRule));
    auto& plate = view->content->get("top/clock");
    plate.visible = true;
    CountDown(*view->clock, {.Left = Until(Events().GetEndTime(*group)), .Over = [&plate] { plate.visible = false; }});
    Refresh();
}

void ActiveSumPresenter::Refresh() {
    const auto* group = Group();
    if (!group) return;
    view->events->setItems(EventsOf(group->GroupId), [this](eng::ui::Component& stall, const ActiveCenterCfg* round) {
        const auto type = EActivityType(round->ActiveType);
        const bool isOver = Events().GetActivityEndTime(type) <= openedAt_;
        stall.set({{"icon", PathDF::Common + round->ActiveIcon},
                   {"title", Text(round->ActiveName)},
                   {"text_des", Text(round->ActiveDis)},
                   {"state", isOver ? BtnState::Lock : Events().GetBtnState(type)}});
        // It may be closed for nobody but him.
        SystemUnlockStruct why;
        why.Type = SystemUnlockCondition::PlayerLv;
        why.UnlockLv = Events().GetMissingLevel(type);
        const auto& player = PlayerManager::Ins();
        const auto closed = WordsOfClosed(type);
        stall.set("end/text_end", why.UnlockLv ? player.SystemUnlockHud(why, false, false) : closed);
        stall.click.set([type, isOver, why, closed, &player] {
            if (!isOver) return void(EnterActivity(type));
            if (why.UnlockLv) return void(player.SystemUnlockHud(why, true, false));
            SimTools::RefuseWith(closed);
        });
    });
}

}
