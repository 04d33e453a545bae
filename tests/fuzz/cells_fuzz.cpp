#include "engine/fields.h"

using namespace eng;

namespace {
struct Row {
    int id{};
    std::string name{};
    float real{};
    bool yes{};
    Colour colour{};
    std::vector<int> list{};
    std::vector<std::vector<float>> groups{};
    std::vector<Vec2> places{};
    OrderedMap<int, Int2> map{};
    std::array<int, 3> three{};
};
FIELDS(Row, id, name, real, yes, colour, list, groups, places, map, three)
}

// Any bytes as a table: each cell is read as every kind of member. Its text form is good and gives the same again.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    for (const auto& line : readCells({reinterpret_cast<const char*>(data), size}, '^'))
        for (const auto& cell : line)
            for (const auto& field : fieldsOf<Row>()) {
                Row row, again;
                if (!setText(memberOf(&row, field), field.type(), cell)) continue;
                const auto text = getText(memberOf(&row, field), field.type());
                if (!setText(memberOf(&again, field), field.type(), text)) __builtin_trap();
                if (getText(memberOf(&again, field), field.type()) != text) __builtin_trap();
            }
    return 0;
}
