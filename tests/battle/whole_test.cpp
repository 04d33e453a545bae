#include "BattleGame.h"
#include "TestFolder.h"

#include <fmt/format.h>

using namespace DAded;

namespace {
// All that a run comes to, down to the last bit of where the last one stood.
std::string Account(BaseBattle& battle) {
    const Fighter* wall = battle.fighters.Wall();
    std::string text = fmt::format("state {}, wave {}, {} killed, wall {}, level {}, {} coins, {} ms",
                                   int(battle.BattleState), battle.result.WinWaveCount, battle.result.kills,
                                   wall->Value(AttrType::HP), battle.player.Lv, battle.player.SilverCoin, battle.now);
    for (const auto& hero : battle.result.heroes) text += fmt::format(", {}: {}", hero.id, hero.damage);
    for (const auto& [item, count] : battle.result.rewards) text += fmt::format(", {} × {}", count, item);
    return text + fmt::format(", next {}", eng::ins<eng::Random>().number(0, 1 << 30));
}
}

TEST(WholeBattle, PlaysItselfToItsEndAndTheSameAgain) {
    std::string first;
    for (int run = 0; run < 2; run++) {
        TestFolder folder;
        BattleGame game{folder.path, 7};
        game.Load();
        game.Leave();  // what is made once for all battles
        const auto alive = game.app.alive();

        BaseBattle& battle = game.Load();
        ASSERT_TRUE(game.Play(battle));
        EXPECT_GT(battle.result.kills, 0);
        const std::string account = Account(battle);
        if (run)
            EXPECT_EQ(account, first);
        else
            first = account;

        game.Leave();
        EXPECT_EQ(game.app.alive(), alive) << "objects, tasks or listeners of the battle are still there";
    }
    std::puts(first.c_str());
}
