#pragma once

#include "engine/base.h"

namespace eng {
std::string base64(std::string_view);  std::optional<std::string> unbase64(std::string_view);   // standard alphabet with "="
std::string gzip(std::string_view);    std::optional<std::string> gunzip(std::string_view, std::size_t limit = 16 << 20);
std::string aes(std::string_view plain, std::string_view key);                                   // 256-bit ECB, PKCS#7; key = 32 bytes
std::optional<std::string> unaes(std::string_view secret, std::string_view key);
std::string md5(std::string_view);     std::string md5File(const std::string& path);            // lower-case hex; "" when unreadable
bool unzip(const std::string& archive, const std::string& folder);   // into a new folder; refuses names that leave it; usable in onWorker
bool writeFile(const std::string& path, std::string_view);           // whole or not at all
std::optional<std::string> readFile(const std::string& path);        // outside the assets, for example from dataPath()
}
