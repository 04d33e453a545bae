#include "CityGame.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"

using namespace ZavUroz;
using namespace ZavUroz::RewardTools;

namespace {

std::string Text(const ItemCounts& rewards) {
    std::string text;
    for (const auto& [id, count] : rewards) text += std::to_string(id) + "*" + std::to_string(count) + " ";
    return text;
}

struct DropsTest : CityGame {
    DropsTest() {
        folder.Write("data/hotfix/Drop.csv", R"(ID^Type^FixDrop^RandomType^RandomDropItem^RandomDropQuote
^^^^^
1^2^100001;5^0^100002;1;3000|100003;2;3000^2;3;3000
2^2^100004;1^^^
3^1^100001;5^^^
4^2^100001;1^1^100002;1;5000|100003;1;5000^2;1;5000
5^2^^1^^6;1;10000|6;1;10000
6^2^100001;1^0^^2;1;10000
7^2^100001;1^0^^8;2;10000
8^2^100002;1^0^^7;1;10000
9^2^^0^506001;1;10000^
10^2^^0^100101;10;10000^
)");
        folder.Write("data/hotfix/Items.csv", "ID^Type^TypePar^Overlay\n^^^\n"
                                              "100001^1^^1\n100101^2^^0\n105101^100^9^1\n105102^100^10^1\n");
        Start(morning);
    }
};

}

TEST_F(DropsTest, GiveWhatTheirTableSays) {
    struct Case {
        int table;
        std::vector<double> draws;
        std::string items;
        std::vector<int> hits;
    };
    const Case cases[] = {
        {1, {.2999}, "100001*5 100002*1 ", {0}},
        {1, {.3}, "100001*5 100003*2 ", {1}},
        {1, {.6}, "100001*5 100004*3 ", {0}},  // a row of quotes
        {1, {.9}, "100001*5 ", {-1}},          // chances that leave something over
        {3, {}, "3*1 ", {}},                   // the table is itself the reward
        {4, {.4, .6, .4}, "100001*1 100002*1 100004*1 ", {0}},
        {5, {0, 0, 0, 0}, "100001*2 100004*2 ", {0, 1}},  // one that quotes others comes twice
        {99, {}, "", {}},
    };
    for (const auto& [table, draws, items, hits] : cases) {
        eng::ins<eng::Random>().script(draws);
        const DropResult result = RollDrop(table);
        EXPECT_EQ(Text(result.items), items) << table;
        EXPECT_EQ(result.hits, hits) << table;
    }
}

TEST_F(DropsTest, ARingEndsAndTheRestIsGiven) {
    EXPECT_EQ(Text(RollDrop(7).items), "100001*1 100002*2 ");
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 2u);
    EXPECT_EQ(GetAllRewardShowListByDrop(7).size(), 2u);
}

TEST_F(DropsTest, BoxesAreOpenedForTheRewardWindow) {
    ItemCounts rewards;
    rewards[105101] = 2;
    rewards[105102] = 3;
    rewards[100001] = 7;
    const auto listed = [&](bool isMerge) {
        std::string text;
        for (const auto& show : SimTools::GetRandomizedReward(rewards, isMerge))
            text += std::to_string(show.Id) + "*" + std::to_string(show.Number) + " ";
        return text;
    };
    EXPECT_EQ(listed(true), "506001*2 100101*30 100001*7 ");
    EXPECT_EQ(listed(false), "506001*1 506001*1 100101*10 100101*10 100101*10 100001*7 ");
    EXPECT_EQ(Text(CalRandomItems(rewards)), "100001*7 506001*2 100101*30 ");
}

TEST_F(DropsTest, ComeAsOftenAsTheirChancesSay) {
    std::map<int, int> hits;
    for (int i = 0; i < 1'000'000; i++) hits[RollDrop(1).hits[0]]++;
    EXPECT_NEAR(hits[0], 600'000, 3000);  // the first item, or the row of quotes
    EXPECT_NEAR(hits[1], 300'000, 3000);
    EXPECT_NEAR(hits[-1], 100'000, 1000);
}
