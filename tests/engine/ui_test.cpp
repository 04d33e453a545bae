#include "ui_fixture.h"

#include "engine/device/input.h"

#include <malloc.h>

using namespace eng;

namespace {
// Presses and lifts at two places of the root, a frame apart.
void drag(UiFixture& game, Vec2 from, Vec2 to) {
    auto& input = ins<Input>();
    auto& root = game.ui.root();
    input.press(root.toScreen(from));
    game.app.step();
    input.move(root.toScreen(to));
    game.app.step();
    input.release();
    game.app.step();
}
void tapAt(UiFixture& game, Vec2 at) { drag(game, at, at); }

struct TestWindow : ui::Window {
    int opened{}, hidden{};
    TestWindow() { name = "Test"; }
    bool load() override { return (content = ins<ui::Ui>().create("ui://T/Main")); }
    void playShow() override { opened++; }
    void onHidden() override { hidden++; }
};
}

TEST(Ui, ClicksRiseUnlessStopped) {
    UiFixture game(R"(<component name="Main" size="400,400">
        <component name="cell" size="200,200"><pic name="icon" size="100,100"/><button name="buy" at="0,100" size="200,100"/></component>
        <graph name="veil" at="200,0" size="200,200" touch="no"/>
      </component>)");
    auto& main = game.show("Main");
    std::string heard;
    main.click.add([&] { heard += "main "; });
    main.get("cell").click.add([&] { heard += "cell "; });
    main.get("cell/buy").click.add([&](ui::Touch& touch) {
        heard += "buy ";
        touch.stop();
    });
    auto after = [&](auto&& act) {
        heard.clear();
        act();
        return heard;
    };
    EXPECT_EQ(after([&] { tapAt(game, {50, 50}); }), "cell main ");
    EXPECT_EQ(after([&] { tapAt(game, {50, 150}); }), "buy ");
    EXPECT_EQ(after([&] { tapAt(game, {300, 50}); }), "main ");
    EXPECT_EQ(after([&] { main.get("cell/icon").fireClick(); }), "cell main ");
    // A press belongs to the node that it met.
    EXPECT_EQ(after([&] { drag(game, {50, 150}, {52, 50}); }), "");
    EXPECT_EQ(after([&] { drag(game, {10, 10}, {50, 90}); }), "cell main ");
    main.get("cell/buy").click.set([&] { main.get("cell").destroy(); });
    EXPECT_EQ(after([&] { tapAt(game, {50, 150}); }), "main ");
}

TEST(Ui, PagesChangeLooksAndGiveThemBack) {
    UiFixture game(R"(<component name="Main" size="400,400">
        <pages name="state" count="3"/><pages name="rich" count="2"/>
        <text name="t" text="A" colour="#FF0000" alpha="0.5"><on page="state=1,2" text="B" alpha="1"/><on page="rich=1" text="C"/></text>
        <graph name="only" when="state=1 rich=1"/>
        <component name="cell" item="Cell" set="state=1"/>
        <button name="tab" radio="state=2" size="10,10"/>
      </component>
      <component name="Cell"><pages name="state" count="2"/><graph name="lit" when="state=1"/><text name="title" text="own"/></component>)");
    auto& main = game.show("Main");
    auto& text = main.get<ui::Text>("t");
    main.set("state", 1);
    EXPECT_EQ(text.text, "B");
    EXPECT_EQ(text.alpha, 1);
    main.set("rich", true);
    EXPECT_EQ(text.text, "C");
    EXPECT_TRUE(main.get("only").shown());
    text.text = "by code";
    main.set("state", 2);  // no other values: code's stay
    EXPECT_EQ(text.text, "by code");
    EXPECT_FALSE(main.get("only").shown());
    main.set({{"rich", 0}, {"state", 0}});
    EXPECT_EQ(text.text, "A");
    EXPECT_EQ(text.alpha, .5f);

    EXPECT_TRUE(main.get("cell/lit").shown());  // by its own pages
    main.set("cell", "title");
    EXPECT_EQ(main.get<ui::Text>("cell/title").text, "title");
    main.get("tab").fireClick();
    EXPECT_EQ(main.pages("state").page(), 2);
    main.pages("state").set(7);
    EXPECT_EQ(main.pages("state").page(), 2);
    EXPECT_EQ(logged(Level::Warning).size(), 1u);

    // As a list does before it uses an item again.
    auto& cell = main.get<ui::Component>("cell");
    cell.set("state", 0);
    cell.get("lit").x = 40;
    cell.get("lit").click.add([] {});
    cell.get("title").destroy();
    cell.reset();
    EXPECT_EQ(cell.pages("state").page(), 1);
    EXPECT_EQ(cell.get("lit").x, 0);
    EXPECT_TRUE(cell.get("lit").click.empty());
    EXPECT_EQ(cell.get<ui::Text>("title").text, "own");
}

TEST(Ui, ATransitionPlayedAgainFirstEnds) {
    UiFixture game(R"(<component name="Main" size="400,400">
        <transition name="Open"><step node="a" alpha="0>1" x="-100>0" time="0.5" ease="Linear"/><step node="a" turn="30" start="0.3"/></transition>
        <graph name="a" at="c,0" size="100,100"/>
      </component>)");
    auto& main = game.show("Main");
    game.app.step();
    auto& open = main.transition("Open");
    auto& a = main.get("a");
    std::string heard;
    open.play([&] { heard += "first "; });
    EXPECT_EQ(a.alpha, 0);
    EXPECT_EQ(a.x, 50);
    game.app.step(.25f);
    EXPECT_NEAR(a.alpha, .5f, .01f);
    EXPECT_NEAR(a.x, 100, 1);
    open.play([&] { heard += "second "; });
    EXPECT_EQ(heard, "first ");
    EXPECT_EQ(a.turn, 30);
    for (int i = 0; i < 4; i++) game.app.step(.2f);
    EXPECT_EQ(heard, "first second ");
    EXPECT_FALSE(open.playing());
    EXPECT_EQ(a.alpha, 1);
    EXPECT_NEAR(a.x, 150, .01f);
    open.play([&] { heard += "never"; });
    open.stop();
    EXPECT_EQ(a.alpha, 1);
    EXPECT_EQ(heard, "first second ");
    main.transition("None").play([&] { heard += "at once"; });
    EXPECT_EQ(heard, "first second at once");
}

TEST(Ui, WhoIsMovedAwayAgainSetsOutFromTheSamePlace) {
    UiFixture game(R"(<component name="Main" size="400,400">
        <transition name="Go"><step node="a" x="0>40" y="10>-30" time="0.2"/></transition>
        <graph name="a" at="c,60" size="100,100"/>
      </component>)");
    auto& main = game.show("Main");
    game.app.step();
    auto& a = main.get("a");
    for (int time = 0; time < 3; time++) {
        main.transition("Go").play();
        EXPECT_NEAR(a.x, 150, .01f);
        EXPECT_NEAR(a.y, 70, .01f);
        game.app.step(.3f);
        EXPECT_NEAR(a.x, 190, .01f);
        EXPECT_NEAR(a.y, 30, .01f);
    }
    a.x = 20;  // somebody puts it elsewhere
    main.transition("Go").play();
    EXPECT_EQ(a.x, 20);
    main.width = 600;  // and then the layout does
    game.app.step(.1f);
    game.app.step(.2f);
    EXPECT_NEAR(a.x, 290, .01f);
}

TEST(Ui, WhoGrowsAndIsSqueezedLaterBeginsSmall) {
    UiFixture game(R"(<component name="Main" size="400,400">
        <transition name="Open">
          <step node="a" scale="0.2>1" time="0.4" ease="Linear"/><step node="a" start="0.4" scaley="1>0.5" time="0.4" ease="Linear"/>
        </transition>
        <graph name="a" size="100,100"/>
      </component>)");
    auto& main = game.show("Main");
    auto& a = main.get("a");
    main.transition("Open").play();
    EXPECT_NEAR(a.scaleX, .2f, .01f);
    EXPECT_NEAR(a.scaleY, .2f, .01f);
    game.app.step(.6f);
    EXPECT_NEAR(a.scaleX, 1, .01f);
    EXPECT_NEAR(a.scaleY, .75f, .01f);
}

TEST(Ui, AWindowClosesInsideItsOwnHandler) {
    UiFixture game(
        R"(<component name="Main"><graph name="mask" size="-0,-0" close="yes"/><button name="end" at="c,c" size="200,100"/></component>)");
    const auto before = alive();
    auto* window = new TestWindow;
    const Ref<TestWindow> ref(window);
    window->show();
    window->show();
    EXPECT_EQ(window->opened, 1);
    EXPECT_EQ(window->content->width, 1080);
    game.app.step();
    EXPECT_EQ(game.ui.root().touched({5, 5}), &window->get("mask"));

    tapAt(game, {5, 5});
    EXPECT_FALSE(window->shown());
    EXPECT_EQ(window->hidden, 1);
    EXPECT_EQ(game.ui.root().touched({5, 5}), nullptr);

    bool cleaned = false;
    window->show();
    window->tasks.start([](bool& cleaned) -> Task<> {
        Defer end{[&] { cleaned = true; }};
        co_await until([] { return false; });
    }(cleaned));
    window->get("end").click.add([&] { window->destroy(); });
    game.app.step();
    tap("Test/end");
    game.app.step();
    EXPECT_TRUE(cleaned);
    EXPECT_FALSE(ref);
    EXPECT_EQ(alive(), before);
}

TEST(Ui, WhoKnocksTwiceAtAWindowBuysNothingBelowIt) {
    UiFixture game(R"(<component name="Main"><button name="anywhere" size="-0,-0"/></component>
        <button name="Buy" size="1080,1920"/>)");
    int bought = 0;
    game.show("Buy").click.add([&] { bought++; });
    auto* dialog = new TestWindow;
    dialog->show();
    dialog->get("anywhere").closes = true;  // a shade
    game.app.step();
    tapAt(game, {500, 900});
    EXPECT_FALSE(dialog->shown());
    tapAt(game, {520, 880});
    EXPECT_EQ(bought, 0);
    for (int i = 0; i < 30; i++) game.app.step();
    auto* window = new TestWindow;
    window->show();
    window->get("anywhere").click.add([&] { window->hide(); });
    game.app.step();
    tapAt(game, {500, 900});
    EXPECT_FALSE(window->shown());
    tapAt(game, {520, 880});
    EXPECT_EQ(bought, 0);
    tapAt(game, {500, 1500});  // somewhere else he means it
    EXPECT_EQ(bought, 1);
    for (int i = 0; i < 30; i++) game.app.step();
    tapAt(game, {500, 900});
    EXPECT_EQ(bought, 2);
}

TEST(Ui, WhoKnocksTwiceBuysNothingInTheWindowThatHasOpened) {
    UiFixture game(R"(<component name="Main"><button name="anywhere" size="-0,-0"/></component>)");
    const std::array windows{new TestWindow, new TestWindow};
    std::array taps{0, 0};
    windows[0]->show();
    windows[0]->get("anywhere").click.add([&] {
        if (++taps[0] == 2) windows[1]->show();
    });
    game.app.step();
    for (int i = 0; i < 2; i++) tapAt(game, {500, 900});  // it is still the same window: he means both
    EXPECT_EQ(taps[0], 2);
    EXPECT_TRUE(windows[1]->shown());
    windows[1]->get("anywhere").click.add([&] { taps[1]++; });
    tapAt(game, {520, 880});
    EXPECT_EQ(taps[1], 0);
    tapAt(game, {500, 1500});
    EXPECT_EQ(taps[1], 1);
    tapAt(game, {500, 1500});
    EXPECT_EQ(taps[1], 2);
}

TEST(Ui, WhoKnocksTwiceAtAWayBackGoesBackTwiceButNotOn) {
    UiFixture game(R"(<component name="Main"><button name="back" at="40,b40" size="136,136" close="yes"/></component>
        <button name="Shop" size="1080,1920"/>)");
    int visits = 0;
    game.show("Shop").click.add([&] { visits++; });
    const std::array windows{new TestWindow, new TestWindow};
    for (auto* window : windows) window->show();
    game.app.step();
    tapAt(game, {108, 1812});
    EXPECT_TRUE(windows[0]->shown());
    tapAt(game, {108, 1812});
    EXPECT_FALSE(windows[0]->shown());
    tapAt(game, {108, 1812});
    EXPECT_EQ(visits, 0);
}

TEST(Ui, OnlyTheHoleInADarkScreenIsLitAndTouched) {
    UiFixture game(
        R"(<component name="Main"><button name="buy" at="100,200" size="300,100" fill="#00FF00,#00FF00" edge="#00000000"/></component>
        <component name="Dark" size="-0,-0" opaque="no"><graph name="dark" size="-0,-0" fill="#000000" hole="light"/>
            <component name="light" opaque="no" at="100,200" size="300,100"/></component>)");
    auto* window = new TestWindow;
    window->show();
    game.show("Dark");
    game.app.step();
    const auto picture = screenshot({1080, 1920});
    const auto at = [&](int x, int y) { return picture.argb[y * 1080 + x] & 0xFFFFFF; };
    EXPECT_EQ(at(130, 250), 0x00FF00u);
    for (auto [x, y] : {std::pair{95, 250}, {100, 200}, {95, 195}, {405, 305}, {60, 160}, {1070, 10}, {250, 1900}})
        EXPECT_EQ(at(x, y), 0u);
    const auto& root = game.ui.root();
    EXPECT_TRUE(root.touched(root.toScreen({130, 250}))->inside(window->get("buy")));
    EXPECT_EQ(root.touched(root.toScreen({95, 250}))->name, "dark");
}

TEST(Ui, APressedButtonSinksAndAPressedShadeStillCoversTheScreen) {
    UiFixture game(R"(<button name="Shade" size="-0,-0" fill="#00FF00"><group/></button>
        <button name="Key" size="400,400" fill="#00FF00"><group/></button>)");
    for (const auto& [item, isCovered] : {std::pair{"Shade", true}, {"Key", false}}) {
        auto& button = game.show(item);
        game.app.step();
        ins<Input>().press(game.ui.root().toScreen({200, 200}));
        game.app.step();
        EXPECT_EQ((screenshot({1080, 1920}).argb[5 * 1080 + 5] & 0xFFFFFF) != 0, isCovered) << item;
        ins<Input>().release();
        button.destroy();
        game.app.step();
    }
}

TEST(Ui, HundredsOfOpeningsLeaveNothing) {
    App app({.assets = "tests/engine/windows", .scene = ""});
    struct Mail : ui::Window {
        bool load() override {
            return ins<ui::Ui>().loadPackage("MailWin") && (content = ins<ui::Ui>().create("ui://MailWin/Main"));
        }
        ~Mail() override { ins<ui::Ui>().removePackage("MailWin"); }
        void playShow() override { content->transition("Open").play(); }
    };
    const auto open = [&](int times) {
        for (int i = 0; i < times; i++) {
            auto* window = new Mail;
            window->show();
            app.step();
            screenshot();
            window->destroy();
            app.step();
        }
        return std::pair{alive(), mallinfo2().uordblks};
    };
    const auto first = open(100), last = open(200);  // until then what is kept for the next ones still grows
    EXPECT_EQ(last.first, first.first);
    EXPECT_LT(last.second, first.second + 10'000);
    EXPECT_EQ(logged(Level::Warning).size() + logged(Level::Error).size(), 0u);
}

TEST(Ui, AGraphHostsAnObjectAndTakesItAlong) {
    UiFixture game(R"(<component name="Main" size="400,400"><graph name="a" at="50,100"/></component>)");
    auto& graph = game.show("Main").get<ui::Graph>("a");
    auto& object = ins<Scene>().create("slug");
    auto& sprite = object.add<Sprite>();
    sprite.picture = load<Picture>("slug");
    sprite.size = {40, 20};
    object.at = {20, 10};
    graph.host(object);
    const Ref<Object> ref(object);
    game.app.step();
    const auto seen = [&] { return screenshot({1080, 1920}).argb[90 * 1080 + 70] & 0xFFFFFF; };
    EXPECT_NE(seen(), 0u);  // y goes up from the node's corner
    graph.parent()->destroy();
    EXPECT_FALSE(ref);
    game.app.step();
    EXPECT_EQ(seen(), 0u);
}

TEST(Ui, AMissingChildIsLoggedOnceAndReplaced) {
    UiFixture game(R"(<component name="Main"/>)");
    auto& main = game.show("Main");
    EXPECT_EQ(main.find("a/b"), nullptr);
    main.get<ui::Text>("a/b").text = "x";
    main.get<ui::Component>("a/b").set({{"title", "x"}, {"", 1}});
    main.pages("a/b").set(3);
    main.transition("a/b").play();
    const auto before = alive();
    main.get<ui::Text>("a/b").text = "y";
    main.set("a/b", 1);
    main.pages("a/b").set(4);
    EXPECT_EQ(alive(), before) << "asked for in every frame it must not pile up";
    EXPECT_EQ(logged(Level::Error).size(), 2u);
}
