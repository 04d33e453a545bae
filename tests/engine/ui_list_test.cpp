#include "engine/device/input.h"
#include "engine/play/test.h"
#include "engine/ui/ui.h"

#include <gtest/gtest.h>

using namespace eng;

// One item of the test package on the screen, where 1 pixel is 1 UI unit.
struct Lists : testing::Test {
    App app{{.width = 1080, .height = 1920, .assets = "tests/engine/res", .scene = ""}};
    ui::Component* window{};

    ui::Component& open(std::string_view item) {
        ins<ui::Ui>().loadPackage("Lists");
        window = ins<ui::Ui>().create(fill("ui://Lists/{0}", std::string(item)));
        ins<ui::Ui>().root().add(*window);
        app.step();
        return *window;
    }
    void drag(Vec2 from, Vec2 to, int frames = 12) {
        auto& input = ins<Input>();
        auto pixel = [](Vec2 p) { return ins<ui::Ui>().root().toScreen(p); };
        input.press(pixel(from));
        app.step();
        for (int i = 1; i <= frames; i++) {
            input.move(pixel(from + (to - from) * (static_cast<float>(i) / static_cast<float>(frames))));
            app.step();
        }
        input.release();
        app.step();
    }
    void tap(Vec2 at) { drag(at, at, 0); }
    void run(float seconds) {
        for (float end = seconds; end > 0; end -= 1 / 60.f) app.step();
    }
    std::string title(ui::List& list, int index) {
        auto* item = list.item(index);
        return item ? item->get<ui::Text>("title").text : "none";
    }
};

static void fillRow(ui::Component& row, int number) { row.set("title", fill("Row {0}", number)); }

TEST_F(Lists, anItemThatIsUsedAgainIsAsNew) {
    auto& list = open("Rows").get<ui::List>("list");
    int bought = 0;
    list.setItems(std::vector{7, 8, 9}, [&](ui::Component& row, int number) {
        fillRow(row, number);
        if (number != 8) return;
        row.set("lock", 1);
        row.x = 300;
        row.alpha = .5f;
        row.click.add([&] { bought++; });
        row.get("title").visible = false;
    });
    app.step();
    auto* used = list.item(1);
    used->fireClick();
    EXPECT_EQ(bought, 1);

    list.setCount(0);
    list.setItems(std::vector{1, 2, 3}, fillRow);
    app.step();
    for (int i = 0; i < 3; i++) {
        auto& row = *list.item(i);
        EXPECT_EQ(title(list, i), fill("Row {0}", i + 1));
        EXPECT_EQ(row.pages("lock").page(), 0);
        EXPECT_TRUE(row.get("title").visible);
        EXPECT_EQ(row.alpha, 1);
        EXPECT_EQ(row.x, 0);
        EXPECT_EQ(row.y, static_cast<float>(i) * 110);
        row.fireClick();
    }
    EXPECT_EQ(bought, 1);
    EXPECT_TRUE(used->parent() == &list) << "it was not used again";
}

TEST_F(Lists, aClickNeverReachesTheRowThatTookTheItemOver) {
    auto& list = open("Rows").get<ui::List>("list");
    std::string clicks;
    std::function<void(std::vector<std::string>)> show = [&](std::vector<std::string> names) {
        list.setItems(names, [&, names](ui::Component& row, const std::string& name) {
            row.click.add([&, name] { clicks += name + " "; });
            row.get("buy").click.add([&, names] { show({names.begin() + 1, names.end()}); });
        });
    };
    show({"Rose", "Thistle", "Nettle"});
    list.itemClick.add([&](int index) { clicks += std::to_string(index) + " "; });
    app.step();
    list.item(0)->get("buy").fireClick();
    EXPECT_EQ(list.itemCount(), 2);
    EXPECT_EQ(clicks, "");
    list.item(1)->fireClick();
    EXPECT_EQ(clicks, "Nettle 1 ");
}

TEST_F(Lists, aVirtualListHasOnlyWhatIsInSight) {
    auto& list = open("Many").get<ui::List>("list");
    int drawn = 0;
    list.setCount(10'000, [&](ui::Component& row, int index) {
        fillRow(row, index);
        drawn++;
    });
    app.step();
    EXPECT_LT(list.count(), 14);
    EXPECT_EQ(title(list, 9), "Row 9");
    EXPECT_EQ(list.item(100), nullptr);
    EXPECT_EQ(list.scroll->content().y, 10'000 * 110 - 10);

    list.show(5000, false, true);
    app.step();
    EXPECT_EQ(title(list, 5000), "Row 5000");
    EXPECT_EQ(list.item(5000)->toNode({}, *window).y, 0);
    EXPECT_EQ(list.item(0), nullptr);
    drawn = 0;
    list.redraw();
    app.step();
    EXPECT_EQ(drawn, list.count());
    EXPECT_EQ(title(list, 5000), "Row 5000");
    drawn = 0;
    drag({500, 900}, {500, 700});
    run(2);
    float at = list.scroll->at().y;
    EXPECT_GT(at, 5000 * 110 + 150);
    EXPECT_LT(drawn, static_cast<int>((at - 5000 * 110) / 110) + 3) << "rows that stayed in sight were drawn again";

    list.show(9999, true);
    run(1);
    EXPECT_TRUE(list.scroll->atEnd());
    EXPECT_EQ(title(list, 9999), "Row 9999");
    list.setCount(3, fillRow);
    app.step();
    EXPECT_EQ(list.count(), 3);
    EXPECT_EQ(list.scroll->at().y, 0);
}

TEST_F(Lists, virtualItemsMayDifferInSize) {
    auto& list = open("Many").get<ui::List>("list");
    list.itemSize = [](int index) { return Vec2{900, index % 10 == 0 ? 300.f : 100.f}; };
    list.setCount(10'000, fillRow);
    list.show(4321, false, true);
    app.step();
    auto* row = list.item(4321);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->y, 4321 * 110 + 433 * 200);
    list.show(4330, false, true);
    app.step();
    EXPECT_EQ(list.item(4330)->height, 300);
    EXPECT_EQ(list.item(4331)->y - list.item(4330)->y, 310);
}

TEST_F(Lists, aGridBreaksAndCentresItsLines) {
    auto& list = open("Grid").get<ui::List>("list");
    const float heights[] = {200, 350, 100, 200, 200, 120};
    list.setCount(6, [&](ui::Component& cell, int index) { cell.height = heights[index]; });
    app.step();
    const Vec2 places[] = {{70, 0}, {290, 0}, {510, 0}, {730, 0}, {290, 360}, {510, 360}};
    for (int i = 0; i < 6; i++) EXPECT_EQ((Vec2{list.item(i)->x, list.item(i)->y}), places[i]) << i;
    list.item(1)->visible = false;
    app.step();
    EXPECT_EQ((Vec2{list.item(4)->x, list.item(4)->y}), (Vec2{730, 0}));
    EXPECT_EQ((Vec2{list.item(5)->x, list.item(5)->y}), (Vec2{400, 210}));
}

TEST_F(Lists, snapsToPagesAndItems) {
    open("Pager");
    auto& pages = window->get<ui::List>("pages");
    auto& items = window->get<ui::List>("items");
    pages.setCount(20);
    items.setCount(30);
    app.step();
    drag({800, 200}, {500, 200}, 6);
    run(1);
    EXPECT_EQ(pages.scroll->at().x, 1000) << "a flick turns one page";
    EXPECT_EQ(pages.scroll->page(), 1);
    drag({500, 200}, {650, 200}, 60);
    run(1);
    EXPECT_EQ(pages.scroll->page(), 1) << "a slow short drag turns none";
    EXPECT_FALSE(pages.scroll->isLed());
    pages.scroll->setPage(3, true);
    run(1);
    EXPECT_EQ(pages.scroll->at().x, 3000);
    EXPECT_TRUE(pages.scroll->isLed());

    drag({800, 700}, {400, 700}, 8);
    run(4);
    float at = items.scroll->at().x;
    EXPECT_GT(at, 500);
    EXPECT_NEAR(std::remainder(at, 220), 0, .01);
}

TEST_F(Lists, eachScrollTakesItsOwnWay) {
    auto& page = open("Shop").get<ui::Component>("page");
    auto& offers = page.get<ui::List>("offers");
    page.get<ui::List>("daily").setCount(5, fillRow);
    auto& rest = page.get<ui::List>("rest");
    rest.setCount(1000, fillRow);
    app.step();
    EXPECT_EQ(rest.height, 1000 * 110 - 10);
    EXPECT_LT(rest.count(), 8);

    drag({800, 100}, {400, 130}, 30);
    run(3);
    EXPECT_GT(offers.scroll->at().x, 300);
    EXPECT_EQ(page.scroll->at().y, 0);

    drag({500, 900}, {500, 100}, 60);  // begins on the second list, and moves all
    run(3);
    EXPECT_GT(page.scroll->at().y, 700);
    EXPECT_NE(title(rest, 5), "none");

    rest.show(700, false, true);
    app.step();
    EXPECT_EQ(title(rest, 700), "Row 700");
    EXPECT_EQ(rest.item(700)->toNode({}, page).y, 0);
    EXPECT_LT(rest.count(), 14);
}

TEST_F(Lists, aTapOnAGlidingListOnlyStopsIt) {
    auto& list = open("Rows").get<ui::List>("list");
    int clicks = 0;
    list.itemClick.add([&] { clicks++; });
    list.setCount(100);
    app.step();
    drag({500, 900}, {500, 300}, 5);
    run(.1f);
    float before = list.scroll->at().y;
    tap({500, 500});
    run(1);
    EXPECT_NEAR(list.scroll->at().y, before, 60);
    EXPECT_EQ(clicks, 0);
    tap({500, 500});
    EXPECT_EQ(clicks, 1);

    drag({500, 900}, {500, 300}, 5);
    run(2.3f);
    tap({500, 500});
    EXPECT_EQ(clicks, 2) << "nobody sees the last units that it still glides";
}

TEST_F(Lists, whoSwipesRightAfterATapMeansIt) {
    auto& list = open("Rows").get<ui::List>("list");
    int taps = 0;
    list.setCount(1000, [&](ui::Component& row, int number) {
        fillRow(row, number);
        row.click.set([&] {
            taps++;
            ins<ui::Ui>().dropEcho();
        });
    });
    app.step();
    for (int i = 0; i < 2; i++) tap({500, 500});
    EXPECT_EQ(list.scroll->at().y, 0);
    drag({500, 500}, {500, 300}, 5);
    EXPECT_GT(list.scroll->at().y, 100);
    EXPECT_EQ(taps, 1);
}

TEST_F(Lists, aFingerStopsAllThatGlidesUnderIt) {
    auto& page = open("Shop").get<ui::Component>("page");
    auto& offers = page.get<ui::List>("offers");
    page.get<ui::List>("rest").setCount(1000, fillRow);
    app.step();
    drag({800, 100}, {400, 100}, 4);
    page.scroll->moveTo({0, 100}, true);
    app.step();
    Vec2 finger{500, 60};
    ins<Input>().press(ins<ui::Ui>().root().toScreen(finger));
    run(.1f);
    float row = offers.scroll->at().x, at = page.scroll->at().y;
    run(1);
    EXPECT_EQ(offers.scroll->at().x, row);
    EXPECT_EQ(page.scroll->at().y, at);
    ins<Input>().release();
    run(1);
    drag({800, 100}, {700, 100}, 60);
    EXPECT_NEAR(offers.scroll->at().x, row + 90, 15) << "it still hung on the finger before";
}

TEST_F(Lists, nothingIsLeftBehind) {
    auto& list = open("Many").get<ui::List>("list");
    std::size_t before = 0;
    for (int i = 0; i < 20; i++) {
        list.setCount(i % 2 ? 3 : 1000, fillRow);
        list.show(900);
        app.step();
        if (i == 3) before = alive();
    }
    EXPECT_EQ(alive(), before);
    window->destroy();
    app.step();
    EXPECT_LT(alive(), before);
}
