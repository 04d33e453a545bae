#include "battle/modes/SpawnPositions.h"

#include "engine/assets.h"

#include <cstring>
#include <fmt/format.h>

namespace DAded {
namespace {
// The bytes come from outside: whatever they say about lengths is held against what is there.
class Reader {
public:
    explicit Reader(std::string_view bytes) : left_(bytes) {}
    bool isGood() const { return isGood_; }
    std::size_t left() const { return left_.size(); }

    std::string_view take(std::size_t count) {
        if (count > left_.size()) isGood_ = false;
        const auto taken = left_.substr(0, isGood_ ? count : 0);
        left_.remove_prefix(taken.size());
        return taken;
    }
    int byte() {
        const auto taken = take(1);
        return taken.empty() ? -1 : static_cast<unsigned char>(taken[0]);
    }
    std::int32_t number() {
        std::int32_t value = -1;
        if (const auto taken = take(sizeof value); taken.size() == sizeof value)
            std::memcpy(&value, taken.data(), sizeof value);
        return value;
    }
    std::string_view text() {  // its length comes first, seven bits a byte
        std::uint32_t length = 0;
        for (int shift = 0; shift < 28; shift += 7) {
            const int next = byte();
            length |= std::uint32_t(next & 127) << shift;
            if (next < 128) return take(length);
        }
        isGood_ = false;
        return {};
    }
    void expect(bool is) { isGood_ &= is; }

private:
    std::string_view left_;
    bool isGood_{true};
};

enum Record { Head, List = 4, Text = 6, Reference = 9, TextArray = 17 };
enum Kind { Number, Texts = 6, Int32 = 8 };
}

std::optional<std::vector<std::string>> ReadTexts(std::string_view binaryList) {
    Reader bytes{binaryList};
    bytes.expect(bytes.byte() == Record::Head);
    for (int i = 0; i < 4; i++) bytes.number();  // ids and version

    bytes.expect(bytes.byte() == List);
    bytes.number();
    bytes.text();  // what the editor called it
    bytes.expect(bytes.number() == 3);
    for (int i = 0; i < 3; i++) bytes.text();  // an array, how many of it are in use, and how often it was changed
    for (const int kind : {int(Texts), int(Number), int(Number), int(Int32), int(Int32)})
        bytes.expect(bytes.byte() == kind);
    bytes.expect(bytes.byte() == Reference);
    const auto array = bytes.number(), used = bytes.number();
    bytes.number();

    bytes.expect(bytes.byte() == TextArray && bytes.number() == array && bytes.number() >= used && used >= 0);
    std::vector<std::string> texts;
    for (int i = 0; i < used && bytes.isGood(); i++) {
        bytes.expect(bytes.byte() == Text);
        bytes.number();
        texts.emplace_back(bytes.text());
    }
    return bytes.isGood() ? std::optional(std::move(texts)) : std::nullopt;
}

std::vector<eng::Vec3> LoadPosList(int id) {
    const std::string path = fmt::format("Maps/MonsterSpawnPosModel/{}.bytes", id);
    const auto bytes = eng::load<std::string>(path);
    const auto texts = bytes ? ReadTexts(*bytes) : std::nullopt;
    if (!texts) eng::log(eng::Level::Warning, path + " holds no places");
    std::vector<eng::Vec3> places;
    for (const std::string& text : texts.value_or(std::vector<std::string>{})) {
        eng::Vec3 place;
        if (std::sscanf(text.c_str(), "%f_%f_%f", &place.x, &place.y, &place.z) == 3) places.push_back(place);
    }
    return places;
}

}
