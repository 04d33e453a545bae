#include "battle/BattleGame.h"
#include "data/TableManager.h"
#include "meta/modes/ArenaManager.h"
#include "meta/tables/ModeTables.h"
#include "TestFolder.h"

#include <gtest/gtest.h>

using namespace DAded;

TEST(Arena, TheGuestStaysWellLearnsAndCostsATry) {
    TestFolder folder;
    BattleGame game(folder.path);
    constexpr int passive = 20013;  // it stays with him through all parts
    auto& row = const_cast<ArenaLevelCfg&>(*TableManager::Ins().Row<ArenaLevelCfg>(1001));
    for (auto& skills : row.PartBossSkill) skills.push_back(passive);
    row.PartTime.front() = 5;  // the first one begins all the same
    BaseBattle& battle = game.Load(CombatType::Arena, 1001);
    battle.Begin();
    ASSERT_TRUE(game.app.stepUntil([&] { return !battle.fighters.All(Group::Bosses).empty(); }));
    Fighter& guest = *battle.fighters.All(Group::Bosses)[0];
    const double most = guest.attributes.GetValueF(AttrType::MaxHP);
    Set(battle, guest, AttrType::HP, most * .6);
    EXPECT_EQ(guest.attributes.GetValueF(AttrType::HP), most * .6);
    Set(battle, guest, AttrType::HP, most * .4);
    EXPECT_EQ(guest.attributes.GetValueF(AttrType::HP), most);
    EXPECT_EQ(Add(battle, guest, AttrType::Frozen, 1), 0);

    const auto skills = [&guest] {
        std::vector<int> ids;
        for (const Skill& skill : guest.skills)
            if (!skill.isRemoved) ids.push_back(skill.row->ID);
        return ids;
    };
    Fighter& wall = *battle.fighters.Wall();
    const auto fightUntil = [&](int second) {
        const std::int64_t begun = battle.endsAt - 180'000;
        while (battle.now < begun + second * 1000) {
            wall.attributes.SetValue(AttrType::HP, 1000);  // it holds
            game.app.step(game.frame);
        }
    };
    fightUntil(1);
    EXPECT_EQ(skills(), (std::vector{20101, passive}));
    const double attack = guest.attributes.GetValueF(AttrType::BasicAtk);
    EXPECT_GT(attack, 0);
    fightUntil(136);
    EXPECT_EQ(skills(), (std::vector{20101, passive, 20103, 20104}));
    EXPECT_NEAR(guest.attributes.GetValueF(AttrType::BasicAtk), attack * 2.6, 1);
    EXPECT_NEAR(guest.at.y, battle.map.BossPoint().y, .01);
    fightUntil(150);
    game.app.step(game.frame);
    EXPECT_EQ(battle.TimeLeft(), 29);
    fightUntil(179);
    for (int i = 0; i < 200 && !battle.IsLeft(); i++) game.app.step(game.frame);
    ASSERT_TRUE(battle.IsLeft());
    EXPECT_EQ(battle.BattleState, EBattleState::Win);
    EXPECT_GT(battle.result.points, 0);
    EXPECT_EQ(game.Reports("arena_start_fight").size(), 1u);
    EXPECT_NE(game.Reports("arena_end_fight").at(0).find(std::to_string(battle.result.points)), std::string::npos);
    EXPECT_EQ(ZavUroz::ArenaManager::Ins().Data.ArenaSeasonChallengeCount, 1);
    EXPECT_EQ(ZavUroz::ArenaManager::Ins().Data.Tries.Left(), 1);
    EXPECT_FALSE(battle.result.rewards.empty());
}

TEST(Arena, WhoLeavesHasUsedHisTry) {
    TestFolder folder;
    BattleGame game(folder.path);
    game.Load(CombatType::Arena, 1002).Begin();
    game.app.step(game.frame);
    game.Leave();
    EXPECT_EQ(ZavUroz::ArenaManager::Ins().Data.Tries.Left(), 1);
    EXPECT_EQ(ZavUroz::ArenaManager::Ins().Data.ArenaSeasonChallengeCount, 0);
}
