#pragma once

#include "engine/ui/ui.h"
#include "meta/tasks/Define.h"

// Baskets of rewards that stand along a bar: Common/Basket, and Common/Knob for the places where they can be had.
namespace ZavUroz {

void FillBasket(eng::ui::Component& basket, TaskDefine::TaskBoxState, float part);  // of the list, which is the bar
void FillKnob(eng::ui::Component& knob, int number, bool isReached, float part);

// What is in one of them, in a Common/Gifts that lies over the window.
void ShowGifts(eng::ui::Window&, eng::ui::Component& bubble, eng::ui::Node& basket, int drop, bool isTaken);

}
