#pragma once

#include "engine/base.h"

#include <array>
#include <span>
#include <variant>

// Texts with numbers in them, as tables and languages write them.
namespace eng {
// "{0}" "{1:D2}" "{0:00}" "{0:F2}" "{0:P1}" "{0:0.##}"; "{0} day|days" gives "1 day" and "2 days". Never fails: a stray
// brace or a placeholder without argument stays as it is, an unknown format prints the value plainly.
template <class... A> std::string fill(std::string_view pattern, const A&... values);
using Arg = std::variant<std::int64_t, double, std::string>;
std::string fillArgs(std::string_view pattern, std::span<const Arg>);

std::string number(double);  // shortest form, no grouping: 4.99, 5; a float too gives 0.8, not 0.800000012
std::string number(double, int decimals);  // 12.50; halves are rounded away from zero, as players expect

// The whole text is the number, blanks around it allowed; anything else, also one out of range, gives `otherwise`.
int parseInt(std::string_view, int otherwise = 0);
double parseReal(std::string_view, double otherwise = 0);

std::string_view trimmed(std::string_view);  // without the blanks and line ends around it
std::string validUtf8(std::string_view);     // broken bytes become the replacement character

template <class T> Arg toArg(const T& value) {
    if constexpr (std::is_enum_v<T>)
        return static_cast<std::int64_t>(value);
    else if constexpr (std::is_integral_v<T>)
        return static_cast<std::int64_t>(value);
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<double>(value);
    else
        return std::string(value);
}
template <class... A> std::string fill(std::string_view pattern, const A&... values) {
    const std::array<Arg, sizeof...(A)> args{toArg(values)...};
    return fillArgs(pattern, args);
}
}
