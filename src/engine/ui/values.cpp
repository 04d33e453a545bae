#include "engine/assets.h"
#include "engine/text.h"
#include "engine/ui/layout.h"

#include <cmath>

namespace eng::ui {
namespace {
using Good = bool (*)(std::string_view);

// Every part between the dividers must be good.
bool each(std::string_view value, char divider, Good good) {
    for (;;) {
        const auto end = value.find(divider);
        if (!good(value.substr(0, end))) return false;
        if (end == value.npos) return true;
        value.remove_prefix(end + 1);
    }
}

bool isNumber(std::string_view v) { return std::isfinite(parseReal(v, NAN)); }
bool isPair(std::string_view v) { return std::ranges::count(v, ',') < 2 && each(v, ',', isNumber); }
bool isScale(std::string_view v) { return v.starts_with("fit:") ? isNumber(v.substr(4)) : isPair(v); }
bool isYesOrNo(std::string_view v) { return v == "yes" || v == "no"; }

bool isColour(std::string_view v) {
    return (v.size() == 7 || v.size() == 9) && v[0] == '#' &&
           v.find_first_not_of("0123456789abcdefABCDEF", 1) == v.npos;
}
bool isGradient(std::string_view v) { return std::ranges::count(v, ',') < 2 && each(v, ',', isColour); }
bool isFill(std::string_view v) { return isGradient(v) || (std::ranges::count(v, '>') == 1 && each(v, '>', isColour)); }

// "#A", "#A 4", "#A 20 0,6"
bool isLine(std::string_view v) {
    const auto blank = v.find(' ');
    return isColour(v.substr(0, blank)) && (blank == v.npos || each(v.substr(blank + 1), ' ', isPair));
}

bool isPlace(std::string_view v) {
    return std::ranges::count(v, ',') == 1 && each(v, ',', [](std::string_view part) {
               const bool from = !part.empty() && std::string_view("crb").find(part[0]) != std::string_view::npos;
               return part == "c" || isNumber(part.substr(from));
           });
}

bool isSize(std::string_view v) {
    return std::ranges::count(v, ',') == 1 && each(v, ',', [](std::string_view part) {
               if (part.starts_with("auto:")) return isNumber(part.substr(5));
               return part == "auto" || part == "safe" || isNumber(part);
           });
}

template <class... Words> bool isOneOf(std::string_view v, Words... words) { return ((v == words) || ...); }

bool isSound(std::string_view v) { return v == "none" || !ins<Assets>().file(v, ".ogg").empty(); }

constexpr std::pair<std::string_view, Good> rules[]{
    {"sound", isSound},
    {"at", isPlace},
    {"tip", isPlace},
    {"size", isSize},
    {"pivot", isPair},
    {"scale", isScale},
    {"gap", isPair},
    {"pad", isPair},
    {"turn", isNumber},
    {"alpha", isNumber},
    {"radius", isNumber},
    {"amount", isNumber},
    {"value", isNumber},
    {"max", isNumber},
    {"count", isNumber},
    {"columns", isNumber},
    {"anchored", isYesOrNo},
    {"show", isYesOrNo},
    {"touch", isYesOrNo},
    {"grey", isYesOrNo},
    {"stands", isYesOrNo},
    {"close", isYesOrNo},
    {"opaque", isYesOrNo},
    {"clip", isYesOrNo},
    {"markup", isYesOrNo},
    {"virtual", isYesOrNo},
    {"fill", isFill},
    {"colour", isGradient},
    {"edge", isColour},
    {"line", isLine},
    {"stroke", isLine},
    {"lip", isLine},
    {"shadow", isLine},
    {"align", [](std::string_view v) { return isOneOf(v, "left", "center", "right"); }},
    {"valign", [](std::string_view v) { return isOneOf(v, "top", "middle", "bottom"); }},
    {"fit", [](std::string_view v) { return isOneOf(v, "wrap", "shrink"); }},
    {"flow", [](std::string_view v) { return isOneOf(v, "no", "down", "right", "grid", "free"); }},
    {"scroll", [](std::string_view v) { return isOneOf(v, "no", "x", "y", "both"); }},
    {"snap", [](std::string_view v) { return isOneOf(v, "no", "item", "page"); }},
    {"way", [](std::string_view v) { return isOneOf(v, "right", "up", "round"); }},
};
}

bool wellWritten(const Attribute& attribute) {
    const auto rule = std::ranges::find(rules, attribute.word, &std::pair<std::string_view, Good>::first);
    return attribute.value.empty() || rule == std::end(rules) || rule->second(attribute.value);
}

bool readYes(std::string_view value, bool otherwise) { return value.empty() ? otherwise : value == "yes"; }

float readNumber(std::string_view value, float otherwise) { return static_cast<float>(parseReal(value, otherwise)); }

Vec2 readPair(std::string_view value, Vec2 otherwise) {
    const auto comma = value.find(',');
    const float first = readNumber(value.substr(0, comma), otherwise.x);
    if (comma != value.npos) return {first, readNumber(value.substr(comma + 1), otherwise.y)};
    return {first, value.empty() ? otherwise.y : first};
}

Colour readColour(std::string_view value, Colour otherwise) { return value.empty() ? otherwise : Colour::of(value); }
}
