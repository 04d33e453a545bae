#include "engine/device/device.h"
#include "engine/play/test.h"
#include "meta/common/GameRules.h"
#include "meta/common/Looks.h"
#include "TestFolder.h"

using namespace eng;
using namespace MainGame::CommonTools;

TEST(Looks, APictureOfAPackageFitsIntoItsBox) {
    TestFolder folder;
    folder.Write("FGUIPackages/Common/Common.xml", "<package/>");
    Image{{200, 100}, std::vector<std::uint32_t>(20000, ~0u)}.save(folder.path + "/FGUIPackages/Common/wide.png");
    Image{{50, 100}, std::vector<std::uint32_t>(5000, ~0u)}.save(folder.path + "/FGUIPackages/Common/high.png");
    App app({.assets = folder.path, .scene = ""});
    auto& sprite = ins<Scene>().create("icon").add<Sprite>();
    SetSpriteByFGUI(sprite, "Common", "wide", {1, 1}, {0, 0}, 50);
    EXPECT_EQ(sprite.size, (Vec2{1, 0.5f}));
    EXPECT_EQ(sprite.picture->perUnit, 50);
    SetSpriteByFGUI(sprite, "Common", "high", {1, 1});
    EXPECT_EQ(sprite.size, (Vec2{0.5f, 1}));
}

TEST(Looks, AnEffectPlaysOnWhileItIsAskedForAgain) {
    TestFolder folder;
    folder.Write("Effects/Rain.xml", "<object scale='2'/>");
    folder.Write("Effects/Snow.xml", "<object/>");
    App app({.assets = folder.path, .scene = ""});
    ui::Graph place;
    Ref<Object> rain = CreatEffect(place, "Effects/Rain");
    EXPECT_EQ(rain->scale, (Vec2{2, 2}));
    EXPECT_EQ(&CreatEffect(place, "Effects/Rain"), rain.get());
    EXPECT_EQ(CreatEffect(place, "Effects/Snow", {100, 100}).scale, (Vec2{100, 100}));
    EXPECT_FALSE(rain);
}

TEST(Looks, ThrownThingsEndWhereTheyShall) {
    auto way = GetCubicBeizerList({0, 0, 0}, {1, 2, 0}, {2, 0, 0}, 10);
    ASSERT_EQ(way.size(), 10u);
    EXPECT_EQ(way.back(), Vec3(2, 0, 0));
    EXPECT_NEAR(way[4].y, 1, 1e-6);
    EXPECT_TRUE(GetCubicBeizerList({}, {}, {}, 0).empty());
}

TEST(Rules, AnswersOfTheTables) {
    TestFolder folder;
    folder.Write("Table/Hero.csv", "ID^FirstShow\n^\n506001^2\n");
    folder.Write("Table/Items.csv", "ID^FirstShow\n^\n100001^1\n");
    folder.Write("Table/MapTitle.csv", "ID^leveltype\n^\n1^1;2\n2^2;3\n");
    App app({.assets = folder.path, .scene = ""});
    EXPECT_EQ(GetFirstShowTypeById(506001), ZavUroz::SeniorRewardShowType::Always);
    EXPECT_EQ(GetFirstShowTypeById(100001), ZavUroz::SeniorRewardShowType::Once);
    EXPECT_EQ(GetFirstShowTypeById(1000001), ZavUroz::SeniorRewardShowType::None);
    EXPECT_EQ(GetCurChapter(2), 1);
    EXPECT_EQ(GetCurChapter(3), 2);
    EXPECT_EQ(GetCurChapter(99), 2);
}
