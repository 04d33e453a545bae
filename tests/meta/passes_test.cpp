#include "CityGame.h"
#include "meta/activities/Carnival.h"
#include "meta/common/GameRules.h"
#include "meta/player/ChapterPass.h"

using namespace ZavUroz;

struct Passes : CityGame {};

TEST_F(Passes, APassedChapterPaysOnce) {
    EXPECT_TRUE(ReceivePassedChapter().empty()) << "no chapter has been passed";
    Ledger().LevelDB.ChapterPassLevel = 2;
    EXPECT_FALSE(ReceivePassedChapter().empty());
    EXPECT_TRUE(ReceivePassedChapter().empty());
    Ledger().LevelDB.ChapterPassLevel = 99;
    EXPECT_TRUE(ReceivePassedChapter().empty());
}

TEST_F(Passes, LanternsAreSwappedAsOftenAsThereAreEnough) {
    Ledger().Add(ItemId::CarnivalItems, 40, {"Test"});
    const auto first = MainGame::CommonTools::GetExchangeCfg(1).at(0);  // 15 each, five times
    EXPECT_EQ(Carnival::GetMost(first), 2);
    EXPECT_FALSE(Carnival::Exchange(first.ID, 3));
    EXPECT_TRUE(Carnival::Exchange(first.ID, 2));
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::CarnivalItems), 10);
    Ledger().Add(ItemId::CarnivalItems, 100, {"Test"});
    EXPECT_FALSE(Carnival::Exchange(first.ID, 4)) << "three are left";
}
