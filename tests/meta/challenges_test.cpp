#include "CityGame.h"
#include "data/TableManager.h"
#include "meta/modes/DailyChallengeManager.h"
#include "meta/modes/PastWarsManager.h"

using namespace ZavUroz;
using TaskDefine::TaskBoxState;

struct ChallengesTest : CityGame {
    DailyChallengeManager* daily{};

    ChallengesTest() {
        daily = &DailyChallengeManager::Ins();
        daily->Init();
        MainGame::PlayerManager::Ins().PlayerData.Lv = 20;
        Ledger().LevelDB.CurrentLevel = 6;
        TimeManager::Ins().SetSeconds(morning);
        app->step();
    }
    void Sleep(int days) {
        app->sleep(days * 86400);
        app->step();
    }
    int Tickets() { return Ledger().GetResItemNum(ItemId::Ticket); }
};

TEST_F(ChallengesTest, EachDayBringsOtherPestsAndNeverGivesWhatItTakes) {
    const auto& row = daily->GetCurDifficultyCfg();
    std::set<Ints> pests, cards;
    for (int day = 0; day < 60; day++) {
        Sleep(1);
        EXPECT_TRUE(daily->Data.MonsterList->empty());
        daily->CheckContent();
        const Ints today = daily->Data.BuffList;
        ASSERT_EQ(today.size(), 2);
        EXPECT_EQ(std::ranges::count(row.BuffGood, today[0]), 1);
        EXPECT_EQ(std::ranges::count(row.BuffBad, today[1]), 1);
        for (const Ints& clash : row.ClashSkill)
            EXPECT_FALSE(std::ranges::count(clash, today[0]) && std::ranges::count(clash, today[1]));
        EXPECT_EQ(daily->Data.ChallengeLevel, 6);
        pests.insert(daily->Data.MonsterList);
        cards.insert(today);
        const Ints rolled = daily->Data.MonsterList;
        daily->CheckContent();
        EXPECT_EQ(rolled, *daily->Data.MonsterList) << "they stay for the day";
    }
    EXPECT_EQ(pests.size(), row.Monster.size());
    EXPECT_GT(cards.size(), 20);
}

TEST_F(ChallengesTest, ATryCostsTicketsAndASweepCountsTheBestRunOfTheWeek) {
    using Way = DailyChallengeManager::Way;
    EXPECT_FALSE(daily->Sweep()) << "nothing was fought this week";
    EXPECT_EQ(Tickets(), 30);
    EXPECT_TRUE(daily->Challenge(Way::Fight));
    daily->AddResult(3);
    EXPECT_EQ(daily->Data.Score, 35);
    const int gold = Ledger().GetResItemNum(ItemId::Gold);
    EXPECT_TRUE(daily->Sweep());
    EXPECT_EQ(daily->Data.Score, 70);
    EXPECT_GT(Ledger().GetResItemNum(ItemId::Gold), gold);
    EXPECT_EQ(Tickets(), 20);
    EXPECT_FALSE(daily->Sweep()) << "both tries are used";
    EXPECT_EQ(std::pair(*daily->Data.Score, Tickets()), std::pair(70, 20));

    Ledger().Add(ItemId::Diamond, 1000, {"test"});
    EXPECT_TRUE(daily->BuyTry());
    Ledger().Spend(ItemId::Ticket, 18, "test");
    EXPECT_FALSE(daily->Challenge(Way::Fight)) << "too few tickets";
    EXPECT_EQ(daily->Data.ChallengeTimes, 1);
    Ledger().Add(ItemId::Ticket, 10, {"test"});
    EXPECT_TRUE(daily->Challenge(Way::Fight));
    EXPECT_FALSE(daily->BuyTry()) << "one a day";

    Sleep(1);
    EXPECT_EQ(std::pair(*daily->Data.Score, *daily->Data.ChallengeTimes), std::pair(0, 2));
    EXPECT_EQ(daily->Data.MaxLayerWeekly, 3);
    Sleep(6);
    EXPECT_EQ(daily->Data.MaxLayerWeekly, 0) << "a new week";
}

TEST_F(ChallengesTest, ABoxPaysOnceAndClosesAtMidnight) {
    EXPECT_EQ(daily->GetBoxState(0), TaskBoxState::Deficiency);
    EXPECT_FALSE(daily->ReceiveBox(0, {}));
    daily->Data.Score = 150;
    daily->Data.BoxRewardList = Ints{};  // an older save knows no boxes
    const int gold = Ledger().GetResItemNum(ItemId::Gold);
    EXPECT_TRUE(daily->ReceiveBox(0, {}));
    EXPECT_FALSE(daily->ReceiveBox(0, {}));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), gold + 150);
    EXPECT_EQ(daily->GetBoxState(1), TaskBoxState::Available);
    EXPECT_EQ(daily->GetBoxState(2), TaskBoxState::Deficiency);
    Sleep(1);
    EXPECT_EQ(daily->GetBoxState(0), TaskBoxState::Deficiency);
}

TEST_F(ChallengesTest, PayLaterWhereATableHasLostTheirRewards) {
    daily->Data.Score = 150;
    PastWarsManager::Ins().StartCombat(1, 0);
    PastWarsManager::Ins().PassCombat();
    const auto claim = [this] {
        Tessel::LocalDataManager::Ins().CheckSave();
        Start(morning);
        const auto& war = *Tessel::TableManager::Ins().Row<FightPastChallengeCfg>(1);
        return std::pair(DailyChallengeManager::Ins().ReceiveBox(0, {}), PastWarsManager::Ins().ReceiveReward(war, 0));
    };
    folder.Write("data/hotfix/Drop.csv", "ID^Type\n\n1^2\n");
    EXPECT_EQ(claim(), std::pair(false, false));
    std::filesystem::remove(folder.path + "/data/hotfix/Drop.csv");
    EXPECT_EQ(claim(), std::pair(true, true));
}

TEST_F(ChallengesTest, AWarOpensLevelByLevelAndEachPaysOnce) {
    auto& wars = PastWarsManager::Ins();
    const auto& war = *Tessel::TableManager::Ins().Row<FightPastChallengeCfg>(1);
    using enum PastWarDefine;
    const auto states = [&] {
        std::vector<PastWarDefine> all;
        for (int level = 0; level < war.LevelDiff; level++) all.push_back(wars.GetLevelState(war, level));
        return all;
    };
    EXPECT_EQ(states(), (std::vector{Cur, Lock, Lock}));
    EXPECT_EQ(wars.CountLeft(), 9);
    wars.StartCombat(1, 0);
    wars.PassCombat();
    EXPECT_EQ(states(), (std::vector{UnReceive, Cur, Lock}));
    EXPECT_TRUE(wars.HasReward());
    EXPECT_FALSE(wars.ReceiveReward(war, 1));
    EXPECT_TRUE(wars.ReceiveReward(war, 0));
    EXPECT_FALSE(wars.ReceiveReward(war, 0));
    EXPECT_EQ(states(), (std::vector{Received, Cur, Lock}));
    EXPECT_FALSE(wars.HasReward());

    Ledger().LevelDB.CurrentLevel = 2;
    EXPECT_FALSE(wars.IsOpen(war)) << "the chapter must be won";
    EXPECT_EQ(wars.CountLeft(), 0);
}
