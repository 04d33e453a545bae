#pragma once

#include "engine/base.h"

#include <span>
#include <variant>

namespace eng {
using Arg = std::variant<std::int64_t, double, std::string>;
std::string fillArgs(std::string_view pattern, std::span<const Arg>);
template<class... A> std::string fill(std::string_view pattern, const A&... a);   // "{0}" "{1:D2}" "{0:00}" "{0:F2}" "{0:P1}" "{0:0.##}"
std::string number(double);                     // shortest form, no grouping: 4.99, 5
std::string number(double, int decimals);       // 12.50
int parseInt(std::string_view, int otherwise = 0);  double parseReal(std::string_view, double otherwise = 0);
}
