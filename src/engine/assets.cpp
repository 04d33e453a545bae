/*
 * Finds the file behind a location and makes bytes, a Picture or a Sound of it; it also drops what
 * has gone out of use and reads project.xml. Pictures and sounds go through Assets::get, which
 * looks in its map first, then asks file() for a path and hands that to the lambda given here.
 * Those lambdas keep only the size or the length and the path, not the contents. Refusals and
 * misses share missed_, so between them a location is logged once.
 */
#include "engine/assets.h"

#include "engine/codec.h"
#include "engine/draw/art.h"
#include "engine/draw/memory.h"
#include "engine/xml.h"

#include <cstring>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <sstream>

namespace eng {
namespace {
constexpr Int2 placeholderPixels{100, 100};
constexpr std::size_t mostLayers = 32;  // of collision: a mask holds them

// ".." and absolute paths would leave the asset root.
bool staysInside(std::string_view location) {
    // The length 2 makes the zero byte part of the search set; without it the literal would end
    // after the backslash.
    if (location.empty() || location.front() == '/' ||
        location.find_first_of(std::string_view("\\\0", 2)) != location.npos)
        return false;
    // Whole parts are compared, so "a..b" passes, while "a/../b" is refused although it would end
    // up inside.
    for (const auto& part : std::filesystem::path(location))
        if (part == "..") return false;
    return true;
}

std::uint32_t bigEndian(const unsigned char* bytes) {
    return std::uint32_t(bytes[0]) << 24 | std::uint32_t(bytes[1]) << 16 | std::uint32_t(bytes[2]) << 8 | bytes[3];
}

// A PNG names its size in its first 24 bytes.
Int2 pngSize(const std::string& path) {
    // Width and height stand at bytes 16 and 20. A file that is too short fails the read and gives
    // 0 x 0, which load() takes for no picture.
    unsigned char head[24]{};
    std::ifstream in(path, std::ios::binary);
    in.read(reinterpret_cast<char*>(head), sizeof head);
    if (!in || std::memcmp(head, "\x89PNG", 4) != 0) return {};
    return {int(bigEndian(head + 16)), int(bigEndian(head + 20))};
}

// Ogg pages count samples: the last page has the whole length, and the first one the rate.
float oggSeconds(const std::string& path) {
    std::string bytes = readFile(path).value_or("");
    // The rate comes 12 bytes after the start of the marker: 7 for the marker itself, 4 for the
    // version, 1 for the channels. The sample count comes 6 bytes after the start of "OggS".
    std::size_t head = bytes.find("\x01vorbis"), last = bytes.rfind("OggS");
    if (head == bytes.npos || bytes.size() < head + 16 || bytes.size() < last + 14) return 0;
    std::uint32_t rate{};
    std::int64_t samples{};
    // Copied because the bytes may lie at any alignment. Both numbers are little-endian in the
    // file, and the machine has to be so too.
    std::memcpy(&rate, bytes.data() + head + 12, sizeof rate);
    std::memcpy(&samples, bytes.data() + last + 6, sizeof samples);
    // 88200 samples at a rate of 44100 give 2 seconds.
    return rate ? float(double(samples) / rate) : 0;
}

std::vector<std::string> words(const char* text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}
}

std::string_view Assets::withoutExtension(std::string_view location) {
    // At most one ending goes, and only a known one: "Items.csv" stays whole.
    for (std::string_view known : {".prefab", ".png", ".ogg"})
        if (location.ends_with(known)) return location.substr(0, location.size() - known.size());
    return location;
}

std::string Assets::file(std::string_view location, std::string_view extension) {
    if (!extension.empty()) location = withoutExtension(location);
    if (!staysInside(location)) {
        if (!std::exchange(missed_[std::string(location)], true))
            log(Level::Error, fmt::format("refused: \"{}\" is no place below the assets", location));
        return {};
    }
    // Without a slash rfind gives npos, and npos + 1 wraps to 0: the folder is empty and the name
    // is the whole location.
    std::string_view folder = location.substr(0, location.rfind('/') + 1), name = location.substr(folder.size());
    // With no extension given, the fallback takes that of the name: "Table/Items.csv" may be
    // served by "Table/_any.csv".
    std::string_view ending =
        extension.empty() && name.rfind('.') != name.npos ? name.substr(name.rfind('.')) : extension;
    const std::string& root = App::current().setup().assets;
    for (const std::string& path :
         {fmt::format("{}/{}{}", root, location, extension), fmt::format("{}/{}_any{}", root, folder, ending)})
        if (std::filesystem::is_regular_file(path)) return path;
    return {};
}

void Assets::missing(std::string_view location) {
    if (!std::exchange(missed_[std::string(location)], true)) log(Level::Error, fmt::format("missing: {}", location));
}

// Bytes are not kept: each call reads the file again.
template <> std::shared_ptr<const std::string> load(std::string_view location) {
    auto& assets = ins<Assets>();
    if (auto bytes = readFile(assets.file(location))) return std::make_shared<const std::string>(std::move(*bytes));
    assets.missing(location);
    return nullptr;
}

template <> PicturePtr load(std::string_view location) {
    auto& assets = ins<Assets>();
    return assets.get(assets.pictures, location, ".png", [](std::string name, const std::string& file) {
        Int2 size = file.empty() ? Int2{} : pngSize(file);
        if (size.x > 0 && size.y > 0) return Picture{.name = name, .pixels = size, .file = file};
        if (!file.empty()) log(Level::Error, fmt::format("no PNG picture: {}", file));
        // At the default 100 pixels per unit this is one unit wide and high. It is kept like a
        // real picture, so the file is not tried again while the entry lasts.
        return Picture{.name = name, .pixels = placeholderPixels, .drawn = true};
    });
}

template <> std::shared_ptr<const Sound> load(std::string_view location) {
    auto& assets = ins<Assets>();
    return assets.get(assets.sounds, location, ".ogg", [](std::string name, const std::string& file) {
        return Sound{name, oggSeconds(file), file};
    });
}

PicturePtr cut(const PicturePtr& whole, Rect pixels, Vec2 pivot, float perUnit) {
    if (!whole) return nullptr;
    Picture part = *whole;
    part.pixels = {int(pixels.width), int(pixels.height)};
    part.pivot = pivot;
    part.perUnit = perUnit;
    // Offsets add up, so a cut can be cut again: 10 within a part that starts at 30 is 40 in the
    // file.
    part.part = {whole->part.x + pixels.x, whole->part.y + pixels.y, pixels.width, pixels.height};
    // The copy would otherwise share the art of the whole.
    part.art = nullptr;
    return std::make_shared<const Picture>(std::move(part));
}

void unloadUnused() {
    auto& assets = ins<Assets>();
    auto forget = [](auto& kept) {
        // A count of 1 is the map's own hold. Entries left null by a failed load count 0 and stay,
        // so that load is not tried again.
        return std::erase_if(kept, [](const auto& entry) { return entry.second.use_count() == 1; });
    };
    while (forget(assets.templates)) continue;  // they hold each other
    // This comes after the templates, so that a picture or sound held only by a dropped one can go
    // in the same call.
    forget(assets.pictures);
    forget(assets.sounds);
    if (auto* gallery = tryIns<Gallery>()) gallery->tidy();
    constexpr std::size_t forNextPlace = 8 << 20;  // bytes
    returnPages(forNextPlace);
}

Project::Project() {
    std::string path = ins<Assets>().file("project.xml");
    if (path.empty()) return;  // a small test needs none
    XmlFile file(path);
    sorting = words(file.root().child("sorting").attribute("layers").value());

    pugi::xml_node table = file.root().child("collision");
    collision = words(table.attribute("layers").value());
    // A mask has 32 bits, for layers 0 to 31; a shift by more would be undefined.
    if (collision.size() > mostLayers) {
        file.complain(table, fmt::format("only {} collision layers are possible", mostLayers));
        collision.resize(mostLayers);
    }
    meets.resize(collision.size());
    auto layer = [&](pugi::xml_node line, std::string_view name) {
        auto found = std::ranges::find(collision, name);
        if (found == collision.end()) file.complain(line, fmt::format("no such collision layer: {}", name));
        // An unknown name gives collision.size(), which the check against meets.size() below
        // skips.
        return std::size_t(found - collision.begin());
    };
    for (pugi::xml_node line : table.children("meet")) {
        std::size_t one = layer(line, line.attribute("layer").value());
        for (const std::string& name : words(line.attribute("with").value())) {
            std::size_t other = layer(line, name);
            if (std::max(one, other) >= meets.size()) continue;
            // Both sides are set, so either layer can be asked: layers 1 and 3 give meets[1] the
            // value 8 and meets[3] the value 2.
            meets[one] |= 1u << other;
            meets[other] |= 1u << one;
        }
    }
    for (pugi::xml_node font : file.root().children("font"))
        fonts[font.attribute("name").value()] = {font.attribute("files").value(), font.attribute("plain").value()};
}
}
