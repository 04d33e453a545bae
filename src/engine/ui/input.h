#pragma once

#include "engine/app.h"
#include "engine/ui/node.h"

namespace eng::ui {
// A text that the player writes. A tap puts the cursor there and brings up the keyboard.
class TextInput : public Text {
public:
    std::string prompt;  // seen while it is empty
    int maxLength{};     // in UTF-16 units, 0 = any
    Signal<> changed;    // by the player

    void write(std::string_view typed);  // at the cursor; '\b' takes the letter before it away
    bool writing() const;                // it has the keyboard
    int length() const;                  // counted as maxLength is

    // From here on: for the toolkit's own classes.
    bool read(std::string_view word, std::string_view value) override;
    void reset() override;
    void draw(Painter&) override;
    bool hears() const override { return true; }
    void clicked(Touch&) override;
    void moveCursor(int letters);
    void takeNext();  // the letter behind the cursor

protected:
    bool yields() const override { return false; }  // it stands still while it is written

private:
    struct Row {
        std::size_t begin{}, end{};  // bytes of the text
        Vec2 at;
        float scale{1};
    };
    std::vector<Row> rows() const;
    TextStyle style() const { return {font, fontSize, colour, bottom}; }

    std::size_t cursor_{};  // bytes before it
};

// Brings what the player types to the text that was touched last. ins<Keyboard>()
class Keyboard : public EngineModule {
public:
    Ref<TextInput> into;

    void uiInput() override;
};
}
