#pragma once

#include "engine/base.h"

// Packing, ciphers, digests, and files outside the assets. All of it is usable in onWorker.
namespace eng {
std::string base64(std::string_view);  // standard alphabet with "="
std::optional<std::string> unbase64(std::string_view);

std::string gzip(std::string_view);
std::optional<std::string> gunzip(std::string_view, std::size_t limit = 16 << 20);  // none also for more than the limit

std::string aes(std::string_view plain, std::string_view key);  // 256-bit ECB, PKCS#7; key = 32 bytes
std::optional<std::string> unaes(std::string_view secret, std::string_view key);

std::string md5(std::string_view);             // lower-case hex
std::string md5File(const std::string& path);  // "" when unreadable

constexpr std::size_t mostUnpacked = 64 << 20;  // bytes that an archive may hold
// Unpacks into a new folder, which appears only when all of it is there. Refuses archives with a name that leaves the
// folder, and those that would fill the disk.
bool unzip(const std::string& archive, const std::string& folder);

constexpr const char* unfinished =
    ".part";  // added to the name of what is being written; a killed run leaves it behind
bool writeFile(const std::string& path, std::string_view);  // whole or not at all; makes the folders on its way
std::optional<std::string> readFile(const std::string& path);
}
