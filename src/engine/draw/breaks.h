#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

namespace eng {

// Knows where a line of writing may end: behind blanks, between Chinese letters and between Thai words, never apart
// from a sign that belongs to its neighbour, nor within a number and its unit. ins<Breaks>()
class Breaks {
public:
    Breaks();
    ~Breaks();

    static bool between(std::uint32_t letter, std::uint32_t next);
    static bool isThai(std::uint32_t letter) { return letter >= 0xE01 && letter <= 0xE5B; }
    // The last end of a word within so many bytes of a Thai text; 0 when the first word is longer. It stands between
    // two words for all that comes behind.
    std::size_t thai(std::string_view text, std::size_t most);

private:
    struct Words;
    std::unique_ptr<Words> words_;  // opened for the first Thai line that breaks
};

}
