#include "engine/fields.h"
#include "engine/text.h"

#include <charconv>
#include <cmath>
#include <cstring>

namespace eng {
const Field* findField(std::span<const Field> fields, std::string_view name, bool anyCase) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    for (const auto& field : fields)
        if (anyCase ? std::ranges::equal(field.name, name, {}, lower, lower) : field.name == name) return &field;
    return nullptr;
}

namespace {
void appendWhole(std::string& text, const void* member, const Type& type) {
    withWidth(type, [&](auto value) {
        char buffer[24];
        std::memcpy(&value, member, sizeof value);
        text.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
        return true;
    });
}

template <class N> void appendReal(std::string& text, N value) {
    char buffer[32];
    text.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
}

template <class N> bool parseNumber(std::string_view text, N& value) {
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc{} && end == text.data() + text.size();
}

bool setWhole(void* member, const Type& type, std::string_view text) {
    return withWidth(type, [&](auto value) {
        const bool good = parseNumber(trimmed(text), value);
        if (good) std::memcpy(member, &value, sizeof value);
        return good;
    });
}

template <class N> bool setReal(void* member, std::string_view text) {
    N value{};
    const bool good = parseNumber(trimmed(text), value) && std::isfinite(value);
    if (good) *static_cast<N*>(member) = value;
    return good;
}

bool setBool(void* member, std::string_view text) {
    text = trimmed(text);
    const bool yes = text == "yes" || text == "1" || text == "true" || text == "True" || text == "TRUE";
    const bool no = text == "no" || text == "0" || text == "false" || text == "False" || text == "FALSE";
    if (yes || no) *static_cast<bool*>(member) = yes;
    return yes || no;
}

bool setEnum(void* member, const Type& type, std::string_view text) {
    text = trimmed(text);
    if (type.names)
        for (const auto& name : type.names())
            if (name.name == text) return setWhole(member, type, std::to_string(name.value));
    return setWhole(member, type, text);
}

void empty(void* member, const Type& type) {
    switch (type.kind) {
    case Type::Bool:
    case Type::Int:
    case Type::Int64:
    case Type::Enum: std::memset(member, 0, type.size); break;
    case Type::Float: *static_cast<float*>(member) = 0; break;
    case Type::Double: *static_cast<double*>(member) = 0; break;
    case Type::Text: static_cast<std::string*>(member)->clear(); break;
    case Type::List: type.fill(member, 0, {}); break;
    case Type::Map: type.clear(member); break;
    case Type::Vector:
    case Type::Record:
        for (const auto& field : type.fields()) empty(memberOf(member, field), field.type());
        break;
    case Type::Object:
    case Type::Asset:
    case Type::Own:
        if (type.setText) type.setText(member, {});
        break;
    }
}

// A cell is divided by "|" first, its parts by ";" and theirs by ",". A list of plain values needs no "|".
constexpr std::string_view dividers = "|;,";

std::size_t firstDivider(const Type& type) {
    if (type.kind == Type::Map) return 0;
    if (type.kind != Type::List) return 1;
    const auto item = type.item().kind;
    return item == Type::List || item == Type::Map || item == Type::Record || item == Type::Object ? 0 : 1;
}

std::vector<std::string_view> parts(std::string_view text, std::size_t level) {
    std::vector<std::string_view> list;
    while (level < dividers.size()) {
        const auto end = text.find(dividers[level]);
        list.push_back(text.substr(0, end));
        if (end == text.npos) return list;
        text.remove_prefix(end + 1);
    }
    return {text};
}

bool setParts(void* member, const Type& type, std::string_view text, std::size_t level);

// An empty part of a record leaves its default; an empty part of a list of numbers is a slip.
bool setFields(void* record, const Type& type, std::string_view text, std::size_t level) {
    const auto fields = type.fields();
    const auto values = parts(text, level);
    bool good = values.size() <= fields.size();
    for (std::size_t i = 0; i < std::min(values.size(), fields.size()); i++)
        if (!values[i].empty()) good &= setParts(memberOf(record, fields[i]), fields[i].type(), values[i], level + 1);
    return good;
}

bool setParts(void* member, const Type& type, std::string_view text, std::size_t level) {
    if (type.setText) return type.setText(member, text);
    switch (type.kind) {
    case Type::Bool: return setBool(member, text);
    case Type::Int:
    case Type::Int64: return setWhole(member, type, text);
    case Type::Float: return setReal<float>(member, text);
    case Type::Double: return setReal<double>(member, text);
    case Type::Text: *static_cast<std::string*>(member) = text; return true;
    case Type::Enum: return setEnum(member, type, text);
    case Type::Vector: return setFields(member, type, text, dividers.size() - 1);
    case Type::Record: return setFields(member, type, text, level);
    case Type::List: {
        if (text.empty()) return type.fill(member, 0, {}), true;
        const auto items = parts(text, level);
        bool good = true;
        type.fill(member, items.size(),
                  [&](std::size_t i, void* item) { good &= setParts(item, type.item(), items[i], level + 1); });
        return good;
    }
    case Type::Map: {
        type.clear(member);
        if (text.empty()) return true;
        bool good = true;
        for (const auto part : parts(text, level)) {
            const auto end = part.find(dividers[std::min(level + 1, dividers.size() - 1)]);
            void* item =
                type.entry(member, [&](void* key) { return setParts(key, type.key(), part.substr(0, end), 0); });
            good &= item && end != part.npos && setParts(item, type.item(), part.substr(end + 1), level + 1);
        }
        return good;
    }
    case Type::Object:
    case Type::Asset:
    case Type::Own: break;
    }
    return false;
}

void appendText(std::string& text, const void* member, const Type& type, std::size_t level) {
    auto divide = [&, first = true](std::size_t at) mutable {
        if (!first) text += dividers[std::min(at, dividers.size() - 1)];
        first = false;
    };
    if (type.getText) {
        text += type.getText(member);
        return;
    }
    switch (type.kind) {
    case Type::Bool: text += *static_cast<const bool*>(member) ? "yes" : "no"; break;
    case Type::Int:
    case Type::Int64: appendWhole(text, member, type); break;
    case Type::Float: appendReal(text, *static_cast<const float*>(member)); break;
    case Type::Double: appendReal(text, *static_cast<const double*>(member)); break;
    case Type::Text: text += *static_cast<const std::string*>(member); break;
    case Type::Enum: {
        std::string value;
        appendWhole(value, member, type);
        if (type.names)
            for (const auto& name : type.names())
                if (std::to_string(name.value) == value) value = name.name;
        text += value;
        break;
    }
    case Type::Vector:
    case Type::Record:
        if (type.kind == Type::Vector) level = dividers.size() - 1;
        for (const auto& field : type.fields()) {
            divide(level);
            appendText(text, memberOf(member, field), field.type(), level + 1);
        }
        break;
    case Type::List:
    case Type::Map:
        type.each(member, [&](const void* key, const void* item) {
            divide(level);
            if (key) {
                appendText(text, key, type.key(), level + 1);
                text += dividers[std::min(level + 1, dividers.size() - 1)];
            }
            appendText(text, item, type.item(), level + 1);
        });
        break;
    case Type::Object:
    case Type::Asset:
    case Type::Own: break;
    }
}
}

bool setText(void* member, const Type& type, std::string_view text) {
    const bool good = !text.empty() && setParts(member, type, text, firstDivider(type));
    if (!good) empty(member, type);
    return good || text.empty();
}

std::string getText(const void* member, const Type& type) {
    std::string text;
    appendText(text, member, type, firstDivider(type));
    return text;
}

bool setColour(void* colour, std::string_view text) {
    text = trimmed(text);
    const bool good = (text.size() == 7 || text.size() == 9) && text[0] == '#' &&
                      text.find_first_not_of("0123456789abcdefABCDEF", 1) == text.npos;
    if (good) *static_cast<Colour*>(colour) = Colour::of(text);
    return good;
}

std::string colourText(const void* colour) {
    const auto& [r, g, b, a] = *static_cast<const Colour*>(colour);
    std::string text = "#";
    for (const float part : {r, g, b, a}) {
        const int value = static_cast<int>(std::lround(std::clamp(part, 0.f, 1.f) * 255));
        text += "0123456789ABCDEF"[value / 16];
        text += "0123456789ABCDEF"[value % 16];
    }
    return text.ends_with("FF") ? text.substr(0, 7) : text;
}

std::vector<std::vector<std::string>> readCells(std::string_view text, char separator) {
    std::vector<std::vector<std::string>> lines;
    const auto isEnd = [separator](char c) { return c == separator || c == '\n'; };
    for (std::size_t at = 0; at < text.size();) {
        auto& line = lines.emplace_back();
        if (lines.size() > 1) line.reserve(lines.front().size());
        for (bool more = true; more; at++) {
            auto& cell = line.emplace_back();
            const auto quote = at + (text.substr(at).starts_with(" \"") ? 1 : 0);
            if (quote < text.size() && text[quote] == '"') {
                auto from = quote + 1;
                auto to = text.find('"', from);
                for (; to != text.npos && text.substr(to + 1).starts_with('"'); to = text.find('"', from)) {
                    cell += text.substr(from, to + 1 - from);
                    from = to + 2;
                }
                if (to == text.npos) {
                    cell.clear();  // never closed: the quote is a part of the text
                } else {
                    cell += text.substr(from, to - from);
                    at = to + 1;
                }
            }
            const std::size_t end = std::find_if(text.begin() + at, text.end(), isEnd) - text.begin();
            cell += text.substr(at, end - at);
            at = end;
            more = at < text.size() && text[at] == separator;
        }
    }
    return lines;
}
}
