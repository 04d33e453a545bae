#pragma once

#include "engine/base.h"

#include <nlohmann/json_fwd.hpp>
#include <span>

namespace eng {
struct Type;
struct Field { const char* name; std::size_t at; const Type& (*type)(); };
struct Type { enum Kind { Bool, Int, Int64, Float, Double, Text, Enum, Vector, List, Map, Record, Object, Asset } kind;
  const Type& (*item)(); std::span<const Field> (*fields)(); };

template<class T> std::span<const Field> fieldsOf();          // in the order of FIELDS
template<class T> const Type& typeOf();
const Field* findField(std::span<const Field>, std::string_view name, bool anyCase = false);
bool setText(void* member, const Type&, std::string_view text);   // one cell; false = bad text, the member is then empty
std::string getText(const void* member, const Type&);

template<class E> std::string_view nameOf(E);                 // enumerations listed with NAMES
template<class E> std::optional<E> named(std::string_view);

using Json = nlohmann::ordered_json;
template<class T> std::string toJson(const T&);               // compact, members in FIELDS order
template<class T> bool fromJson(std::string_view, T&, bool strict = false);   // false = not JSON at all
template<class T> bool fromJson(const Json&, T&, bool strict = false);        // strict, for server replies: a mistyped member is a failure too
std::vector<std::vector<std::string>> readCells(std::string_view text, char separator);   // lines of cells; "…" quotes, "" inside
}
#define FIELDS(T, ...)    /* right after struct T, in its namespace: FIELDS(XWaveCfg, ID, WaveID, PowerUp), up to 250 members */
#define NAMES(E, ...)     /* right after enum E: NAMES(Quality, White, Green, Blue) */
