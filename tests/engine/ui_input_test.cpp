#include "engine/device/input.h"
#include "engine/play/test.h"
#include "engine/ui/ui.h"

#include <gtest/gtest.h>

using namespace eng;

TEST(TextInput, takesWhatThePlayerWrites) {
    App app({.width = 1080, .height = 1920, .assets = "tests/engine/res", .scene = ""});
    auto& ui = ins<ui::Ui>();
    ui.loadPackage("Lists");
    auto& form = *ui.create("ui://Lists/Form");
    ui.root().add(form);
    auto& name = form.get<ui::TextInput>("name");
    auto& letter = form.get<ui::TextInput>("letter");
    int changes = 0;
    name.changed.add([&] { changes++; });
    auto& input = ins<Input>();
    auto tapAt = [&](ui::Node& node, float x) {
        app.step();
        input.press(ui.root().toScreen(node.toRoot({x, 20})));
        input.release();
        app.step();
    };
    auto type = [&](std::string_view letters) {
        input.type(letters);
        app.step();
    };

    type("nobody listens");
    EXPECT_EQ(name.text, "");
    tapAt(name, 100);
    EXPECT_TRUE(input.writing());
    type("Rosé🌹");
    EXPECT_EQ(name.text, "Rosé🌹");
    type("\b\b");
    EXPECT_EQ(name.text, "Ros");
    EXPECT_EQ(changes, 2);
    type("12345🌹6");  // 10 units at most; the flower takes two
    EXPECT_EQ(name.text, "Ros12345🌹");

    tapAt(name, 5);
    type("\b>");
    EXPECT_EQ(name.text, "Ros12345🌹") << "it is full";
    type("\n");
    EXPECT_FALSE(name.writing());
    EXPECT_FALSE(input.writing());

    letter.text = "one\ntwo three";
    tapAt(letter, 5);
    type(">\n");
    EXPECT_EQ(letter.text, ">\none\ntwo three");
    type("\b\b");
    input.key("Right", true);
    app.step();
    type("!");
    EXPECT_EQ(letter.text, "o!ne\ntwo three");
    for (const char* key : {"End", "Delete", "Home", "Delete"}) {  // there is nothing behind the end
        input.key(key, true);
        app.step();
    }
    EXPECT_EQ(letter.text, "!ne\ntwo three");
    const float top = letter.lettering().place.y;
    letter.text = std::string(30, '\n') + "the end";
    screenshot();
    const auto seen = letter.lettering().place;
    EXPECT_EQ(top, 0);
    EXPECT_FLOAT_EQ(seen.y + seen.height, letter.height) << "a long letter shows its end";
    form.destroy();
    app.step();
    EXPECT_FALSE(input.writing());
}
