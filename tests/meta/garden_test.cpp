#include "CityGame.h"
#include "data/TableManager.h"
#include "framework/SceneManager.h"
#include "meta/garden/GardenManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/tables/GrowthTables.h"

using namespace ZavUroz;

namespace {

// Two heroes, one plant for each. A plant needs 60 points, and water gives 15 of them.
struct GardenGame : CityGame {
    static constexpr int carrot = 1, lemon = 2;

    GardenGame() {
        folder.Write(
            "data/hotfix/Global.csv",
            "ID^Key^Num\n\n1^GardenPlantGrowthProgressEach^10;20;30\n2^GardenPlantGrowthIncreasedProgress^2500\n"
            "3^GardenPlantGrowthSpeedUpCost^2\n4^GardenOnePlantSpeedUpNum^2\n5^GardenOnePlantMaxBee^3\n"
            "6^GardenPlanterMax^6\n7^GardenItemsBeeID^100009\n");
        folder.Write("data/hotfix/GardenHero.csv",
                     "ID^HeroID^BasicReward^ExtraRewardProbability^ExtraReward\n\n"
                     "1^501003^100001;150^2000;500^100002;3|100002;15\n2^502003^100002;4^^\n");
        folder.Write("data/hotfix/Hero.csv",
                     "ID^HeroType^HeroFightStarID\n\n501001^1^1\n501003^1^1\n502001^2^1\n502003^2^1\n511999^1^1\n");
        folder.Write("data/hotfix/XLevel.csv", "ID^FirstReward\n\n1^11\n2^12\n3^11\n");
        folder.Write("data/hotfix/Drop.csv", "ID^Type^FixDrop\n\n11^2^100001;5|100009;1\n12^2^100001;5\n");
        Again(morning);
    }
    // The game is killed, and starts at that time.
    void Again(std::int64_t utc, bool isOnline = true) {
        Start(utc);
        if (isOnline) TimeManager::Ins().SetSeconds(utc);
        Garden().Init();
    }
    static GardenManager& Garden() { return GardenManager::Ins(); }
    static const PlantData& Pot(int pot = 0) { return *Garden().GetPlantData(pot); }
    static void Wait(int seconds) {
        TimeManager::Ins().SetSeconds(TimeManager::Ins().GetCurSeconds() + seconds);
        Garden().Update(0);
    }
    static void Sow(int plant = carrot, int bees = 1) {
        Garden().Data.AllBeeCount = std::max<int>(Garden().Data.AllBeeCount, bees);
        EXPECT_TRUE(Garden().GrowPlant(0, plant));
        for (int i = 0; i < bees; i++) EXPECT_TRUE(Garden().AllocateBee(0, true));
    }
};

}

TEST_F(GardenGame, GrowsInPeriodsAndIsRipeBeyondTheLast) {
    Sow(carrot, 1);
    const struct {
        int seconds;
        EPlantState period;
        bool canHarvest;
    } moments[]{{10, EPlantState::Seed, false},     {11, EPlantState::Seedling, false},
                {30, EPlantState::Seedling, false}, {31, EPlantState::MiniRipe, false},
                {59, EPlantState::MiniRipe, false}, {60, EPlantState::MiniRipe, false},
                {61, EPlantState::Ripe, true}};
    int now = 0;
    for (const auto& moment : moments) {
        Wait(moment.seconds - std::exchange(now, moment.seconds));
        EXPECT_EQ(EPlantState(Pot().Period), moment.period) << moment.seconds;
        EXPECT_EQ(Garden().CanHarvest(0), moment.canHarvest) << moment.seconds;
    }
}

TEST_F(GardenGame, WhatWasSownWhileTheServersClockWasAheadGrowsNow) {
    Again(morning + 60 * 86400);
    Sow();
    Again(morning);
    Wait(1);
    Wait(11);
    EXPECT_EQ(EPlantState(Pot().Period), EPlantState::Seedling);
}

TEST_F(GardenGame, WithoutItsPeriodsAPlantStandsStill) {
    Sow();
    Tessel::LocalDataManager::Ins().CheckSave();
    folder.Write("data/hotfix/Global.csv", "ID^Key^Num\n\n1^GardenOnePlantMaxBee^3\n");
    Again(morning + 100);
    EXPECT_EQ(Garden().GetGrowth(0).Part, 0);
    EXPECT_FALSE(Garden().CanHarvest(0));
}

TEST_F(GardenGame, GrowsAwayAsItDoesBeforeThePlayersEyes) {
    constexpr int threeDays = 3 * 86400;
    folder.Write("data/hotfix/Global.csv",
                 "ID^Key^Num\n\n1^GardenPlantGrowthProgressEach^100000;200000;300000\n2^GardenOnePlantMaxBee^3\n");
    float grown[2]{};
    for (const bool isAway : {false, true}) {
        Again(morning);
        if (Pot().IsHasPlant()) Garden().UprootPlant(0);
        Sow(carrot, 2);
        if (isAway)
            Again(morning + threeDays);
        else
            for (int second = 0; second < threeDays; second += 9) Wait(9);
        Garden().Update(0);
        grown[isAway] = Garden().GetGrowth(0).Part;
    }
    EXPECT_FLOAT_EQ(grown[0], 2.f * threeDays / 600000);
    EXPECT_FLOAT_EQ(grown[0], grown[1]);
}

TEST_F(GardenGame, BeesCountFromTheMomentTheyCome) {
    Sow(carrot, 1);
    Garden().Data.AllBeeCount = 3;
    Wait(10);
    EXPECT_TRUE(Garden().AllocateBee(0, true));
    Wait(10);
    EXPECT_EQ(Garden().GetGrowth(0).Seconds, 15);  // 30 points are left for two bees
    EXPECT_TRUE(Garden().AllocateBee(0, true));
    EXPECT_FALSE(Garden().AllocateBee(0, true));  // nobody is free, and there are three already
    EXPECT_EQ(Garden().Data.GetFreeBeeCount(), 0);
    for (int i = 0; i < 3; i++) EXPECT_TRUE(Garden().AllocateBee(0, false));
    EXPECT_FALSE(Garden().AllocateBee(0, false));
    Wait(1000);
    EXPECT_EQ(Garden().GetGrowth(0).Seconds, 30);
}

TEST_F(GardenGame, BeesWorkTwiceAsHardWhileHeIsInABattle) {
    Tessel::BaseScene city{"City", ""}, battle{"XScene", ""};
    Sow(carrot, 2);
    Garden().ExitScene(&city);
    Garden().EnterScene(&battle);
    app->sleep(10);
    Garden().ExitScene(&battle);
    EXPECT_EQ(Garden().GetGrowth(0).Seconds, (60 - 20) / 2);
    Garden().EnterScene(&city);
    EXPECT_EQ(Garden().GetGrowth(0).Seconds, (60 - 40) / 2);
    EXPECT_EQ(EPlantState(Pot().Period), EPlantState::MiniRipe);
}

// The phone's clock may be wrong by days.
TEST_F(GardenGame, GrowsByTheServersTimeAlone) {
    Sow(carrot, 1);
    Again(morning + 86400, false);
    Garden().Update(0);
    EXPECT_FALSE(Garden().CanHarvest(0));
    EXPECT_FALSE(Garden().AllocateBee(0, false));  // what has grown with it would be lost
    bool canAllocate = false;
    const auto sub = Garden().Changed.on([&] { canAllocate = Garden().CanAllocateBee(0, false); });
    TimeManager::Ins().SetSeconds(morning + 20);
    EXPECT_TRUE(canAllocate);
    Garden().Update(0);
    EXPECT_EQ(Garden().GetGrowth(0).Seconds, 40);

    Garden().UprootPlant(0);
    Again(morning + 86400, false);
    Sow(carrot, 1);
    TimeManager::Ins().SetSeconds(morning + 50);  // it begins to grow now
    Garden().Update(0);
    Wait(10);
    EXPECT_EQ(Garden().GetGrowth(0).Seconds, 50);
}

TEST_F(GardenGame, AHarvestPaysOnceWheneverTheGameIsKilled) {
    Sow(lemon, 1);
    EXPECT_FALSE(Garden().HarvestPlant(0));  // not ripe
    EXPECT_FALSE(Garden().HarvestPlant(7));
    Wait(61);
    const int before = Ledger().GetResItemNum(ItemId::Diamond);
    EXPECT_TRUE(Garden().HarvestPlant(0));
    Again(morning + 61);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), before + 4);
    EXPECT_EQ(Pot().PlantID, lemon);  // it begins anew, with its bee
    EXPECT_EQ(Pot().BeeCount, 1);
    EXPECT_EQ(Garden().GetGrowth(0).Seconds, 60);
    EXPECT_FALSE(Garden().HarvestPlant(0));
}

TEST_F(GardenGame, TheLessonsPlantHasTheBestExtra) {
    const auto& row = *Tessel::TableManager::Ins().Row<GardenHeroCfg>(carrot);
    EXPECT_EQ(GetRewardQuality(row, true), 3);
    int seen[4]{};
    for (int i = 0; i < 4000; i++) seen[GetRewardQuality(row, false)]++;
    EXPECT_NEAR(seen[1], 3000, 150);
    EXPECT_NEAR(seen[2], 800, 150);
    EXPECT_NEAR(seen[3], 200, 80);

    const int before = Ledger().GetResItemNum(ItemId::Diamond);
    Garden().GrowPlant(0, carrot, true);
    Garden().SetGuidePlantInfo(0, 0);
    EXPECT_TRUE(Garden().HarvestPlant(0));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), before + 15);
}

TEST_F(GardenGame, WaterCostsDiamondsAndIsLimited) {
    Sow(carrot, 1);
    const int before = Ledger().GetResItemNum(ItemId::Diamond);
    EXPECT_TRUE(Garden().BuyWater(0));
    EXPECT_EQ(Garden().GetGrowth(0).Seconds, 45);
    EXPECT_TRUE(Garden().BuyWater(0));
    EXPECT_FALSE(Garden().BuyWater(0));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Diamond), before - 4);
}

// Nobody brings the one point more that makes others ripe.
TEST_F(GardenGame, WaterAloneRipensAPlant) {
    Sow(carrot, 0);
    Garden().SetGuidePlantInfo(0, 15);
    EXPECT_TRUE(Garden().BuyWater(0));
    EXPECT_EQ(EPlantState(Pot().Period), EPlantState::Ripe);
    EXPECT_TRUE(Garden().HarvestPlant(0));
}

TEST_F(GardenGame, EachPotAndBeeOfAGiftCounts) {
    Ledger().Add(100010, 3, {"test"});
    Ledger().Add(100009, 2, {"test"});
    EXPECT_EQ(Garden().Data.Plants->size(), 4u);
    EXPECT_EQ(Pot(3).ID, 3);
    EXPECT_EQ(Garden().Data.GetFreeBeeCount(), 2);
}

TEST_F(GardenGame, OnePlantForEachKindOfHeroThatGrowsNowhere) {
    auto& roster = HeroSystemData::Ins();
    roster.AllHeros = {};
    for (const int hero : {502001, 501001, 502003}) roster.CreateHero(HeroCid{hero});
    EXPECT_EQ(Garden().GetEnablePlants(), (std::vector{lemon, carrot}));
    Sow(lemon, 0);
    EXPECT_EQ(Garden().GetEnablePlants(), (std::vector{carrot}));
}

TEST_F(GardenGame, WhoHasWonBeforeThereWereBeesGetsThemOnce) {
    EXPECT_EQ(Garden().Data.AllBeeCount, 0);
    Garden().Data.OldUser = 0;
    Ledger().LevelDB.CurrentLevel = 4;
    Garden().Init();
    EXPECT_EQ(Garden().Data.AllBeeCount, 2);
    Ledger().LevelDB.CurrentLevel = 1;
    Garden().Data.AllBeeCount = 7;
    Garden().Init();
    EXPECT_EQ(Garden().Data.AllBeeCount, 7);
}
