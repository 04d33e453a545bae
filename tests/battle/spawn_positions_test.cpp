#include "battle/modes/SpawnPositions.h"

#include <gtest/gtest.h>

using namespace DAded;

namespace {
std::string Number(std::int32_t value) { return {reinterpret_cast<const char*>(&value), sizeof value}; }
std::string Text(const std::string& text) { return char(text.size()) + text; }

// As the editor writes it. Behind the used places of its array nothing is left to read.
std::string ListOf(const std::vector<std::string>& texts, int used) {
    std::string bytes = '\0' + Number(1) + Number(-1) + Number(1) + Number(0);
    bytes += '\4' + Number(1) + Text("List of texts") + Number(3) + Text("_items") + Text("_size") + Text("_version");
    bytes += std::string("\6\0\0\10\10", 5) + '\11' + Number(2) + Number(used) + Number(7);
    bytes += '\21' + Number(2) + Number(4);
    for (const auto& text : texts) bytes += '\6' + Number(3) + Text(text);
    return bytes;
}
}

TEST(SpawnPositions, AreReadFromAListOfTextsAndNothingElse) {
    const std::vector<std::string> texts{"1.5_-3_0", "0_0_0"};
    const std::string bytes = ListOf(texts, 2);
    EXPECT_EQ(ReadTexts(bytes), texts);
    EXPECT_EQ(ReadTexts(bytes + "\r\2\v"), texts);
    for (std::size_t length = 0; length < bytes.size(); length++)
        EXPECT_FALSE(ReadTexts(std::string_view(bytes).substr(0, length))) << length << " bytes";
    for (const int used : {-1, 3, 5, 1 << 30}) EXPECT_FALSE(ReadTexts(ListOf(texts, used))) << used;
    std::string other = bytes;
    other[17] = 5;  // some other object
    EXPECT_FALSE(ReadTexts(other));
}
