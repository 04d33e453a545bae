#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

// The server's own reading and writing of what travels between it and the game.
namespace server {

using Params = std::map<std::string, std::string>;

std::string md5(std::string_view);  // lower-case hex
std::string signature(const Params&, std::string_view appKey);

// A cloud save travels as text, gzipped, encrypted and in base64. The key has 32 characters.
std::string pack(std::string_view text, std::string_view key);
std::optional<std::string> unpack(std::string_view packed, std::string_view key);

}
