#include "battle/BattleConfig.h"
#include "BattleGame.h"
#include "meta/hero/HeroSystemData.h"
#include "TestFolder.h"

using namespace DAded;

namespace {
constexpr int level = 3, pear = 511001;
constexpr int speech = 10001, hole = 50001, fall = 20001, farewell = 30001;

// A player before the level in which a pear falls on the wall.
struct StoryBattle : testing::Test {
    TestFolder folder;
    BattleGame game{folder.path};
    ZavUroz::LevelData& campaign = ZavUroz::SimDataManager::Ins().LevelDB;
    static inline std::vector<int> told;

    StoryBattle() {
        campaign.CurrentLevel = level;
        told.clear();
        BattlePrompts::Ins().Story = [](BaseBattle& battle, int story) -> eng::Task<> {
            EXPECT_TRUE(battle.isHeld) << "nobody acts while somebody speaks";
            told.push_back(story);
            co_return;
        };
    }
    void Run(float seconds) {
        for (float passed = 0; passed < seconds; passed += game.frame) game.app.step(game.frame);
    }
    // Nobody gets as far as the wall. In the last wave they wait for Grumble.
    BaseBattle& Sweep(std::function<bool(const BaseBattle&)> until) {
        BaseBattle& battle = game.Load(CombatType::Main, level);
        battle.Begin();
        while (!battle.IsLeft() && !until(battle)) {
            const bool isLast = battle.waves.CurrentWaveIndex + 1 == std::ssize(battle.waves.All);
            if (!isLast || !battle.fighters.All(Group::Bosses).empty())
                for (Group group : {Group::Monsters, Group::Bosses})
                    for (Fighter* each : battle.fighters.All(group)) Set(battle, *each, AttrType::HP, 0);
            game.app.step(game.frame);
        }
        return battle;
    }
    static auto Heroes(const BaseBattle& battle) {
        return std::ranges::count_if(battle.fighters.All(Group::Heroes), &Fighter::isActive);
    }
    static bool Never(const BaseBattle&) { return false; }
};
}

TEST_F(StoryBattle, IsToldOnceAndPaysWithTheHeroWhoCameToHelp) {
    EXPECT_EQ(Sweep(Never).BattleState, EBattleState::Win);
    EXPECT_EQ(told, (std::vector{speech, hole, fall, farewell}));
    bool isHere = false;
    for (const auto& [uid, hero] : *ZavUroz::HeroSystemData::Ins().AllHeros) isHere |= int(hero.Cid) == pear;
    EXPECT_TRUE(isHere);
    game.Leave();

    told.clear();
    BaseBattle& again = Sweep(Never);
    EXPECT_EQ(again.BattleState, EBattleState::Win);
    EXPECT_EQ(told, std::vector<int>{});
    EXPECT_EQ(again.offers.storyHeroType, 11) << "he is on offer from the start";
}

TEST_F(StoryBattle, ThePearFallsWhenLessThanHalfOfTheWallIsLeft) {
    BaseBattle& battle =
        Sweep([](const BaseBattle& battle) { return battle.waves.CurrentWaveIndex == 1 && battle.InBattle(); });
    EXPECT_EQ(battle.offers.storyHeroType, 11) << "the second backpack offers him, whether he has fallen or not";
    Fighter& wall = *battle.fighters.Wall();
    const auto heroes = Heroes(battle);
    Set(battle, wall, AttrType::HP, wall.Value(AttrType::MaxHP) / 2);
    battle.counts.wallHits = 1;
    Run(.5f);
    EXPECT_EQ(told, std::vector{speech});
    Set(battle, wall, AttrType::HP, wall.Value(AttrType::MaxHP) / 2 - 1);
    Run(6);
    EXPECT_EQ(told, (std::vector{speech, hole, fall}));
    EXPECT_EQ(Heroes(battle), heroes + 1);
    EXPECT_FALSE(battle.isHeld);

    // Who loses now has met him, and does not hear it all again.
    Set(battle, wall, AttrType::HP, 0);
    Run(2);
    EXPECT_EQ(battle.BattleState, EBattleState::Lose);
    game.Leave();
    told.clear();
    EXPECT_EQ(Sweep(Never).BattleState, EBattleState::Win);
    EXPECT_EQ(told, std::vector{farewell});
}

TEST_F(StoryBattle, NothingBreaksTheWallAnyMoreOnceGrumbleGivesUp) {
    campaign.SetPotatoState(DAded::GameConfig::PotatoStory::StartStory);
    BattlePrompts::Ins().Story = [](BaseBattle&, int) -> eng::Task<> { co_await eng::delay(1000); };
    BaseBattle& battle = Sweep([](const BaseBattle& battle) { return !battle.fighters.All(Group::Bosses).empty(); });
    Fighter &grumble = *battle.fighters.All(Group::Bosses).front(), &wall = *battle.fighters.Wall();
    grumble.at.y = wall.at.y + 1;
    while (battle.effects.Warnings(battle).empty()) game.app.step(game.frame);
    Set(battle, wall, AttrType::HP, 1);
    Set(battle, grumble, AttrType::HP, 1);
    Run(5);
    EXPECT_EQ(battle.BattleState, EBattleState::Win);
}
