#pragma once

#include "framework/Names.h"

#include <utility>

namespace Tessel {

// A row that makes itself known when the program starts. All of one sort hang in a list, so a feature adds to a list of
// the whole game from its own file:
//
//   static const Listed mail{CityEntry{.System = PlayerSystemUnlock::Mail, …}};
//
//   for (auto* entry = Listed<CityEntry>::first; entry; entry = entry->next) …
template <class Row> struct Listed : Row {
    explicit Listed(Row row) : Row(row), next(std::exchange(first, this)) {}
    Listed(const Listed&) = delete;
    const Listed* const next;
    inline static const Listed* first{};
};

}
