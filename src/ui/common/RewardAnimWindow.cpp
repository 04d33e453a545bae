#include "ui/common/RewardAnimWindow.h"

#include "data/TableManager.h"
#include "engine/device/input.h"
#include "framework/PathConfig.h"
#include "framework/UIManager.h"
#include "meta/tables/ItemTables.h"
#include "ui/city/CityWindow.h"

#include <cmath>
#include <numbers>

namespace ZavUroz {

WINDOW(RewardAnim, "RewardAnimWin", UILayer::RewardWin, CacheTime::Max)

namespace {

constexpr int mostIcons = 10, betweenMs = 50, afterBurstMs = 200;
constexpr float flySeconds = 1, burstSeconds = 0.6f, usualScale = 2;
constexpr float nearRing = 100, farRing = 200;  // units around the place where they spring up
constexpr double basketStays = 2;               // seconds after the last thing that flew into it

// A curve that leaves the straight way to one side.
void MoveOnCurve(eng::ui::Node& icon, eng::Vec2 to) {
    const eng::Vec2 from{icon.x, icon.y}, way = to - from;
    const eng::Vec2 side = from + way * 0.5f + eng::Vec2{-way.y, way.x} * 0.25f;
    eng::tween(icon, flySeconds, [&icon, from, side, to](float part) {
        const eng::Vec2 at = from * ((1 - part) * (1 - part)) + side * (2 * part * (1 - part)) + to * (part * part);
        icon.x = at.x;
        icon.y = at.y;
    }).ease(eng::Ease::QuadInOut);
    eng::scaleTo(icon, {1, 1}, flySeconds);
}

}

std::optional<eng::Vec2> PlaceOf(int item) {
    auto* city = UIManager::Ins().GetWindow<CityPresenter>();
    return city ? city->PlaceOf(item) : std::nullopt;
}

void FlyReward(const AnimStruct& flight) {
    auto& windows = UIManager::Ins();
    auto* sky = windows.GetWindow<RewardAnimPresenter>();
    if (!sky) sky = windows.ShowWindow<RewardAnimPresenter>();
    if (sky) sky->ShowAnim(flight);
}

bool IsRewardFlying() {
    const auto* sky = UIManager::Ins().GetWindow<RewardAnimPresenter>();
    return sky && sky->IsBusy();
}

bool RewardAnimPresenter::IsBusy() const { return std::ranges::any_of(view->icons->children(), &eng::ui::Node::shown); }

void RewardAnimPresenter::ShowAnim(AnimStruct flight) {
    if (const auto* item = TableManager::Ins().Find<ItemsCfg>(flight.Id)) flight.Icon = item->Icon;
    if (const auto place = PlaceOf(flight.Id)) {
        flight.EndPos = {place->x, place->y, 0};
    } else if (flight.EndPos == eng::Vec3{}) {
        CallBasket();
        const auto place = view->basket->toRoot({view->basket->width / 2, view->basket->height / 2});
        flight.EndPos = {place.x, place.y, 0};
    }
    view->tasks.start(Fly(std::move(flight)));
}

eng::ui::Component& RewardAnimPresenter::TakeOff(const AnimStruct& flight) {
    auto& icon = view->icons->addItem();
    icon.set("icon", PathDF::Common + flight.Icon);
    icon.x = flight.StartPos.x;
    icon.y = flight.StartPos.y;
    icon.scaleX = icon.scaleY = flight.ScaleValue > 0 ? flight.ScaleValue : usualScale;
    return icon;
}

eng::Task<> RewardAnimPresenter::Fly(AnimStruct flight) {
    std::vector<eng::ui::Component*> icons;
    const int count = flight.IsUpSpring ? std::clamp(flight.Num, 1, mostIcons) : 1;
    for (int i = 0; i < count; i++) icons.push_back(&TakeOff(flight));
    {
        const eng::Defer land{[this, &icons] {
            for (auto* icon : icons) view->icons->returnItem(*icon);
        }};
        if (flight.IsUpSpring) co_await ShowExplode(flight, icons);
        for (auto* icon : icons) {
            MoveOnCurve(*icon, {flight.EndPos.x, flight.EndPos.y});
            co_await eng::delay(betweenMs, eng::Clock::Real);
        }
        co_await eng::delay(int(flySeconds * 1000) - betweenMs, eng::Clock::Real);
    }
    if (flight.callback) flight.callback();
}

// They spring out into a ring first, which the edges of the screen flatten.
eng::Task<> RewardAnimPresenter::ShowExplode(const AnimStruct& flight, const std::vector<eng::ui::Component*>& icons) {
    const float edge = icons[0]->width * icons[0]->scaleX / 2, width = eng::ins<eng::ui::Ui>().root().width;
    for (std::size_t i = 0; i < icons.size(); i++) {
        const float angle = 2 * std::numbers::pi_v<float> * float(i) / float(icons.size());
        const float distance = eng::ins<eng::LookRandom>().real(nearRing, farRing);
        const float x = flight.StartPos.x + distance * std::cos(angle);
        eng::moveTo(*icons[i], {std::clamp(x, edge, width - edge), flight.StartPos.y + distance * std::sin(angle)},
                    burstSeconds)
            .ease(eng::Ease::BackOut);
    }
    co_await eng::delay(int(burstSeconds * 1000) + afterBurstMs, eng::Clock::Real);
}

void RewardAnimPresenter::CallBasket() {
    if (basketUntil_ == 0) {
        view->content->transition("go").finish();
        view->content->transition("come").play();
    }
    basketUntil_ = eng::ins<eng::Time>().realNow + basketStays;
}

void RewardAnimPresenter::OnUpdate(float) {
    const auto& input = eng::ins<eng::Input>();
    if (input.held && !isHeld_) {
        const eng::Vec2 at = eng::ins<eng::ui::Ui>().root().fromScreen(input.at);
        view->spot->x = at.x;
        view->spot->y = at.y;
        view->content->transition("touch").play();
    }
    isHeld_ = input.held;

    if (basketUntil_ == 0 || eng::ins<eng::Time>().realNow < basketUntil_) return;
    basketUntil_ = 0;
    view->content->transition("go").play();
}

}
