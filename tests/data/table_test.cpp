#include "data/TableReader.h"

#include "engine/play/test.h"
#include "TestFolder.h"

struct SeedCfg {
    int ID{};
    std::string Name;
    int Weight{};
    std::vector<int> Soils;
    std::vector<std::vector<float>> Waters;
};
FIELDS(SeedCfg, ID, Name, Weight, Soils, Waters)
struct WordCfg {
    std::string Key;
    int Count{};
};
FIELDS(WordCfg, Key, Count)
TABLE(SeedCfg)
TABLE(WordCfg)

namespace {

using Tessel::TableManager;

struct Tables : testing::Test {
    TestFolder folder;
    std::unique_ptr<eng::App> app;

    void Start() {
        app = std::make_unique<eng::App>(eng::Setup{.assets = folder.path, .data = folder.path + "/data", .scene = ""});
    }
};

TEST_F(Tables, ReadEveryKindOfCell) {
    folder.Write("Table/Seed.csv", "id^NAME^Weight^Waters^Soils\n"
                                   "a note^^^^\n"
                                   "# Spring^^^^\n"
                                   "7^ \"a \"\"b\"\"^\nc\"^ 12 ^1;2.5|3^3;5;7\n"
                                   "8^short\n"
                                   "9^^abc^^");  // no line feed at the end
    Start();
    const auto& seeds = TableManager::Ins().Rows<SeedCfg>();
    ASSERT_EQ(seeds.size(), 3u);
    EXPECT_EQ(seeds[0].Name, "a \"b\"^\nc");
    EXPECT_EQ(seeds[0].Weight, 12);
    EXPECT_EQ(seeds[0].Soils, (std::vector{3, 5, 7}));
    EXPECT_EQ(seeds[0].Waters, (std::vector<std::vector<float>>{{1, 2.5f}, {3}}));
    EXPECT_EQ(seeds[1].Name, "short");
    EXPECT_EQ(seeds[2].Weight, 0);
    EXPECT_EQ(eng::logged(eng::Level::Error),
              std::vector<std::string>{"检查配表 (a bad cell) Table/Seed.csv:7 Weight abc"});
}

TEST_F(Tables, LoseOnlyWhatIsWrong) {
    folder.Write("Table/Seed.csv", "\xEF\xBB\xBFID^Name^Soils\n\n1^a^3\n\n2^b^1;x;3\n1^c^5\n");
    Start();
    const auto& seeds = TableManager::Ins().Rows<SeedCfg>();
    ASSERT_EQ(seeds.size(), 2u);
    EXPECT_EQ(seeds[0].Name, "c");  // the last row of a key, in the place of the first
    EXPECT_EQ(seeds[1].Name, "b");
    EXPECT_TRUE(seeds[1].Soils.empty());
}

TEST_F(Tables, FindRowsByTheirKey) {
    folder.Write("Table/Word.csv", "Key^Count\n\nrake^3\n");
    folder.Write("Table/Seed.csv", "ID^Name\n\n1^a\n");
    Start();
    auto& tables = TableManager::Ins();
    EXPECT_EQ(tables.Row<WordCfg>("rake")->Count, 3);
    EXPECT_EQ(tables.Row<SeedCfg>(1)->Name, "a");
    EXPECT_FALSE(tables.Find<SeedCfg>(5));
    EXPECT_TRUE(eng::logged(eng::Level::Error).empty());
    EXPECT_FALSE(tables.Row<SeedCfg>(5));
    EXPECT_FALSE(tables.Row<SeedCfg>(5));
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 1u);
}

TEST_F(Tables, PreferTheHotFixWhenItCanBeRead) {
    folder.Write("Table/Seed.csv", "ID^Name\n\n1^shipped\n");
    folder.Write("Table/Word.csv", "Key^Count\n\nshipped^1\n");
    folder.Write("data/hotfix/Seed.csv", "ID^Name\n\n1^newer\n");
    folder.Write("data/hotfix/Word.csv", "<html>not found</html>");
    Start();
    EXPECT_EQ(TableManager::Ins().Row<SeedCfg>(1)->Name, "newer");
    EXPECT_TRUE(TableManager::Ins().Row<WordCfg>("shipped"));
}

TEST_F(Tables, AreEmptyWithoutAFile) {
    Start();
    EXPECT_TRUE(TableManager::Ins().Rows<SeedCfg>().empty());
    EXPECT_FALSE(eng::logged(eng::Level::Error).empty());
}

}
