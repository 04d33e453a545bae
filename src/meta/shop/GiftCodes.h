#pragma once

#include <string_view>

// Codes that somebody has been sent. Each brings its gift once.
namespace ZavUroz::GiftCodes {

bool Redeem(std::string_view code);  // the player learns what became of it

}
