#include "engine/play/legible.h"
#include "ui_fixture.h"

using namespace eng;

// What stands in a room of its own size.
TEST(UiText, ALongTextBreaksThenShrinksAndStaysReadable) {
    const UiFixture game(R"(<component name="Main" size="1080,1920">
        <text name="line" size="400,120" font="50" fit="shrink"/>
        <text name="low" size="400,60" font="50" fit="shrink"/>
        <text name="sentence" size="400,120" font="40"/>
        <component name="cell" scale="0.5"><text name="line" size="400,60" font="30" fit="shrink"/></component>
    </component>)");
    auto& main = game.show("Main");
    const struct {
        const char *path, *text;
        std::size_t lines;
        float least, most;  // size of the letters on the screen
    } cases[] = {
        {"line", "Short", 1, 50, 50},
        {"line", "A little too long", 1, 40, 50},
        {"line", "Far too long for a single line", 2, 40, 50},
        {"low", "Far too long for a single line", 1, 27, 29},
        {"low", "This is so very long that it cannot be read in this room any more, and yet it is tried", 0, 22, 22},
        {"sentence", "Two lines have enough room here", 2, 40, 40},
        {"sentence", "Five lines of it would not stand in this place, which is why all of them shrink", 0, 22, 36},
        {"sentence", "Incomprehensibilities", 1, 30, 39},
        {"cell/line", "Small", 1, 22, 22},
    };
    for (auto& [path, text, lines, least, most] : cases) {
        auto& node = main.get<ui::Text>(path);
        node.text = text;
        const auto set = node.lettering();
        EXPECT_GE(set.size, least - .01f) << text;
        EXPECT_LE(set.size, most + .01f) << text;
        if (lines) EXPECT_NEAR(set.place.height, set.size * 1.18f * float(lines) / node.toTop().scale(), 1) << text;
    }
}

TEST(UiText, WhatCannotBeReadIsNamed) {
    const UiFixture game(R"(<component name="Main" size="1080,1920">
        <text name="good" at="0,0" size="400,60" text="All is well"/>
        <text name="key" at="0,100" size="900,60" text="Shop_Title"/>
        <text name="gap" at="0,200" size="900,60" text="{0} left"/>
        <text name="high" at="0,300" size="300,40" font="40" text="There is a story to be told here, and nobody will ever hear the end of it"/>
        <text name="far" at="980,500" size="auto,auto" text="Over the edge"/>
        <component name="card" at="0,600" size="200,100" fill="#FFFFFF"><text name="title" size="auto,auto" text="Wider than its card"/></component>
        <component name="window" at="0,750" size="200,100" clip="yes"><text name="title" at="0,90" size="auto,auto" text="Cut"/></component>
        <component name="scrolls" at="0,900" size="200,100" scroll="y" clip="yes"><text name="title" at="0,290" size="auto,auto" text="Below"/></component>
        <text name="one" at="0,1100" size="auto,auto" text="One on"/><text name="other" at="60,1100" size="auto,auto" text="another"/>
        <text name="below" at="0,1200" size="auto,auto" text="Covered"/><graph at="0,1200" size="400,60" fill="#000000"/>
        <text name="above" at="0,1200" size="auto,auto" text="Cover"/>
        <text name="emoji" at="1000,1400" size="auto,auto" font="200" text="🌿🌿"/>
    </component>)");
    auto& main = game.show("Main");
    main.settle();
    std::string places;
    for (auto& line : illegible(main, "W")) places += line.substr(6, line.find(':', 6) - 6) + '\n';
    EXPECT_EQ(places, "W/card/title reaches out of card\n"
                      "W/far outside the screen\n"
                      "W/gap is no text for players\n"
                      "W/high higher than its room\n"
                      "W/key is no text for players\n"
                      "W/other runs into W/one \"One on\"\n"
                      "W/window/title cut off by window\n");
}
