#pragma once

#include "engine/fields.h"

// What a cell of a config table can hold: a list reads "3;5;7", rows read "1;100|2;200", and nothing is an empty
// list.
namespace ZavUroz {
using Ints = std::vector<int>;
using Floats = std::vector<float>;
using Texts = std::vector<std::string>;
using IntRows = std::vector<Ints>;
using FloatRows = std::vector<Floats>;
using TextRows = std::vector<Texts>;
}
