#include "CityGame.h"
#include "data/sdk/ISSDK.h"
#include "engine/events.h"
#include "meta/common/GameRules.h"
#include "meta/player/Friend.h"
#include "meta/shop/Define.h"

using namespace ZavUroz;
using MainGame::PlayerManager;

namespace {
using RulesTest = CityGame;
}

TEST_F(RulesTest, AnActivityTellsWhatItsCoinsBuy) {
    folder.Write("data/hotfix/ActivityExchange.csv", "Id^Activity^ExchangeItem^Reward^Type\n^^^^\n"
                                                     "1^2^100002;60^1^3\n2^2^100002;101^1^3\n3^2^100002;1^1^2\n"
                                                     "4^2^100002;1^2^9\n5^7^100002;1^1^1\n");
    folder.Write("data/hotfix/Drop.csv", "ID^Type^FixDrop\n^^\n1^2^100001;500\n2^2^100001;1|100002;1\n");
    Start(morning);
    PlayerManager::Ins().PlayerData.ExchangeTimes.Edit()[1] = 2;
    PlayerManager::Ins().PlayerData.ExchangeTimes.Edit()[3] = 2;

    const auto exchanges = MainGame::CommonTools::GetExchangeCfg(2);
    ASSERT_EQ(exchanges.size(), 3u) << "one that gives two things is none";
    EXPECT_EQ(exchanges[0].State, EExchangeType::Able);
    EXPECT_EQ(exchanges[0].ResidueTimes, 1);
    EXPECT_EQ(exchanges[0].NeedShow.Number, 60);
    EXPECT_EQ(exchanges[0].RwdShow.Number, 500);
    EXPECT_EQ(exchanges[1].State, EExchangeType::Disable) << "100 diamonds are too few";
    EXPECT_EQ(exchanges[2].State, EExchangeType::Empty);

    EXPECT_TRUE(MainGame::CommonTools::HasExchangebleByType(2));
    Ledger().Spend(ItemId::Diamond, 50, "test");
    EXPECT_FALSE(MainGame::CommonTools::HasExchangebleByType(2));
}

TEST_F(RulesTest, AFriendBringsHisHeroes) {
    const auto read = [](const char* save) {
        const auto known = Convert2Friend({"Ada", 3, 4, 7, "10000001", save, "3.2.0"});
        EXPECT_EQ(known.Nickname, "Ada");
        EXPECT_EQ(known.Level, 7);
        return known.DressHeros;
    };
    const auto heroes = read(R"({"Ver":0,"Data":{"Id":"","DressHeros":[{"Uid":5,"Cid":506001,"Lv":9}]}})");
    ASSERT_EQ(heroes.size(), 1u);
    EXPECT_EQ(heroes[0].Cid, HeroCid{506001});
    EXPECT_EQ(heroes[0].Lv, 9);
    EXPECT_TRUE(read("").empty());
    EXPECT_TRUE(eng::logged(eng::Level::Error).empty());
    for (const char* broken : {"<html>", "[]", R"({"Data":{}})", R"({"Data":{"DressHeros":[{"Lv":"many"}]}})"})
        EXPECT_TRUE(read(broken).empty()) << broken;
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 4u);
}

TEST_F(RulesTest, VideosAreCounted) {
    int heard = 0;
    const auto sub = eng::ins<eng::Events>().on(EventConfig::OnWatchAdvertisement, [&] { heard++; });
    Tessel::SDK::Ads::ISSDK::Ins().Watched();
    EXPECT_EQ(PlayerManager::Ins().PlayerData.WatchAdvertisementTimes, 1);
    EXPECT_EQ(heard, 1);
}
