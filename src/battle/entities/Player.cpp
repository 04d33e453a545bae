#include "battle/scene/BaseBattle.h"

namespace DAded {

void ChangeSilverCoin(BaseBattle& battle, int coins) {
    PlayerEntity& player = battle.player;
    player.SilverCoin += coins;
    player.TotalSliverCoin += std::max(coins, 0);
}

bool Pay(BaseBattle& battle, int price) {
    if (battle.player.SilverCoin < price) return false;
    ChangeSilverCoin(battle, -price);
    return true;
}

}
