#include "BattleGame.h"
#include "meta/player/LevelData.h"

#include <fmt/format.h>

using namespace DAded;

namespace {
// All that a run comes to, down to the last bit of where the last one stood.
std::string Account(BaseBattle& battle) {
    const Fighter* wall = battle.fighters.Wall();
    std::string text = fmt::format("state {}, wave {}, {} killed, wall {}, level {}, {} coins, {} ms", int(battle.BattleState),
                                   battle.result.WinWaveCount, battle.result.kills, wall->Value(AttrType::HP),
                                   battle.player.Lv, battle.player.SilverCoin, battle.now);
    for (const auto& hero : battle.result.heroes) text += fmt::format(", {}: {}", hero.id, hero.damage);
    for (const auto& [item, count] : battle.result.rewards) text += fmt::format(", {} × {}", count, item);
    return text + fmt::format(", next {}", eng::ins<eng::Random>().number(0, 1 << 30));
}
}

TEST(WholeBattle, PlaysItselfToItsEndAndTheSameAgain) {
    std::string first;
    for (int run = 0; run < 2; run++) {
        BattleGame game{7};
        const auto alive = game.app.alive();
        game.Load();
        ASSERT_TRUE(game.Play());
        const std::string account = Account(*game.battle);
        EXPECT_GT(game.battle->result.kills, 0);
        if (run)
            EXPECT_EQ(account, first);
        else
            first = account;

        game.Leave();
        EXPECT_EQ(game.app.alive(), alive) << "objects, tasks or listeners of the battle are still there";
    }
    RecordProperty("battle", first);
    std::puts(first.c_str());
}
