#include "engine/app.h"
#include "engine/ui/markup.h"

// Any bytes as a text with markup: letters may only vanish with a tag, and every span has a size that can be drawn.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const eng::App app({.scene = ""});
    std::size_t letters = 0;
    for (auto& span : eng::ui::readMarkup({reinterpret_cast<const char*>(data), size}, {})) {
        letters += span.text.size();
        if (!(span.look.size >= 1 && span.look.size <= 400)) __builtin_trap();
    }
    if (letters > size) __builtin_trap();
    return 0;
}
