#include "engine/codec.h"

// Any bytes as packed text of the server or of other players: it never grows above its limit.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    constexpr std::size_t limit = 100000;
    if (const auto plain = eng::gunzip(text, limit); plain && plain->size() > limit) __builtin_trap();
    if (const auto plain = eng::unbase64(text); plain && eng::base64(*plain).size() != size) __builtin_trap();
    eng::unaes(text, "0123456789abcdef0123456789abcdef");
    return 0;
}
