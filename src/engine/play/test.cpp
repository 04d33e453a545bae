#include "engine/play/test.h"

#include "engine/device/input.h"
#include "engine/draw/stage.h"
#include "engine/log.h"
#include "engine/play/play.h"

namespace eng {
Image screenshot(Int2 pixels) { return ins<Stage>().picture(pixels); }
std::vector<std::string> logged(Level level) { return App::logBook()->lines(level); }
std::size_t alive() { return App::current().alive(); }

void tap(std::string_view path) {
    guarded([path] {
        const Vec2 at = ins<Play>().touchable(path);
        ins<Input>().press(at);
        ins<Input>().release();
    });
}
}
