#include "battle/projectiles/Automator.h"

#include "battle/projectiles/Shots.h"
#include "engine/app.h"

#include <cmath>

namespace DAded {
using enum ControlBehavior;

float& NumberOf(VolleyCfg& cfg, ControlType type) {
    switch (type) {
    case ControlType::ExitPointOffset: return cfg.ExitPointOffset;
    case ControlType::Pitch: return cfg.Pitch;
    case ControlType::SpreadDegrees: return cfg.SpreadDegrees;
    case ControlType::SpreadRadius: return cfg.SpreadRadius;
    case ControlType::CenterRotation: return cfg.CenterRotation;
    case ControlType::SpreadY: return cfg.SpreadYAxis;
    case ControlType::SpreadX: return cfg.SpreadXAxis;
    case ControlType::ParentRotation: break;
    }
    return cfg.ParentRotation;
}

bool AutomatorRun::Run(const Automator& row, float dt) {
    if (isOver_) return false;
    waited_ += dt * 60;
    if (waited_ < float(std::abs(row.InitialDelay))) return false;
    const bool isStep = !row.Steps.empty() && Step(row, dt);
    if (row.Steps.empty()) Glide(row, dt);
    hasBegun_ = true;
    return isStep;
}

void AutomatorRun::Glide(const Automator& row, float dt) {
    constexpr float longest = 100;  // ticks for which a value by chance stays, at speed 0
    time_ += dt;
    const float way = row.To - row.From, speed = std::abs(row.Speed);
    const float passed = speed / (way != 0 ? std::abs(way) : 1) * time_;
    const auto curved = [&](float part) {
        return row.Curve.keys.size() > 1 ? std::clamp(row.Curve.at(part), 0.f, 1.f) : part;
    };
    const auto between = [&](float part) {
        return std::lerp(row.From, row.To, row.Ease ? part * part * (3 - 2 * part) : part);
    };
    const int most = std::abs(row.TotalCycles);
    const auto isLast = [&] { return most && ++cycles_ >= most; };
    switch (row.Behavior) {
    case SinglePass:
        value_ = between(curved(std::min(passed, 1.f)));
        isOver_ = value_ == row.To;  // its curve may be there early
        break;
    case Continuous:
        if (!most) {
            value_ = row.From + (way < 0 ? -speed : speed) * time_;
            break;
        }
        value_ = between(curved(std::min(passed, 1.f)));
        if (value_ != row.To || (isOver_ = isLast())) break;
        value_ = row.From;
        time_ = 0;
        break;
    case PingPong: {
        const float part = curved(1 - std::abs(std::fmod(passed, 2.f) - 1));
        value_ = between(part);
        if (part > before_ && std::exchange(isFalling_, false) && isLast()) {
            isOver_ = true;
            value_ = row.From;
        } else if (part < before_) {
            isFalling_ = true;
        }
        before_ = part;
        break;
    }
    case Randomized:
        if (time_ == dt) {
            value_ = eng::ins<eng::Random>().real(std::min(row.From, row.To), std::max(row.From, row.To));
            isOver_ = isLast();
        }
        if (time_ * 60 >= longest - std::min(speed, longest)) time_ = 0;
    }
}

bool AutomatorRun::Step(const Automator& row, float dt) {
    const int last = int(row.Steps.size()) - 1;
    if (row.Behavior == SinglePass && index_ == last) return isOver_ = true, false;
    time_ += dt * 4;
    if (hasBegun_ && time_ <= std::abs(row.Interval)) return false;  // the first one is taken at once
    time_ = 0;
    switch (row.Behavior) {
    case SinglePass: index_++; break;
    case Continuous: index_ = index_ >= last ? 0 : index_ + 1; break;
    case PingPong:
        if (last < 1) {
            index_ = 0;
        } else if (isForward_ ? index_ >= last : index_ <= 0) {
            index_ = isForward_ ? last - 1 : 1;
            isForward_ = !isForward_;
        } else {
            index_ += isForward_ ? 1 : -1;
        }
        break;
    case Randomized: {
        int next = index_;
        do next = eng::ins<eng::Random>().number(0, last + 1);
        while (last > 1 && next == index_);
        index_ = next;
    }
    }
    value_ = row.Steps[std::size_t(index_)];
    isOver_ = row.TriggerPasses && ++cycles_ >= std::abs(row.TriggerPasses);
    return true;
}

}
