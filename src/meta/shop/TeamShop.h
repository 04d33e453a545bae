#pragma once

#include <cstdint>

// The neighbours' stall sells packs for thank-you notes. Each Monday all of them can be bought again.
namespace ZavUroz::TeamShop {

bool Renew();  // yes: a new week has begun since it was last asked
std::int64_t SecondsToRefresh();

}
