#include "engine/test.h"

#include "engine/input.h"
#include "engine/log.h"
#include "engine/stage.h"
#include "engine/ui_root.h"

namespace eng {
Image screenshot(Int2 pixels) { return ins<Stage>().picture(pixels); }
std::vector<std::string> logged(Level level) { return App::logBook()->lines(level); }
std::size_t alive() { return App::current().alive(); }

void tap(std::string_view path) {
    auto& root = ins<ui::Ui>().root();
    auto* node = root.find(path);
    if (!node) return log(Level::Error, "nothing to tap: " + std::string(path));
    const Vec2 at = root.toScreen(node->toRoot({node->width / 2, node->height / 2}));
    const auto* met = root.touched(at);
    if (!met || !met->inside(*node)) log(Level::Error, "hidden or covered: " + std::string(path));
    ins<Input>().press(at);
    ins<Input>().release();
}
}
