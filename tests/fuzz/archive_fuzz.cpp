#include "engine/codec.h"

#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace fs = std::filesystem;

// Any bytes as a downloaded archive: nothing is written outside its folder, and a refused one leaves nothing.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const fs::path place = fs::temp_directory_path() / ("archive" + std::to_string(getpid()));
    fs::create_directories(place);
    std::ofstream(place / "archive.zip", std::ios::binary).write(reinterpret_cast<const char*>(data), size);
    const bool good = eng::unzip(place / "archive.zip", place / "new");
    const auto files = std::distance(fs::directory_iterator(place), {});
    fs::remove_all(place);
    if (files != (good ? 2 : 1)) __builtin_trap();
    return 0;
}
