#pragma once

#include "data/TableManager.h"

#include <map>
#include <typeinfo>

// For the source files that make tables known: each row class costs the compiler some time, and only there.
namespace Tessel {

struct TableType {
    const std::type_info& rowClass;
    const eng::Type& (*list)();       // of std::vector<XWaveCfg>
    std::shared_ptr<void> (*make)();  // an empty one
    std::string Name() const;         // of its file: "XWave"
};
// All of the game, by name: each TABLE adds its own before main().
std::map<std::string, const TableType*>& Tables();

// A slip in the text of a table.
struct TableSlip {
    enum Kind { BadCell, NoKey, SameKey, UnknownColumn, MissingColumn, TooManyCells } kind;
    int line;  // of the text, from 1
    std::string column;
    std::string cell;
};

// Fills the list with the rows of a text: the first line names the columns, and the second one is for authors. So are
// headings: lines that begin with "# ". A bad
// cell reads as empty, a line without a key is left out, and of equal keys the last one holds. False: this is no table
// of such rows, and the list stays as it is.
bool ReadTable(std::string_view text, const eng::Type& list, void* rows, const std::function<void(const TableSlip&)>&);

template <class T> const TableType& TableOf() {
    static constexpr TableType type{typeid(T), eng::typeOf<std::vector<T>>,
                                    [] { return std::shared_ptr<void>(std::make_shared<std::vector<T>>()); }};
    return type;
}
}

#define TABLE(T)                                                                                                       \
    template const ::Tessel::TableType& ::Tessel::TableOf<T>();                                                        \
    static const bool is##T##Listed =                                                                                  \
        ::Tessel::Tables().emplace(::Tessel::TableOf<T>().Name(), &::Tessel::TableOf<T>()).second;
