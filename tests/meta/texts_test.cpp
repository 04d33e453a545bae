#include "engine/play/test.h"
#include "meta/common/Chance.h"
#include "meta/common/GameConfig.h"
#include "meta/common/Numbers.h"
#include "meta/common/Times.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/DataManager.h"
#include "TestFolder.h"

using namespace eng;
using namespace MainGame;
using namespace MainGame::CommonTools;
using Tessel::LanguageEnum;

namespace {

struct TextsTest : testing::Test {
    void Start(std::int64_t utc = 0) {
        app.emplace(eng::Setup{.assets = folder.path,
                               .data = folder.path + "/data",
                               .prefs = folder.path + "/prefs.json",
                               .scene = "",
                               .utc = utc});
    }
    TestFolder folder;
    std::optional<App> app;
};

}

TEST_F(TextsTest, Times) {
    folder.Write("Table/Language.csv", "ID^Key^English\n^^\na^Tag_Day^d\nb^Tag_Hour^h\nc^PROGRESSBAR_H_M^{0} h {1}\n"
                                       "d^PROGRESSBAR_M_S^{0} min {1}\ne^FOODPRODUCTIONWIN_S^{0} s\n");
    Start();
    struct Case {
        std::string text, expected;
    };
    const Case cases[] = {
        {GetRemainFormatTime(0), "00:00:00"},
        {GetRemainFormatTime(3725), "01:02:05"},
        {GetRemainFormatTime(86399), "23:59:59"},
        {GetRemainFormatTime(86400), "1d"},
        {GetRemainFormatTime(90000), "1d1h"},
        {GetRemainFormatTime(-5), "00:00:-05"},
        {GetRemainFormatTimeWithTag(176461), "49 h 01"},
        {GetRemainFormatTimeWithTag(125), "02 min 05"},
        {GetRemainFormatTimeWithTag(59), "59 s"},
        {GetRemainFormatTimeSecond(90000), "25h00m00s"},
        {GetRemainFormatTimeSecond(60), "01m00s"},
        {GetRemainFormatTimeSecond(5), "05s"},
        {Time2String(3725, 3), "01:02:05"},
        {Time2String(3725, 2), "02:05"},
        {Time2String(3725, 1), "05"},
        {Time2String(360000, 0), "100:00:00"},
        {TimeString(-5), "-5"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST_F(TextsTest, DatesOfSavedData) {
    const std::int64_t noon = toUnix({2024, 2, 29, 12});
    Start(noon);
    EXPECT_EQ(Date2TimeList(noon + 61), (std::vector{2024, 2, 29, 12, 1, 1}));
    EXPECT_EQ(TimeList2Date({2038, 1, 19, 3, 14, 8, 99}), std::int64_t{1} << 31);
    for (const int wrong : {30, INT_MAX, INT_MIN}) EXPECT_EQ(TimeList2Date({2024, 2, wrong, wrong, 0, 0}), noon);
    EXPECT_EQ(logged(Level::Error).size(), 0u);
    EXPECT_EQ(TimeList2Date({2024, 2, 29, 0, 0}), noon);
    EXPECT_EQ(logged(Level::Error).size(), 1u);
}

TEST_F(TextsTest, TheGameDayTurnsAtFourInTheAfternoonUtc) {
    Start(toUnix({2025, 2, 28, 15, 59, 59}));
    EXPECT_EQ(GetTodayDateStr(), "2025-02-28");
    app->step(1);
    EXPECT_EQ(GetTodayDateStr(), "2025-03-01");
}

TEST(Numbers, Shortened) {
    struct Case {
        std::int64_t number;
        const char* text;
    };
    const Case cases[] = {{-20000, "-20000"}, {9999, "9999"},           {10000, "10K"},       {10099, "10K"},
                          {12345, "12.3K"},   {999999, "999.9K"},       {1050000, "1M"},      {1150000, "1.1M"},
                          {2000000000, "2B"}, {999999999999, "999.9B"}, {1000000000000, "1T"}};
    for (auto [number, text] : cases) EXPECT_EQ(FormatNum(number), text);

    EXPECT_EQ(GetThreeFormat("1234567", 3, ","), "1,234,567");
    EXPECT_EQ(GetThreeFormat("123456", 3, ","), "123,456");
    EXPECT_EQ(GetThreeFormat("123", 3, ","), "123");
    EXPECT_EQ(GetThreeFormat("123", 0, ","), "123");
}

TEST_F(TextsTest, Chance) {
    Start();
    std::map<int, int> drawn;
    for (int i = 0; i < 10000; i++) drawn[WeightRandom({5, -3, 0, 15})]++;
    EXPECT_EQ(drawn.size(), 2u);
    EXPECT_NEAR(drawn[0], 2500, 200);
    EXPECT_EQ(WeightRandom({0, 0, 0}), 2);
    EXPECT_EQ(WeightRandom({}), 0);

    auto numbers = GenerateRandomNumbers(3, 7, 99);
    std::ranges::sort(numbers);
    EXPECT_EQ(numbers, (std::vector{3, 4, 5, 6}));
    EXPECT_EQ(GenerateRandomNumbers(0, 100, 5).size(), 5u);
    EXPECT_TRUE(GenerateRandomNumbers(7, 3, 1).empty());
}

TEST_F(TextsTest, GlobalSettings) {
    folder.Write("Table/Global.csv", "ID^Key^Num\n^^\n1^StartHero^506001;501001\n2^ReliveDimond^50\n3^ReliveDimond^99\n"
                                     "4^PVPHP^many\n5^DevilsMonsterPowerUp^1;1.5|2;0.5\n");
    Start();
    using ZavUroz::GlobalConfig;
    EXPECT_EQ(DataManager::GlobalCfgs(GlobalConfig::ReliveDimond).Int(), 50);
    EXPECT_EQ(DataManager::GlobalCfgs(GlobalConfig::StartHero).Ints(), (ZavUroz::Ints{506001, 501001}));
    EXPECT_EQ(DataManager::GlobalCfgs("DevilsMonsterPowerUp").FloatRows(), (ZavUroz::FloatRows{{1, 1.5f}, {2, 0.5f}}));
    EXPECT_TRUE(logged(Level::Error).empty());

    for (int i = 0; i < 3; i++) {
        EXPECT_EQ(DataManager::GlobalCfgs(GlobalConfig::PVPHP).Int(), 0);
        EXPECT_EQ(DataManager::GlobalCfgs(GlobalConfig::WallHp).Float(), 0);
        EXPECT_TRUE(DataManager::GlobalCfgs(GlobalConfig::NUGrid).IntRows().empty());
    }
    EXPECT_EQ(logged(Level::Error).size(), 3u);
}

TEST_F(TextsTest, Languages) {
    folder.Write("Table/Language.csv", "ID^Key^English^Chinese^Thai\n^^^^\n1^Hello^Old^旧\n2^Hello^Hello^你好\n"
                                       "3^Bye^Good bye^\n");
    folder.Write("Table/TaskLanguage.csv", "ID^Key^English^Chinese\n^^^\n1^Task^Task^任务\n");
    Start();
    ins<ZavUroz::CommonConfig>().InitLanguage = int(LanguageEnum::Chinese);
    auto& language = LanguageManager::Ins();
    EXPECT_EQ(language.GetString("Hello"), "你好");
    EXPECT_EQ(language.GetString("Hello", LanguageEnum::English), "Hello");
    EXPECT_EQ(language.GetTaskString("Task"), "任务");
    EXPECT_EQ(language.GetString("Task"), "Task多语言Error");
    EXPECT_EQ(language.GetString(""), "多语言Error");
    EXPECT_TRUE(logged(Level::Error).empty());
    EXPECT_EQ(language.GetTaskString("Hello"), "Hello多语言Error");
    EXPECT_EQ(logged(Level::Error).size(), 1u);
    EXPECT_EQ(language.GetString("Bye"), "") << "it says nothing in this language";

    Start();
    ins<ZavUroz::CommonConfig>().InitLanguage = 6;  // there are six, from 0 on
    EXPECT_EQ(LanguageManager::Ins().GetString("Hello"), "Hello");
}
