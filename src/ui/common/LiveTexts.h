#pragma once

#include "engine/ui/ui.h"

// Texts that keep themselves true for as long as they are on the screen, or until their row shows something else.
namespace ZavUroz {

// The time that is left, by the server's clock.
//
//   CountDown(view->panel->get("text_time"), {.Left = Until(sale.End), .Over = [this] { Close(); }});
struct Countdown {
    std::function<std::int64_t()> Left;                // seconds
    std::function<std::string(std::int64_t)> Words{};  // for them; without it 01:02:05, or 2d3h. None: it hides
    std::function<void()> Over{};                      // once, when they have run out
};
void CountDown(eng::ui::Node& text, Countdown);
std::function<std::int64_t()> Until(std::int64_t end);               // Unix seconds
std::function<std::string(std::int64_t)> Told(std::string textKey);  // in a sentence: "New tasks in {0}"

// What something costs, in a Common/Price: its picture, and the number, which is red while the player has too few.
enum class PriceStyle { Price, HeldOfPrice, Tag };  // 100, 40/100, 100 on goods: a tap there only asks
void ShowPrice(eng::ui::Component& price, int item, int count, PriceStyle = PriceStyle::Price);
void RedWhileShort(eng::ui::Text& number, int item, int count);  // only the colour

void KeepTrue(eng::ui::Node&, std::function<void()> renew);  // any other: now, and in each frame in which it is seen

}
