#pragma once

#include "engine/type.h"

// Records: plain structs whose members are known by name. One FIELDS line serves config rows, saved records, server
// messages, preferences and object files.
//
//   struct XWaveCfg { int ID{}; int WaveID{}; std::vector<std::vector<int>> PowerUp; };
//   FIELDS(XWaveCfg, ID, WaveID, PowerUp)             right after the struct, in its namespace; up to 250 members
//
//   enum class Quality { White, Green, Blue };
//   NAMES(Quality, White, Green, Blue)                for those written by name; the others are numbers
namespace eng {
template <class T> std::span<const Field> fieldsOf();  // in the order of FIELDS
const Field* findField(std::span<const Field>, std::string_view name, bool anyCase = false);

template <class E> std::string_view nameOf(E);  // "" = a value without a name
template <class E> std::optional<E> named(std::string_view);

// Text form, for cells and XML attributes: lists 3;5;7, lists of lists or records 1;100|2;200 (last members may be left
// out), vectors 1,2.5, colours #RRGGBB, yes and no, enumerations by name or number. Empty = empty.
bool setText(void* member, const Type&, std::string_view text);  // false = bad text, the member is then empty
std::string getText(const void* member, const Type&);

// JSON form: compact, members in FIELDS order, enumerations as numbers, map keys as text. Reading keeps the default of
// a missing, null or mistyped member (the latter is logged) and ignores unknown ones; a vector or colour may also stand
// there in its text form. False = not JSON at all, or no
// record but a number: then nothing is changed. Strict, for server replies: a mistyped member gives false too.
template <class T> std::string toJson(const T&);
template <class T> bool fromJson(std::string_view, T&, bool strict = false);
template <class J, class T>
requires(std::is_same_v<J, Json>) bool fromJson(const J&, T&, bool strict = false);

// The same for a member that is known by its description only.
void writeJson(std::string& json, const void* member, const Type&);
bool readJson(const Json&, void* member, const Type&, bool strict = false);
bool readJson(std::string_view json, void* member, const Type&, bool strict = false);
Json parseJson(std::string_view);  // is_discarded() = not JSON, or nested deeper than any record of ours

// Lines of cells. "…" quotes a cell, and "" inside it is one quote.
std::vector<std::vector<std::string>> readCells(std::string_view text, char separator);
}

#define FIELDS(T, ...)                                                                                                 \
    [[maybe_unused]] inline std::span<const ::eng::Field> recordFields(const T*) {                                     \
        static constexpr ::eng::Field fields[] = {ENG_EACH(ENG_FIELD, T, __VA_ARGS__){}};                              \
        return {fields, std::size(fields) - 1};                                                                        \
    }
#define NAMES(E, ...)                                                                                                  \
    [[maybe_unused]] inline std::span<const ::eng::EnumName> enumNames(const E*) {                                     \
        static constexpr ::eng::EnumName names[] = {ENG_EACH(ENG_NAME, E, __VA_ARGS__){}};                             \
        return {names, std::size(names) - 1};                                                                          \
    }
#define ENG_FIELD(T, member) {#member, offsetof(T, member), &::eng::typeOf<decltype(T::member)>},
#define ENG_NAME(E, member) {#member, static_cast<std::int64_t>(E::member)},

namespace eng {
FIELDS(Vec2, x, y)
FIELDS(Vec3, x, y, z)
FIELDS(Int2, x, y)
FIELDS(Int3, x, y, z)
FIELDS(Rect, x, y, width, height)
FIELDS(Colour, r, g, b, a)
bool setColour(void* colour, std::string_view text);
std::string colourText(const void* colour);
template <class T> constexpr Type vectorType{.kind = Type::Vector, .fields = fieldsOf<T>};
template <> inline constexpr Type typeFor<Vec2> = vectorType<Vec2>;
template <> inline constexpr Type typeFor<Vec3> = vectorType<Vec3>;
template <> inline constexpr Type typeFor<Int2> = vectorType<Int2>;
template <> inline constexpr Type typeFor<Int3> = vectorType<Int3>;
template <> inline constexpr Type typeFor<Rect> = vectorType<Rect>;
template <> inline constexpr Type typeFor<Colour>{
    .kind = Type::Vector, .fields = fieldsOf<Colour>, .setText = setColour, .getText = colourText};
template <> inline constexpr Type typeFor<Curve> = typeFor<std::vector<Vec2>>;  // its keys: 0,1;0.5,2

template <class T> std::span<const Field> fieldsOf() { return recordFields((const T*)nullptr); }

template <class E> std::string_view nameOf(E value) {
    for (const auto& name : enumNames((const E*)nullptr))
        if (name.value == static_cast<std::int64_t>(value)) return name.name;
    return {};
}
template <class E> std::optional<E> named(std::string_view text) {
    for (const auto& name : enumNames((const E*)nullptr))
        if (name.name == text) return static_cast<E>(name.value);
    return {};
}

template <class T> std::string toJson(const T& value) {
    std::string json;
    writeJson(json, &value, typeOf<T>());
    return json;
}
template <class T> bool fromJson(std::string_view json, T& value, bool strict) {
    return readJson(json, &value, typeOf<T>(), strict);
}
template <class J, class T>
requires(std::is_same_v<J, Json>) bool fromJson(const J& json, T& value, bool strict) {
    return readJson(json, &value, typeOf<T>(), strict);
}
}
