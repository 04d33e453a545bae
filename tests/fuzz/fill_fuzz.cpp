#include "engine/text.h"

// Any bytes as a pattern with placeholders.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const std::string_view pattern(reinterpret_cast<const char*>(data), size);
    const auto text = eng::fill(pattern, 7, -0.456, "{0}", 1e300);
    if (pattern.find('{') == pattern.npos && text != pattern) __builtin_trap();
    return 0;
}
