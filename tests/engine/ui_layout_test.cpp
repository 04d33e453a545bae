#include "ui_fixture.h"

using namespace eng;

namespace {
struct Case {
    std::string about, item, path;  // the item is 400 × 300 unless it says otherwise
    Rect place;
};

Rect placeOf(ui::Node& node) { return {node.corner().x, node.corner().y, node.width, node.height}; }
}
namespace eng {
void PrintTo(const Rect& r, std::ostream* out) { *out << r.x << "," << r.y << " " << r.width << "×" << r.height; }
}

TEST(UiLayout, PlacesAndSizes) {
    const std::string open = R"(<component name="Main" size="400,300")";
    const Case cases[]{
        {"from the left and the top",
         open + R"(><graph name="a" at="40,30" size="50,60"/></component>)",
         "a",
         {40, 30, 50, 60}},
        {"from the right and the bottom",
         open + R"(><graph name="a" at="r40,b30" size="50,60"/></component>)",
         "a",
         {310, 210, 50, 60}},
        {"in the middle, moved",
         open + R"(><graph name="a" at="c,c-20" size="50,60"/></component>)",
         "a",
         {175, 100, 50, 60}},
        {"the parent's size, less some",
         open + R"(><graph name="a" at="c,10" size="-100,-0"/></component>)",
         "a",
         {50, 10, 300, 300}},
        {"an anchored node stands on its pivot",
         open + R"(><graph name="a" at="100,b10" size="40,20" pivot="0.5,1" anchored="yes"/></component>)",
         "a",
         {80, 270, 40, 20}},
        {"centred all the same",
         open + R"(><graph name="a" at="c,c" size="40,20" pivot="1,1" anchored="yes"/></component>)",
         "a",
         {180, 140, 40, 20}},
        {"as large as its children",
         R"(<component name="Main"><graph at="10,20" size="50,60"/><graph at="r5,c" size="80,10"/><graph size="-0,-0"/></component>)",
         "",
         {0, 0, 85, 80}},
        {"with room around them",
         R"(<component name="Main" pad="7,9"><graph at="10,20" size="50,60"/></component>)",
         "",
         {0, 0, 67, 89}},
        {"as its look says, but for its own words",
         R"(<look name="flat" size="60,10" at="5,5"/><look name="low" look="flat" at="5,b5"/>)" + open +
             R"(><graph name="a" look="low" size="70,10"/></component>)",
         "a",
         {5, 285, 70, 10}},
        {"a flow goes down, in the middle",
         open +
             R"( flow="down" gap="0,5"><graph size="100,40"/><graph show="no" size="1,1"/><graph name="a" size="60,10"/></component>)",
         "a",
         {170, 45, 60, 10}},
        {"a flow to the right, at the top",
         open +
             R"( flow="right" gap="6,0" pad="10,0"><graph size="100,40"/><graph name="a" at="0,0" size="60,10"/></component>)",
         "a",
         {116, 0, 60, 10}},
        {"a flow is as long as its children",
         R"(<component name="Main" flow="down" gap="0,5" pad="8,10"><graph size="100,40"/><graph size="60,10"/></component>)",
         "",
         {0, 0, 116, 75}},
        {"what is as large as a flow is its ground",
         R"(<component name="Main" size="100,auto" flow="down" pad="0,10"><group><graph name="a" at="0,b0" size="-0,5"/></group><graph size="60,40"/></component>)",
         "a",
         {0, 55, 100, 5}},
        {"as high as its content, but no higher than it may be",
         open +
             R"( flow="down"><component size="100,auto:30"><graph size="100,40"/></component><component name="a" size="100,auto:90"><graph size="100,40"/></component></component>)",
         "a",
         {150, 30, 100, 40}},
        {"sizes go from the outside in, through an automatic one",
         open + R"(><component name="a" size="-100,auto"><graph name="b" size="-20,30"/></component></component>)",
         "a/b",
         {0, 0, 280, 30}},
        {"a group fills its parent and does not count in paths",
         open + R"(><group><graph name="a" at="r0,b0" size="10,10"/></group></component>)",
         "a",
         {390, 290, 10, 10}},
        {"a copy keeps the item's size",
         open + R"(><component name="a" item="Cell"/></component><component name="Cell" size="33,44"/>)",
         "a",
         {0, 0, 33, 44}},
        {"unless it says otherwise",
         open + R"(><component name="a" item="Cell" size="9,-0"/></component><component name="Cell" size="33,44"/>)",
         "a",
         {0, 0, 9, 300}},
    };
    for (auto& one : cases) {
        UiFixture game(one.item);
        auto& main = game.show("Main");
        game.app.step();
        EXPECT_EQ(placeOf(main.get(one.path)), one.place) << one.about;
        EXPECT_EQ(logged(Level::Warning), std::vector<std::string>{}) << one.about;
    }
}

TEST(UiLayout, CodeMovesNodesUntilWhatTheyHangOnChanges) {
    UiFixture game(R"(<component name="Main" size="400,300">
        <graph name="right" at="r40,0" size="50,60"/>
        <component name="rows" flow="down" size="100,200"><graph name="a" size="10,20"/><graph name="b" size="10,20"/><graph name="c" size="10,20"/></component>
      </component>)");
    auto& main = game.show("Main");
    main.settle();
    auto &right = main.get("right"), &b = main.get("rows/b"), &c = main.get("rows/c");
    right.x = 7;
    b.x = 300;  // a claimed row slides away and stays there
    game.app.step();
    EXPECT_EQ(right.x, 7);
    EXPECT_EQ(b.x, 300);

    main.width = 500;
    main.get("rows/a").visible = false;
    game.app.step();
    EXPECT_EQ(right.x, 410);
    EXPECT_EQ(b.x, 300);
    EXPECT_EQ(b.y, 0);
    EXPECT_EQ(c.y, 20);
    EXPECT_EQ(c.toRoot({1, 1}), Vec2(46, 21));
    EXPECT_EQ(c.toNode({}, right), Vec2(45 - 410, 20));
}

TEST(UiLayout, TurnedAndScaledNodesKnowTheirWayToTheRoot) {
    UiFixture game(R"(<component name="Main" at="100,100" size="400,300">
        <component name="a" at="50,50" size="100,100" pivot="0.5,0.5" scale="2" turn="90"><graph name="b" at="10,20" size="5,5"/></component>
      </component>)");
    auto& main = game.show("Main");
    const Vec2 there = main.get("a/b").toRoot();
    EXPECT_NEAR(there.x, 100 + 100 + 60, .01);  // 30 above the middle is 60 right of it
    EXPECT_NEAR(there.y, 100 + 100 - 80, .01);
    const Vec2 back = main.get("a/b").fromRoot(there);
    EXPECT_NEAR(back.length(), 0, .01);
}

TEST(UiLayout, TheRootGrowsWhereThereIsRoom) {
    struct {
        Int2 screen;
        Vec2 size;
    } cases[]{{{1080, 1920}, {1080, 1920}},
              {{540, 960}, {1080, 1920}},
              {{540, 1200}, {1080, 2400}},
              {{1536, 2048}, {1440, 1920}}};
    for (auto& one : cases) {
        UiFixture game(R"(<component name="Main"/>)", one.screen);
        const auto& root = game.ui.root();
        EXPECT_NEAR(root.width, one.size.x, .01);
        EXPECT_NEAR(root.height, one.size.y, .01);
        const Vec2 corner = root.toScreen({root.width, 0});
        EXPECT_NEAR(corner.x, one.screen.x, .01);
        EXPECT_NEAR(corner.y, one.screen.y, .01);
    }
}

TEST(UiLayout, AnActorGrowsWithTheRoomAroundHim) {
    struct {
        Int2 screen;
        float scale;
    } cases[]{{{540, 960}, 1}, {{540, 1100}, 1.7f}, {{540, 1200}, 2}};  // his room: 400, 680 and 880 high
    for (auto& one : cases) {
        UiFixture game(
            R"(<component name="Main" size="1080,1920"><group size="-0,-1520"><graph name="a" at="c,b0" size="400,400" pivot="0.5,1" scale="fit:2"/></group></component>)",
            one.screen);
        auto& main = game.show("Main");
        main.width = game.ui.root().width, main.height = game.ui.root().height;
        game.app.step();
        auto& actor = main.get("a");
        EXPECT_FLOAT_EQ(actor.scaleX, one.scale);
        EXPECT_NEAR(actor.toRoot({0, 400}).y, main.height - 1520, .01) << "he stands on its ground";
        actor.height = 1000;
        game.app.step();
        EXPECT_EQ(actor.scaleX > 0, one.scale >= 1.7f) << "less than half of him would look lost";
    }
}

TEST(UiLayout, MistakesAreNamedWithFileAndLine) {
    UiFixture game(
        "\n<component name='Main' colur='#FFF'>\n<texd/><text name='t' text='A' fil='x' at='c10;4'/>\n<component "
        "item='None'/>\n"
        "<graph when='state=1'><on pag='1'/></graph></component>\n<component name='Loop'><component "
        "item='Loop'/></component>"
        "<component name='Play'><transition name='Open'><step node='gone' alpha='1'/></transition></component>");
    const auto mistakes = game.ui.check();
    auto has = [&](std::string_view text) {
        return std::ranges::any_of(mistakes, [&](auto& line) { return line.find(text) != line.npos; });
    };
    for (auto* text : {"T.xml:2: unknown word colur", "T.xml:3: unknown element texd", "T.xml:3: unknown word fil",
                       "T.xml:3: not understood: at", "T.xml:4: no such item", "T.xml:5: a page cannot change pag",
                       "T.xml:5: no pages around it are called state",
                       "T.xml:6: no such item, or one that contains itself", "T.xml:6: no node gone"})
        EXPECT_TRUE(has(text)) << text;
    EXPECT_EQ(mistakes.size(), 10u);

    game.write("Broken", "\n<component name='Main'>");
    EXPECT_TRUE(game.ui.loadPackage("Broken"));
    EXPECT_NE(game.ui.create("ui://Broken/Main"), nullptr);
    EXPECT_NE(logged(Level::Error).back().find("Broken.xml:2"), std::string::npos);
}

TEST(UiLayout, TheGamesOwnLayoutsAreWithoutMistakes) {
    App app({.scene = ""});
    for (auto& mistake : ins<ui::Ui>().check()) ADD_FAILURE() << mistake;
}

TEST(UiLayout, ASafeGroupLeavesOutWhatThePhoneCovers) {
    UiFixture game(
        R"(<component name="Main" size="1080,1920"><group size="-0,safe"><graph name="a" at="0,b10" size="9,9"/></group></component>)",
        {540, 960});
    auto& last = game.show("Main").get("a");
    ins<Device>().safeArea = {0, 20, 540, 900};  // 40 pixels at the top, 20 at the bottom
    game.app.step();
    EXPECT_EQ(last.toRoot().y, 1920 - 40 - 10 - 9);
}
