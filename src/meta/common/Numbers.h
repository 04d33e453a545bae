#pragma once

#include <cstdint>
#include <string>

// Numbers and versions as players read them.
namespace MainGame::CommonTools {

std::string FormatNum(std::int64_t);  // 9999, 12.3K, 1M, 4.5B, 2T; what is cut off never rounds up
std::string GetThreeFormat(std::string digits, int groupSize, const std::string& separator);  // 1,234,567
std::string GetMajorMinor();                                                                  // of this app: "3.2"

}
