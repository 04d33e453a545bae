#pragma once

#include "meta/common/Records.h"

#include <functional>
#include <optional>
#include <string_view>

// Whether goods can be given as they stand in the tables. Each delivery of a paid order asks before it grants or counts
// anything, and refuses when the answer is no: then the order comes again once the tables are mended.
//
//   if (!pack || !Goods::CanGiveDrop(pack->Reward)) return std::nullopt;
//
// What only opens something (a fund, a pass) has no goods: there the track that the order names must exist.
namespace ZavUroz::Goods {

bool CanGive(const std::vector<IdAndCount>& rewards);  // at least one, and somebody takes each of them
bool CanGiveDrop(int drop);  // the same for all that this table may ever give; nothing is rolled

// What it returns lists them, and nobody introduces himself; none: they can't be given. Letters and news bring theirs
// so, and a fund or a pass that was paid twice, as the first payment took long.
std::optional<std::function<void()>> GiveAtOnce(const std::vector<IdAndCount>& rewards, std::string_view reason);

}
