#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"

namespace DAded {

void ChangeUpgradeExp(BaseBattle& battle, int exp) {
    PlayerEntity& player = battle.player;
    player.Exp += exp;
    const int before = player.Lv;
    // The last level of the table is the highest.
    for (const FightLvCfg* next;
         (next = TableManager::Ins().Find<FightLvCfg>(player.Lv)) && next->Exp > 0 && player.Exp >= next->Exp;
         player.Lv++)
        player.Exp -= next->Exp;
    if (player.Lv == before) return;
    if (!battle.IsFinished() && battle.BattleState != EBattleState::CombineHero)
        battle.cards.owed += player.Lv - before;
    TellHeroes(battle, {ConditionType::PlayerLvUp}, true);
}

void ChangeSilverCoin(BaseBattle& battle, int coins) {
    PlayerEntity& player = battle.player;
    player.SilverCoin += coins;
    player.TotalSliverCoin += std::max(coins, 0);

    constexpr int round = 100;  // the first hero hears of each hundred that was gained or spent
    int& sum = coins > 0 ? battle.counts.coinsGained : battle.counts.coinsSpent;
    const int before = std::exchange(sum, sum + std::abs(coins));
    Fighter* hero = before / round != sum / round ? battle.fighters.Hero() : nullptr;
    if (hero)
        Tell(battle, *hero, {coins > 0 ? ConditionType::AddProtein100 : ConditionType::ConsumeProtein100, hero, hero});
}

bool Pay(BaseBattle& battle, int price) {
    if (battle.player.SilverCoin < price) return false;
    ChangeSilverCoin(battle, -price);
    return true;
}

}
