#include "battle/scene/EffectManager.h"

#include "battle/BattleConfig.h"
#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"

#include <fmt/format.h>

namespace DAded {
namespace {
constexpr int kBolt = 5;  // EffectCfg.Type
}

void EffectManager::Show(const Cue& cue) {
    const long now = eng::ins<eng::Time>().frame;
    if (frame_ != now) cues_.clear();
    frame_ = now;
    cues_.push_back(cue);
}

std::span<const Cue> EffectManager::OfThisFrame() const {
    if (frame_ != eng::ins<eng::Time>().frame) return {};
    return cues_;
}

void EffectManager::Announce(int boss) {
    Show({.kind = Cue::BossComing, .id = boss});
    Show({.kind = Cue::Sound, .text = "Bosswave"});
}

void EffectManager::FlyCoins(Vec2 from, int coins) {
    constexpr int handful = 12;
    constexpr float soft = .35f;  // those of single pests clink all through a night
    Show({.kind = Cue::CoinFlight, .at = from, .number = double(coins)});
    Show({.kind = Cue::Sound, .size = coins < handful ? soft : 1, .text = "GetCoins"});
}

void EffectManager::Thud() {
    Show({.kind = Cue::Shake, .number = .3});
    Show({.kind = Cue::Sound, .text = "BossBrith"});
}

void EffectManager::Warn(const Warning& warning) { warnings_.push_back(warning); }

std::span<const Warning> EffectManager::Warnings(const BaseBattle& battle) {
    std::erase_if(warnings_, [&](const Warning& each) {
        const Fighter* caster = battle.fighters.Get(each.caster);
        return each.until <= battle.now || (each.caster && (!caster || !caster->isActive || caster->IsDead()));
    });
    return warnings_;
}

void EffectManager::ShowEffect(BaseBattle& battle, int effect, Vec2 at, const Blow* blow) {
    const auto* row = TableManager::Ins().Row<EffectCfg>(effect);
    if (!row) return;
    if (row->IsLoop == 1)  // it would never end
        return eng::log(eng::Level::Warning,
                        fmt::format("{}特效不能用重复播 (an endless effect cannot be shown once)", effect));
    const Fighter* caster = blow ? battle.fighters.Get(blow->by) : nullptr;
    if (caster && caster->lastCast.skill && blow->skill &&
        blow->skill->ID == GameConfig::Skill::NeedUseLastSkillWhenDead)
        blow = &caster->lastCast;
    const bool isBolt = row->Type == kBolt && caster;
    Show({.kind = Cue::Effect, .id = effect, .at = isBolt ? caster->AtkPoint() : at, .to = at});
    if (!blow) return;
    auto [strikes, isNew] = strikes_.try_emplace(effect);
    if (isNew) {
        const std::string shot = "Effect_" + std::to_string(effect);
        if (!eng::ins<eng::Assets>().file(PathConfig::GetBulltPath(shot), ".json").empty()) strikes->second = shot;
    }
    if (!strikes->second.empty()) battle.shots.Launch(battle, strikes->second, *blow, at, {0, 1});
}
}
