#pragma once

#include "engine/base.h"

#include <array>
#include <cstddef>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <span>
#include <type_traits>

namespace eng {
using Json = nlohmann::ordered_json;

struct Type;
struct Field {
    std::string_view name;
    std::size_t at;  // bytes from the start of the record
    const Type& (*type)();
};
struct EnumName {
    std::string_view name;
    std::int64_t value;
};

// What a member is made of. Readers and writers walk these descriptions, so they are compiled once, not for each
// record. A type with a form of its own specialises typeFor:
//   template<> inline constexpr Type typeFor<PicturePtr>{.kind = Type::Asset, .setText = …, .getText = …};
struct Type {
    enum Kind { Bool, Int, Int64, Float, Double, Text, Enum, Vector, List, Map, Record, Object, Asset, Own } kind;
    std::uint8_t size{};  // bytes of a whole number
    bool isSigned{};

    const Type& (*item)(){};                 // List, Map
    const Type& (*key)(){};                  // Map
    std::span<const Field> (*fields)(){};    // Record, Vector
    std::span<const EnumName> (*names)(){};  // Enum, when listed with NAMES

    using Visit = std::function<void(const void* key, const void* item)>;  // a list has no keys
    using Fill = std::function<void(std::size_t index, void* item)>;
    using SetKey = std::function<bool(void* key)>;
    void (*each)(const void* container, const Visit&){};
    void (*fill)(void* list, std::size_t count, const Fill&){};  // so many new items take the place of the old ones
    void (*clear)(void* map){};
    void* (*entry)(void* map, const SetKey&){};  // the item under that key, found or new; null when SetKey refuses

    // Own forms. One that has only a text is written to JSON as that text.
    bool (*setText)(void* member, std::string_view text){};  // false = bad text
    std::string (*getText)(const void* member){};
    bool (*readJson)(void* member, const Json&){};  // false = mistyped
    void (*writeJson)(const void* member, std::string& json){};
};

template <class T> constexpr Type plainType() {
    if constexpr (std::is_same_v<T, bool>) {
        return {.kind = Type::Bool, .size = 1};
    } else if constexpr (std::is_integral_v<T>) {
        return {.kind = sizeof(T) == 8 ? Type::Int64 : Type::Int, .size = sizeof(T), .isSigned = std::is_signed_v<T>};
    } else if constexpr (std::is_same_v<T, float>) {
        return {.kind = Type::Float};
    } else if constexpr (std::is_same_v<T, double>) {
        return {.kind = Type::Double};
    } else if constexpr (std::is_same_v<T, std::string>) {
        return {.kind = Type::Text};
    } else if constexpr (std::is_enum_v<T>) {
        Type type{.kind = Type::Enum, .size = sizeof(T), .isSigned = std::is_signed_v<std::underlying_type_t<T>>};
        if constexpr (requires(const T* e) { enumNames(e); }) type.names = [] { return enumNames((const T*)nullptr); };
        return type;
    } else {
        static_assert(
            requires(const T* record) { recordFields(record); }, "this type needs a FIELDS line");
        return {.kind = Type::Record, .fields = [] { return recordFields((const T*)nullptr); }};
    }
}

template <class T> inline constexpr Type typeFor = plainType<T>();
template <class T> const Type& typeOf() { return typeFor<T>; }

template <class L> void eachItem(const void* list, const Type::Visit& visit) {
    for (const auto& item : *static_cast<const L*>(list)) visit(nullptr, &item);
}
template <class T> void fillVector(void* list, std::size_t count, const Type::Fill& fill) {
    auto& items = *static_cast<std::vector<T>*>(list);
    items.clear();
    items.resize(count);
    for (std::size_t i = 0; i < count; i++) {
        if constexpr (std::is_same_v<T, bool>) {  // its items have no address
            bool item{};
            fill(i, &item);
            items[i] = item;
        } else {
            fill(i, &items[i]);
        }
    }
}
template <class T, std::size_t N> void fillArray(void* list, std::size_t count, const Type::Fill& fill) {
    auto& items = *static_cast<std::array<T, N>*>(list);
    items = {};
    for (std::size_t i = 0; i < std::min(count, N); i++) fill(i, &items[i]);
}
template <class T> inline constexpr Type typeFor<std::vector<T>>{
    .kind = Type::List, .item = typeOf<T>, .each = eachItem<std::vector<T>>, .fill = fillVector<T>};
template <class T, std::size_t N> inline constexpr Type typeFor<std::array<T, N>>{
    .kind = Type::List, .item = typeOf<T>, .each = eachItem<std::array<T, N>>, .fill = fillArray<T, N>};

template <class M> void eachEntry(const void* map, const Type::Visit& visit) {
    for (const auto& [key, item] : *static_cast<const M*>(map)) visit(&key, &item);
}
template <class M> void clearMap(void* map) { *static_cast<M*>(map) = M{}; }
template <class M, class K> void* mapEntry(void* map, const Type::SetKey& setKey) {
    K key{};
    return setKey(&key) ? &(*static_cast<M*>(map))[key] : nullptr;
}
template <class M, class K, class V> inline constexpr Type mapType{.kind = Type::Map,
                                                                   .item = typeOf<V>,
                                                                   .key = typeOf<K>,
                                                                   .each = eachEntry<M>,
                                                                   .clear = clearMap<M>,
                                                                   .entry = mapEntry<M, K>};
template <class K, class V> inline constexpr Type typeFor<std::map<K, V>> = mapType<std::map<K, V>, K, V>;
template <class K, class V> inline constexpr Type typeFor<OrderedMap<K, V>> = mapType<OrderedMap<K, V>, K, V>;

// For those that walk the descriptions.
inline void* memberOf(void* record, const Field& field) { return static_cast<std::byte*>(record) + field.at; }
inline const void* memberOf(const void* record, const Field& field) {
    return static_cast<const std::byte*>(record) + field.at;
}
template <class F> bool withWidth(const Type& type, F f) {  // calls f with a whole number as wide as the member
    switch (type.size) {
    case 1: return type.isSigned ? f(std::int8_t{}) : f(std::uint8_t{});
    case 2: return type.isSigned ? f(std::int16_t{}) : f(std::uint16_t{});
    case 4: return type.isSigned ? f(std::int32_t{}) : f(std::uint32_t{});
    default: return type.isSigned ? f(std::int64_t{}) : f(std::uint64_t{});
    }
}
}

// ENG_EACH(f, T, a, b, …) gives f(T, a) f(T, b) …: sixteen at a time, and the rest when the text is scanned again.
#define ENG_EACH(f, T, ...) __VA_OPT__(ENG_SCAN(ENG_EACH1(f, T, __VA_ARGS__)))
#define ENG_SCAN(...) ENG_SCAN4(ENG_SCAN4(ENG_SCAN4(ENG_SCAN4(__VA_ARGS__))))
#define ENG_SCAN4(...) ENG_SCAN1(ENG_SCAN1(ENG_SCAN1(ENG_SCAN1(__VA_ARGS__))))
#define ENG_SCAN1(...) __VA_ARGS__
#define ENG_NONE ()
#define ENG_AGAIN() ENG_EACH1
#define ENG_EACH1(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH2(f, T, __VA_ARGS__))
#define ENG_EACH2(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH3(f, T, __VA_ARGS__))
#define ENG_EACH3(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH4(f, T, __VA_ARGS__))
#define ENG_EACH4(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH5(f, T, __VA_ARGS__))
#define ENG_EACH5(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH6(f, T, __VA_ARGS__))
#define ENG_EACH6(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH7(f, T, __VA_ARGS__))
#define ENG_EACH7(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH8(f, T, __VA_ARGS__))
#define ENG_EACH8(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH9(f, T, __VA_ARGS__))
#define ENG_EACH9(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH10(f, T, __VA_ARGS__))
#define ENG_EACH10(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH11(f, T, __VA_ARGS__))
#define ENG_EACH11(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH12(f, T, __VA_ARGS__))
#define ENG_EACH12(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH13(f, T, __VA_ARGS__))
#define ENG_EACH13(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH14(f, T, __VA_ARGS__))
#define ENG_EACH14(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH15(f, T, __VA_ARGS__))
#define ENG_EACH15(f, T, a, ...) f(T, a) __VA_OPT__(ENG_EACH16(f, T, __VA_ARGS__))
#define ENG_EACH16(f, T, a, ...) f(T, a) __VA_OPT__(ENG_AGAIN ENG_NONE(f, T, __VA_ARGS__))
