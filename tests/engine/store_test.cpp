#include "engine/codec.h"
#include "engine/store.h"
#include "engine/text.h"
#include "TestFolder.h"

#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// On a full disk the database library itself forgets one of its lists.
extern "C" const char* __lsan_default_suppressions() { return "leak:mdb_midl_alloc\n"; }

using namespace eng;

namespace {
class StoreTest : public testing::Test {
protected:
    bool write(std::vector<Store::Write> writes) { return store.write(writes); }

    TestFolder place;
    std::string folder = place.path + "/save";
    Store store;
};

// Writes the same number into several tables, again and again, and tells through the pipe what is confirmed.
[[noreturn]] void writeForever(const std::string& folder, int pipe) {
    Store store;
    store.open(folder);
    for (int n = parseInt(store.read("A", 1).value_or("0")) + 1;; n++) {
        const std::string value = std::to_string(n) + std::string(n % 7 * 3000, ' ');
        if (!store.write(std::vector<Store::Write>{{"A", 1, value}, {"B", 1, value}, {"C", n % 5, value}})) _exit(1);
        if (::write(pipe, &n, sizeof n) != sizeof n) _exit(1);
    }
}
}

TEST_F(StoreTest, RowsAreReadWrittenAndDeletedTogether) {
    ASSERT_TRUE(store.open(folder));
    EXPECT_FALSE(store.existed());
    EXPECT_TRUE(write({{"Items", 0, "old"}, {"Items", 3, "new"}, {"Heroes", 1, ""}}));
    EXPECT_EQ(store.greatestKey("Items"), 3);
    EXPECT_EQ(store.greatestKey("None"), -1);

    ASSERT_TRUE(store.open(folder));
    EXPECT_TRUE(store.existed());
    EXPECT_EQ(store.tables(), (std::vector<std::string>{"Heroes", "Items"}));
    EXPECT_EQ(store.read("Items", 3), "new");
    EXPECT_EQ(store.read("Heroes", 1), "");
    EXPECT_FALSE(store.read("Items", 1));

    EXPECT_TRUE(write({{"Heroes", -1, {}}, {"Items", -1, {}}, {"Items", 2, "only"}, {"None", 4, {}}}));
    EXPECT_EQ(store.tables(), std::vector<std::string>{"Items"});
    EXPECT_EQ(store.greatestKey("Items"), 2);
    EXPECT_FALSE(store.read("Items", 3));
}

TEST_F(StoreTest, AFailedWriteChangesNothingAndTheNextOneWorks) {
    ASSERT_TRUE(store.open(folder));
    ASSERT_TRUE(write({{"Items", 0, "old"}}));
    EXPECT_FALSE(write({{"Items", 0, "new"}, {"Heroes", 0, std::string(257 << 20, 'x')}})) << "larger than the map";
    EXPECT_FALSE(write({{"Items", 0, "new"}, {"Heroes", -1, "value"}}));

    signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{std::filesystem::file_size(folder + "/data.mdb"), before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_FALSE(write({{"Items", 0, "new"}, {"Heroes", 0, std::string(1 << 20, 'x')}})) << "disk full";
    setrlimit(RLIMIT_FSIZE, &before);

    EXPECT_EQ(store.read("Items", 0), "old");
    EXPECT_EQ(store.tables(), std::vector<std::string>{"Items"});
    EXPECT_TRUE(write({{"Items", 0, "new"}}));
    EXPECT_EQ(store.read("Items", 0), "new");
}

TEST_F(StoreTest, OnAFullDiskTheFileHasRoomForItself) {
    ASSERT_TRUE(store.open(folder));
    const auto change = [&](int tables, char letter) {
        std::vector<Store::Write> rows;
        for (int i = 0; i < tables; i++) rows.push_back({"Table" + std::to_string(i), 0, std::string(3000, letter)});
        return store.write(rows);
    };
    for (const char letter : {'a', 'b'}) ASSERT_TRUE(change(30, letter));
    ASSERT_TRUE(change(8, 'c'));

    signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{std::filesystem::file_size(folder + "/data.mdb"), before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    for (const char letter : {'d', 'e', 'f'}) EXPECT_TRUE(change(30, letter)) << letter;
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(store.read("Table29", 0), std::string(3000, 'f'));
    EXPECT_EQ(store.tables().size(), 30u);
}

TEST_F(StoreTest, KilledInMidWriteItHoldsTheOldOrTheNewNeverHalf) {
    std::mt19937 random(1);
    int confirmed = 0;
    for (int kill = 0; kill < 100; kill++) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t writer = fork();
        if (writer == 0) writeForever(folder, ends[1]);
        ::close(ends[1]);
        ASSERT_EQ(::read(ends[0], &confirmed, sizeof confirmed), static_cast<ssize_t>(sizeof confirmed));
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 5000));
        ::kill(writer, SIGKILL);
        while (::read(ends[0], &confirmed, sizeof confirmed) == sizeof confirmed) {
        }
        ::close(ends[0]);
        waitpid(writer, nullptr, 0);

        ASSERT_TRUE(store.open(folder));
        const auto value = store.read("A", 1);
        const int found = parseInt(value.value_or(""));
        EXPECT_TRUE(found == confirmed || found == confirmed + 1) << found << " after " << confirmed;
        EXPECT_EQ(store.read("B", 1), value);
        EXPECT_EQ(store.read("C", found % 5), value);
        store.close();
    }
    EXPECT_GE(confirmed, 100);  // on a hard disk, each dies in its second write
}

TEST_F(StoreTest, ADamagedFileNeverEndsTheGame) {
    ASSERT_TRUE(store.open(folder));
    for (int change = 0; change < 10; change++) {
        std::vector<Store::Write> rows{{"Table7", change - 1, {}}};
        for (int i = 0; i < 20; i++) rows.push_back({"Table" + std::to_string(i), change, std::string(i * 300, 'v')});
        ASSERT_TRUE(store.write(rows));
    }
    store.close();
    const std::string file = folder + "/data.mdb", whole = readFile(file).value();

    std::mt19937 random(1);
    int refused = 0;
    for (int i = 0; i < 60; i++) {
        std::string damaged = whole;
        const std::size_t at = random() % whole.size();
        if (i % 10 == 0)
            damaged.resize(at);
        else
            for (std::size_t n = at; n < std::min(at + 1 + i * 50, whole.size()); n++) damaged[n] = char(random());
        std::ofstream(file, std::ios::binary) << damaged;
        if (!store.open(folder)) {
            refused++;
            EXPECT_EQ(readFile(file), damaged) << "nothing is changed";
            continue;
        }
        for (const auto& table : store.tables()) store.read(table, store.greatestKey(table));
        write({{"Table1", 500, std::string(100000, 'n')}});
        store.close();
    }
    EXPECT_GT(refused, 10);
}

// The library lists the pages that it may write over, the greatest number first, and reads that only when it writes.
TEST_F(StoreTest, AWrongListOfFreePagesIsFoundBeforeItIsUsed) {
    ASSERT_TRUE(store.open(folder));
    for (char change = 'a'; change < 'k'; change++) ASSERT_TRUE(write({{"Items", 0, std::string(20000, change)}}));
    store.close();
    const std::string file = folder + "/data.mdb", whole = readFile(file).value();
    std::vector<std::uint64_t> words(whole.size() / 8);
    std::memcpy(words.data(), whole.data(), words.size() * 8);
    for (std::size_t i = 0; i < words.size(); i++) {
        const auto list = std::span(words).subspan(i + 1);
        if (words[i] < 3 || words[i] > std::min<std::size_t>(list.size(), 100)) continue;
        const auto pages = list.first(words[i]);
        if (pages.front() < whole.size() / 4096 && std::ranges::is_sorted(pages, std::ranges::greater_equal()))
            for (auto& page : pages) page += 1 << 20;
    }
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<char*>(words.data()), std::ssize(words) * 8);
    EXPECT_FALSE(store.open(folder));
}
