#include "engine/test.h"

#include "engine/log.h"

namespace eng {
std::vector<std::string> logged(Level level) { return App::logBook()->lines(level); }
std::size_t alive() { return App::current().alive(); }
}
