#include "battle/scene/BaseBattle.h"

namespace DAded {

// Monsters stand on the half of the wall that they attack, so the half alone does not tell.
bool IsFoe(const Fighter& one, const Fighter& other) {
    const auto side = [](const Fighter& who) { return who.IsMonster() ? ECamp::Opponent : who.camp; };
    return side(one) != side(other);
}

bool IsHeld(const Fighter& fighter) {
    return fighter.Value(AttrType::Frozen) || fighter.Value(AttrType::Dizziness) ||
           (fighter.IsMonster() && fighter.Value(AttrType::Petrochemical));
}

bool CanAttack(const Fighter& fighter) {
    return fighter.isActive && fighter.mayCast && !fighter.Value(AttrType::Dizziness) &&
           !fighter.Value(AttrType::Frozen) && !fighter.Value(AttrType::CobwebBinding);
}

bool CanWalk(const Fighter& fighter) {
    return fighter.IsMonster() && fighter.march.isOn && fighter.march.isAllowed && !IsHeld(fighter);
}

void SetState(BaseBattle& battle, Fighter& fighter, StateType state) {
    if (!fighter.isActive || fighter.state == StateType::Death) return;
    if (state == StateType::Death) return Die(battle, fighter);
    if (state == StateType::Move && (!fighter.IsMonster() || IsHeld(fighter))) state = StateType::Idle;

    fighter.march.isOn = false;  // who gnaws at the wall has stopped already
    if (fighter.state == StateType::Move) CheckRemove(battle, fighter, EBuffRemoveType::MonsterExitState);
    fighter.state = state;
    if (state != StateType::Move) {
        LoopClip(fighter, "idle");
        if (state == StateType::Idle && fighter.type == EntityType::HERO) {
            Tell(battle, fighter, {ConditionType::PlayerIdle, &fighter});
            CheckRemove(battle, fighter, EBuffRemoveType::Idle);
        }
        return;
    }

    March& march = fighter.march;
    march.isOn = true;
    const auto& own = fighter.monster->MoveType;
    const auto mode = own.empty() ? EMoveType::TracePlayer : EMoveType(own[0]);
    if (march.mode != EMoveType::MoveToBlackHoleState && march.mode != mode) {
        march.before = std::exchange(march.mode, mode);
        march.timer = 0;
    }
    LoopClip(fighter, "walk", fighter.monster->MoveAnim > 0 ? fighter.monster->MoveAnim : 1);
    Tell(battle, fighter, {ConditionType::MonsterStartMove, &fighter, &fighter});
}

// Several such times may overlap: each counts up and down again.
void SetInvincibleForTime(BaseBattle& battle, Fighter& fighter, int ms) {
    battle.fighters.Start(fighter, [](BaseBattle& battle, Fighter& fighter, int ms) -> eng::Task<> {
        Add(battle, fighter, AttrType::Unbeatable, 1);
        co_await eng::delay(ms);
        Add(battle, fighter, AttrType::Unbeatable, -1, true);
    }(battle, fighter, ms));
}

}
