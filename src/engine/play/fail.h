#pragma once

#include <fmt/format.h>
#include <stdexcept>

namespace eng {
// Ends a play script, which prints the text.
template <class... A> [[noreturn]] void fail(fmt::format_string<A...> text, A&&... arguments) {
    throw std::runtime_error(fmt::format(text, std::forward<A>(arguments)...));
}
}
