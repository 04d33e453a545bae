#include "battle/modes/PPVE.h"
#include "BattleGame.h"
#include "meta/modes/TeamUpManager.h"
#include "meta/shop/TeamShop.h"
#include "TestFolder.h"

using namespace DAded;
using ZavUroz::TeamUpManager;

namespace {
struct Bernard : testing::Test {
    TestFolder folder;
    BattleGame game{folder.path};
};
}

TEST_F(Bernard, IsClimbedStageByStage) {
    const struct {
        std::int64_t damage;
        int stage, passed;
        float share;
    } cases[]{{0, 1, 0, 0},        {4999, 1, 0, .9998f}, {5000, 2, 1, 0},       {30'000, 4, 3, 0},
              {40'000, 4, 3, .5f}, {480'000, 10, 10, 1}, {9'000'000, 10, 10, 1}};
    for (const auto& each : cases) {
        const auto stage = PPVE::GetStage(each.damage);
        EXPECT_EQ(std::pair(stage.row->ID, stage.passed), std::pair(each.stage, each.passed)) << each.damage;
        EXPECT_NEAR(stage.share, each.share, .001f) << each.damage;
        EXPECT_EQ(stage.before ? stage.before->ID : 0, each.passed) << each.damage;
    }
}

TEST_F(Bernard, PaysABasketForEachStageAndCostsATry) {
    auto& team = TeamUpManager::Ins();
    const int tries = team.Data.Tries.Left();
    team.Take("4711");  // no friend of his: he fights alone, and the day of that one is spent
    BaseBattle& battle = game.Load(CombatType::PPVE);
    ASSERT_TRUE(game.Play(battle));
    EXPECT_EQ(battle.map.Floors().size(), 12) << "beds, however few heroes came";
    EXPECT_EQ(battle.result.ofFriend, 0);
    EXPECT_GT(battle.result.kills, 0);
    EXPECT_EQ(battle.player.Lv, 1);  // whom he calls teaches nobody anything
    const auto stage = PPVE::GetStage(battle.result.points);
    EXPECT_GT(stage.passed, 0);
    const int* notes = battle.result.rewards.find(101001);
    EXPECT_GE(notes ? *notes : 0, stage.passed);
    EXPECT_EQ(team.Data.Tries.Left(), tries - 1);
    EXPECT_EQ(team.GetInviteFriendState("4711"), TeamUpManager::Invite::HelpedToday);
}

TEST_F(Bernard, HasAStallThatIsFilledOnMondays) {
    constexpr std::int64_t monday = 1'764'518'400, day = 86400;  // 1 December 2025, midnight UTC+8
    auto& clock = ZavUroz::TimeManager::Ins();
    const auto left = [&](std::int64_t now) {
        clock.SetSeconds(now);
        return std::pair(ZavUroz::TeamShop::Renew(), ZavUroz::TeamShop::SecondsToRefresh());
    };
    EXPECT_EQ(left(monday + 6 * day), std::pair(true, 8 * day)) << "a Sunday belongs to the new week";
    EXPECT_EQ(left(monday + 7 * day), std::pair(false, 7 * day));
    EXPECT_EQ(left(monday + 14 * day - 1), std::pair(false, std::int64_t{1}));
    EXPECT_EQ(left(monday + 14 * day), std::pair(true, 7 * day));
}
