#pragma once

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

// A folder of its own for each test, gone with it.
struct TestFolder {
    TestFolder() {
        std::string name = testing::TempDir() + "bramble-XXXXXX";
        path = mkdtemp(name.data());
    }
    ~TestFolder() { std::filesystem::remove_all(path); }
    TestFolder(const TestFolder&) = delete;

    void Write(const std::string& file, std::string_view text) const {
        std::filesystem::create_directories(std::filesystem::path(path + '/' + file).parent_path());
        std::ofstream(path + '/' + file) << text;
    }

    std::string path;
};
