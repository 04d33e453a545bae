#pragma once

#include "engine/draw/draw.h"

namespace eng {
Image screenshot(Int2 pixels = {540, 960});  // scene and UI, as a window would show them now
std::vector<std::string> logged(Level);      // lines since the App began; a test fails on unexpected errors
std::size_t alive();  // objects, nodes, tasks, tweens, subscriptions: equal before and after = nothing leaks
void tap(std::string_view path);  // window and way to the node, "Mail/ActMain/btn_receive": through Input, so it fails
                                  // when something covers it
}
