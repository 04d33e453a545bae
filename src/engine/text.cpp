#include "engine/text.h"

#include <charconv>
#include <cmath>

namespace eng {
std::string_view trimmed(std::string_view text) {
    const auto from = text.find_first_not_of(" \t\r\n");
    return from == text.npos ? std::string_view{} : text.substr(from, text.find_last_not_of(" \t\r\n") + 1 - from);
}

namespace {
template <class N> N parse(std::string_view text, N otherwise) {
    text = trimmed(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    N value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc{} && end == text.data() + text.size() ? value : otherwise;
}

// 12.5 has the digits 125 and its point behind the second one.
struct Decimal {
    std::string digits;
    int point{};
    bool negative{};
};

Decimal decimal(std::int64_t value) {
    auto digits = std::to_string(value);
    if (value < 0) digits.erase(0, 1);
    return {digits, static_cast<int>(digits.size()), value < 0};
}

// The digits that a person would write. A number is rounded by them: 2.675 gives 2.68, although the nearest double lies
// below it, and 0.8f, handed over as a double, is still 0.8.
Decimal decimal(double value) {
    char buffer[64];
    const auto narrow = static_cast<float>(value);
    const bool wasFloat = value == static_cast<double>(narrow) && value != std::trunc(value);
    const auto end = wasFloat
                         ? std::to_chars(buffer, std::end(buffer), std::abs(narrow), std::chars_format::scientific).ptr
                         : std::to_chars(buffer, std::end(buffer), std::abs(value), std::chars_format::scientific).ptr;
    const std::string_view text(buffer, end - buffer);  // d.ddde+xx
    const auto exponent = text.find('e');
    std::string digits(1, text[0]);
    if (exponent > 2) digits += text.substr(2, exponent - 2);
    return {digits, parse<int>(text.substr(exponent + 1), 0) + 1, value < 0};
}

// How many digits stand before the point, and how many behind it at least and at most.
struct Places {
    int whole{1}, decimals{}, mostDecimals{};
};

std::string print(Decimal value, Places places) {
    auto& [digits, point, negative] = value;
    if (point < 0) {
        digits.insert(0, -point, '0');
        point = 0;
    }
    if (const auto kept = static_cast<std::size_t>(point + places.mostDecimals); kept < digits.size()) {
        const bool up = digits[kept] >= '5';
        digits.resize(kept);
        auto i = kept;
        while (up && i > 0 && digits[i - 1] == '9') digits[--i] = '0';
        if (up && i > 0) digits[i - 1]++;
        if (up && i == 0) {
            digits.insert(0, 1, '1');
            point++;
        }
    }
    const auto least = static_cast<std::size_t>(point + places.decimals);
    while (digits.size() > least && digits.back() == '0') digits.pop_back();
    if (digits.size() < least) digits.resize(least, '0');
    if (point < places.whole) {
        digits.insert(0, places.whole - point, '0');
        point = places.whole;
    }

    const bool zero = digits.find_first_not_of('0') == digits.npos;
    std::string result = negative && !zero ? "-" : "";
    result += digits.substr(0, point);
    if (digits.size() > static_cast<std::size_t>(point)) result += '.' + digits.substr(point);
    return result;
}

std::string print(double value, Places places) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    return print(decimal(value), places);
}

// "00", "0.##": zeros are always shown, # only when needed.
std::optional<Places> ownFormat(std::string_view format) {
    const auto whole = format.substr(0, format.find('.'));
    const auto decimals = whole.size() < format.size() ? format.substr(whole.size() + 1) : std::string_view{};
    const auto zeros = std::min(decimals.find('#'), decimals.size());
    if (whole.empty() || whole.find_first_not_of('0') != whole.npos) return {};
    if (decimals.find_first_not_of('0') < zeros || decimals.find_first_not_of('#', zeros) != decimals.npos) return {};
    return Places{static_cast<int>(whole.size()), static_cast<int>(zeros), static_cast<int>(decimals.size())};
}

constexpr int mostPlaces = 99;

std::string formatted(const Arg& arg, std::string_view format) {
    if (const auto* text = std::get_if<std::string>(&arg)) return *text;
    const auto* whole = std::get_if<std::int64_t>(&arg);
    if (format.empty()) return whole ? std::to_string(*whole) : number(std::get<double>(arg));
    if (!whole && !std::isfinite(std::get<double>(arg))) return number(std::get<double>(arg));

    auto value = whole ? decimal(*whole) : decimal(std::get<double>(arg));
    const char kind = format[0];
    const int count = format.size() > 1 ? parseInt(format.substr(1), -1) : kind == 'D' ? 1 : 2;
    if (count >= 0 && count <= mostPlaces) {
        if (kind == 'D') return print(value, {std::max(count, 1), 0, 0});
        if (kind == 'F') return print(value, {1, count, count});
        if (kind == 'P') {
            value.point += 2;
            return print(value, {1, count, count}) + " %";
        }
    }
    if (const auto places = ownFormat(format); places && format.size() <= mostPlaces) return print(value, *places);
    log(Level::Warning, "unknown number format \"" + std::string(format) + "\"");
    return formatted(arg, {});
}
}

// Takes " day|days" from the front of the pattern, and gives the word that fits the number before it.
static std::string counted(std::string_view number, std::string_view& pattern) {
    const auto isLetter = [](char c) { return std::isalpha(static_cast<unsigned char>(c)); };
    if (!pattern.starts_with(' ')) return "";
    const auto bar = std::find_if_not(pattern.begin() + 1, pattern.end(), isLetter);
    if (bar == pattern.end() || *bar != '|') return "";
    const auto end = std::find_if_not(bar + 1, pattern.end(), isLetter);
    const std::string one(pattern.begin(), bar), many(bar + 1, end);
    pattern.remove_prefix(static_cast<std::size_t>(end - pattern.begin()));
    return number == "1" ? one : ' ' + many;
}

std::string fillArgs(std::string_view pattern, std::span<const Arg> args) {
    std::string text;
    while (!pattern.empty()) {
        const auto open = pattern.find('{');
        text += pattern.substr(0, open);
        if (open == pattern.npos) break;
        pattern.remove_prefix(open);

        const auto close = pattern.find_first_of("{}", 1);
        const auto inside = pattern.substr(1, close == pattern.npos ? close : close - 1);
        const auto index = inside.substr(0, inside.find(':'));
        const int at = index.find_first_not_of("0123456789") == index.npos ? parseInt(index, -1) : -1;
        if (close == pattern.npos || pattern[close] != '}' || at < 0 || at >= static_cast<int>(args.size())) {
            text += '{';
            pattern.remove_prefix(1);
            continue;
        }
        const auto value =
            formatted(args[at], index.size() < inside.size() ? inside.substr(index.size() + 1) : std::string_view{});
        pattern.remove_prefix(close + 1);
        text += value;
        text += counted(value, pattern);
    }
    return text;
}

std::string number(double value) { return print(value, {1, 0, 400}); }
std::string number(double value, int decimals) {
    decimals = std::clamp(decimals, 0, mostPlaces);
    return print(value, {1, decimals, decimals});
}

int parseInt(std::string_view text, int otherwise) { return parse<int>(text, otherwise); }
double parseReal(std::string_view text, double otherwise) {
    const double value = parse<double>(text, otherwise);
    return std::isfinite(value) ? value : otherwise;
}

std::string validUtf8(std::string_view text) {
    std::string valid;
    valid.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) {
        const auto byte = [&](std::size_t i) {
            return at + i < text.size() ? static_cast<unsigned char>(text[at + i]) : 0u;
        };
        const unsigned first = byte(0);
        const std::size_t length = first < 0x80                    ? 1
                                   : first >= 0xC2 && first < 0xE0 ? 2
                                   : first >= 0xE0 && first < 0xF0 ? 3
                                   : first >= 0xF0 && first < 0xF5 ? 4
                                                                   : 0;
        bool good = length > 0;
        for (std::size_t i = 1; i < length; i++) good &= (byte(i) & 0xC0) == 0x80;
        good &= !(first == 0xE0 && byte(1) < 0xA0) && !(first == 0xED && byte(1) > 0x9F);  // too long; half a pair
        good &= !(first == 0xF0 && byte(1) < 0x90) && !(first == 0xF4 && byte(1) > 0x8F);  // too long; beyond the last
        if (good)
            valid += text.substr(at, length);
        else
            valid += "\xEF\xBF\xBD";
        at += good ? length : 1;
    }
    return valid;
}
}
