#include "engine/test.h"

#include "engine/log.h"
#include "engine/stage.h"

namespace eng {
Image screenshot(Int2 pixels) { return ins<Stage>().picture(pixels); }
std::vector<std::string> logged(Level level) { return App::logBook()->lines(level); }
std::size_t alive() { return App::current().alive(); }
}
