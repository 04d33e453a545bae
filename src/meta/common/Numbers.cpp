#include "meta/common/Numbers.h"

#include "data/LocalDataManager.h"
#include "framework/GameFacade.h"

namespace MainGame::CommonTools {

std::string FormatNum(std::int64_t number) {
    struct Unit {
        std::int64_t from, size;
        char suffix;
    };
    static constexpr Unit units[] = {{1'000'000'000'000, 1'000'000'000'000, 'T'},
                                     {1'000'000'000, 1'000'000'000, 'B'},
                                     {1'000'000, 1'000'000, 'M'},
                                     {10'000, 1'000, 'K'}};
    for (auto [from, size, suffix] : units) {
        if (number < from) continue;
        std::string text = std::to_string(number / size);
        if (auto tenth = number / (size / 10) % 10) text += "." + std::to_string(tenth);
        return text + suffix;
    }
    return std::to_string(number);
}

std::string GetThreeFormat(std::string digits, int groupSize, const std::string& separator) {
    if (groupSize <= 0) return digits;
    for (int at = static_cast<int>(digits.size()) - groupSize; at > 0; at -= groupSize) digits.insert(at, separator);
    return digits;
}

std::string GetMajorMinor() { return GetVersion(GameFacade::Ins().Settings.AppVer); }

}
