#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace eng {

// Knows where a line of writing may end: behind blanks, between Chinese letters and between Thai words, never apart
// from a sign that belongs to its neighbour, nor within a number and its unit. ins<Breaks>()
class Breaks {
public:
    Breaks();
    ~Breaks();

    static bool between(std::uint32_t letter, std::uint32_t next);
    static bool isThai(std::uint32_t letter) { return letter >= 0xE01 && letter <= 0xE5B; }
    // This end of a line, or an earlier one where it would tear one of the game's words: 英雄, "anh hùng", "6 ชม.";
    // 0 when there is none.
    std::size_t whole(std::string_view text, std::size_t end);
    // The last end of a word within so many bytes of a Thai text; 0 when the first word is longer. It stands between
    // two words for all that comes behind.
    std::size_t thai(std::string_view text, std::size_t most);

private:
    const std::vector<std::string>& wholeWords();  // of the game: no line tears them

    std::optional<std::vector<std::string>> whole_;
    struct Words;
    std::unique_ptr<Words> words_;  // opened for the first Thai line that breaks
};

}
