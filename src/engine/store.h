#pragma once

#include "engine/base.h"

#include <span>

struct MDB_env;

namespace eng {
// The save database: one named table for each save block, key = layout version, value = JSON text. What is written
// together is on disk together, whatever moment the game is killed in.
class Store {
public:
    Store() = default;
    Store(const Store&) = delete;
    ~Store() { close(); }

    static bool hasRoom(const std::string& folder);  // false: it cannot be written there; nothing is mapped yet
    bool open(const std::string& folder);            // false: unreadable or damaged; nothing is changed
    void close();
    bool existed() const { return existed_; }  // was there before open()

    std::vector<std::string> tables() const;
    std::optional<std::string> read(std::string_view table, int key) const;
    int greatestKey(std::string_view table) const;  // −1 = empty
    std::vector<int> keys(std::string_view table) const;

    struct Write {
        std::string table;
        int key{};                         // −1 = the whole table
        std::optional<std::string> value;  // none = delete
    };
    bool write(std::span<const Write>);  // all or nothing, on disk when it returns

private:
    MDB_env* env_{};
    std::string folder_;
    bool existed_{};
};
}
