#pragma once

#include "engine/base.h"

#include <optional>

namespace DAded {
// Places for monsters as the maps of an earlier editor hold them: "Maps/MonsterSpawnPosModel/7.bytes", a binary list of
// texts like "1.5_-3_0". No battle reads them today.
std::vector<eng::Vec3> LoadPosList(int id);                                      // empty: there is no such list
std::optional<std::vector<std::string>> ReadTexts(std::string_view binaryList);  // none: it is something else
}
