#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>

// A layer includes those before it, never those after it.
TEST(Layers, IncludesGoUpTheListOnly) {
    const std::vector<std::string> layers{"engine", "framework", "data", "meta", "battle", "garden", "ui", "app"};
    auto rank = [&](const std::string& layer) { return std::ranges::find(layers, layer) - layers.begin(); };
    const std::regex include(R"re(#include "(\w+)/.*)re");
    int files = 0;
    for (auto& entry : std::filesystem::recursive_directory_iterator("src")) {
        if (!entry.is_regular_file()) continue;
        files++;
        const std::string own = *std::next(entry.path().begin());
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);)
            if (std::smatch found; std::regex_match(line, found, include))
                EXPECT_LE(rank(found[1]), rank(own)) << entry.path() << ": " << line;
    }
    EXPECT_GT(files, 100);
}
