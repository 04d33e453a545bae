#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "meta/common/GameConfig.h"
#include "meta/common/GMCommand.h"

// What testers can do in a battle.
namespace DAded {
namespace {
constexpr const char* scene = SceneConfig::CombatSceneName;

template <class F> void InBattle(F run) {
    if (BaseBattle* battle = BattleManager::Ins().Battle()) run(*battle);
}

void SwitchSpeed(const std::string&) {
    bool& isOn = eng::ins<FastForward>().isOn;
    isOn = !isOn;
    InBattle([](BaseBattle& battle) { battle.ApplySpeed(); });
}

const Fighter* Wall() {
    const BaseBattle* battle = BattleManager::Ins().Battle();
    return battle ? battle->fighters.Wall() : nullptr;
}

bool IsWallSafe() { return Wall() && Wall()->Value(AttrType::Unbeatable) > 0; }

void SwitchWall(const std::string&) {
    InBattle([](BaseBattle& battle) {
        if (Fighter* wall = battle.fighters.Wall()) Set(battle, *wall, AttrType::Unbeatable, IsWallSafe() ? 0 : 1);
    });
}

std::string Switch(bool isOn) { return isOn ? "开" : "关"; }

const Listed<GMCommand> commands[] = {
    Listed{GMCommand{.Place = 10,
                     .Label = "战斗成功",
                     .Scene = scene,
                     .IsLast = true,
                     .Run = [](auto&) { InBattle([](BaseBattle& battle) { battle.Decide(EBattleState::Win); }); }}},
    Listed{GMCommand{.Place = 11,
                     .Label = "战斗失败",
                     .Scene = scene,
                     .IsLast = true,
                     .Run = [](auto&) { InBattle([](BaseBattle& battle) { battle.Decide(EBattleState::Lose); }); }}},
    Listed{GMCommand{.Place = 12,
                     .Label = "战斗中加1000经验",
                     .Scene = scene,
                     .Run = [](auto&) { InBattle([](BaseBattle& battle) { ChangeUpgradeExp(battle, 1000); }); }}},
    Listed{GMCommand{.Place = 13,
                     .Label = "战斗加100银币",
                     .Scene = scene,
                     .Run = [](auto&) { InBattle([](BaseBattle& battle) { ChangeSilverCoin(battle, 100); }); }}},
    Listed{GMCommand{.Place = 14,
                     .Label = "大魔王加100银币",
                     .Scene = scene,
                     .Run =
                         [](auto&) {
                             InBattle([](BaseBattle& battle) {
                                 if (battle.BattleData.BattleType == CombatType::Devils) ChangeSilverCoin(battle, 100);
                             });
                         }}},
    Listed{GMCommand{.Place = 15,
                     .Label = "战斗加速",
                     .Scene = scene,
                     .IsLast = true,
                     .Run = SwitchSpeed,
                     .State = [] { return Switch(eng::ins<FastForward>().isOn); }}},
    Listed{GMCommand{.Place = 16,
                     .Label = "切换波次",
                     .Scene = scene,
                     .IsLast = true,
                     .Run = [](auto&) { InBattle([](BaseBattle& battle) { battle.waves.End(); }); }}},
    Listed{GMCommand{.Place = 17,
                     .Label = "DPS显隐",
                     .Scene = scene,
                     .Run = [](auto&) { eng::ins<DamageMeter>().isShown ^= true; }}},
    Listed{GMCommand{.Place = 18,
                     .Label = "无敌开关",
                     .Scene = scene,
                     .Run = SwitchWall,
                     .State = [] { return Wall() ? Switch(IsWallSafe()) : ""; }}},
    Listed{GMCommand{.Place = 60,
                     .Label = "解锁背包格子",
                     .Scene = scene,
                     .Run = [](auto&) { InBattle([](BaseBattle& battle) { battle.bag.AddUnlockCell(battle); }); }}},
};
}
}
