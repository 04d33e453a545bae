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
constexpr float flySeconds = 1, leapSeconds = 0.1f, fallSeconds = 0.5f, usualScale = 2;
constexpr float nearRing = 100, farRing = 200;  // units around the place where they spring up
constexpr double basketStays = 2;               // seconds after the last thing that flew into it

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
            eng::moveTo(*icon, {flight.EndPos.x, flight.EndPos.y}, flySeconds);
            eng::scaleTo(*icon, {1, 1}, flySeconds).ease(eng::Ease::QuartIn);
            co_await eng::delay(betweenMs, eng::Clock::Real);
        }
        co_await eng::delay(int(flySeconds * 1000), eng::Clock::Real);
    }
    if (flight.callback) flight.callback();
}

// They leap up one after another, and come down in a ring.
eng::Task<> RewardAnimPresenter::ShowExplode(const AnimStruct& flight, const std::vector<eng::ui::Component*>& icons) {
    const eng::Vec2 start{flight.StartPos.x, flight.StartPos.y};
    for (auto* icon : icons) icon->visible = false;
    for (std::size_t i = 0; i < icons.size(); i++) {
        const float angle = 2 * std::numbers::pi_v<float> * float(i) / float(icons.size());
        const eng::Vec2 way =
            eng::Vec2{std::cos(angle), std::sin(angle)} * eng::ins<eng::LookRandom>().real(nearRing, farRing);
        icons[i]->visible = true;
        eng::moveTo(*icons[i], start + eng::Vec2{way.x / 3, way.y * 4 / 3}, leapSeconds)
            .onDone([icon = icons[i], ring = start + way] { eng::moveTo(*icon, ring, fallSeconds); });
        co_await eng::nextFrame();
    }
    co_await eng::delay(int((leapSeconds + fallSeconds) * 1000) + afterBurstMs, eng::Clock::Real);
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
