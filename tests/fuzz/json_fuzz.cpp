#include "engine/fields.h"

using namespace eng;

namespace {
enum class Quality { White, Green };

struct Everything {
    bool yes{};
    int whole{};
    std::uint8_t small{};
    std::int64_t large{};
    float real{};
    double exact{};
    std::string text{};
    Quality quality{};
    Vec2 place{};
    std::vector<std::vector<int>> groups{};
    std::array<bool, 2> pair{};
    std::vector<Everything> inner{};
    OrderedMap<int, std::string> byId{};
    std::map<std::string, std::vector<float>> byName{};
};
FIELDS(Everything, yes, whole, small, large, real, exact, text, quality, place, groups, pair, inner, byId, byName)
}

// Any bytes as JSON: what was understood is written, read again strictly, and written the same.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    Everything first, second;
    if (!fromJson({reinterpret_cast<const char*>(data), size}, first)) return 0;
    const auto json = toJson(first);
    if (!fromJson(json, second, true) || toJson(second) != json) __builtin_trap();
    return 0;
}
