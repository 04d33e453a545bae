#include "engine/fields.h"
#include "engine/text.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>

namespace eng {
namespace {
constexpr std::size_t deepest = 100;

// Builds the tree of a text. The library's own builder compares each key with all before it, which takes minutes for a
// map of very many keys, and it nests without a limit. Of a key that comes twice both stay, and the later one is read
// last.
class Builder : public nlohmann::json_sax<Json> {
public:
    Json root{Json::value_t::discarded};

    bool null() override { return add(nullptr); }
    bool boolean(bool value) override { return add(value); }
    bool number_integer(std::int64_t value) override { return add(value); }
    bool number_unsigned(std::uint64_t value) override { return add(value); }
    bool number_float(double value, const std::string&) override { return add(value); }
    bool string(std::string& text) override { return add(std::move(text)); }
    bool binary(Json::binary_t&) override { return false; }
    bool start_object(std::size_t) override { return add(Json::object(), true); }
    bool start_array(std::size_t) override { return add(Json::array(), true); }
    bool end_object() override { return close(); }
    bool end_array() override { return close(); }
    bool key(std::string& name) override {
        name_ = std::move(name);
        return true;
    }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }

private:
    bool add(Json value, bool opens = false) {
        Json* place = &root;
        if (open_.empty()) {
            root = std::move(value);
        } else if (auto& parent = *open_.back(); parent.is_array()) {
            place = &parent.get_ref<Json::array_t&>().emplace_back(std::move(value));
        } else {
            Json::object_t::Container& members = parent.get_ref<Json::object_t&>();
            place = &members.emplace_back(std::move(name_), std::move(value)).second;
        }
        if (opens) open_.push_back(place);
        return open_.size() <= deepest;
    }
    bool close() {
        open_.pop_back();
        return true;
    }

    std::vector<Json*> open_;
    std::string name_;
};

void writeText(std::string& json, std::string_view text) {
    std::string repaired;
    if (std::ranges::any_of(text, [](char c) { return static_cast<signed char>(c) < 0; }))
        text = repaired = validUtf8(text);
    json += '"';
    for (const char c : text) {
        const auto code = static_cast<unsigned char>(c);
        if (c == '"' || c == '\\')
            (json += '\\') += c;
        else if (c == '\n')
            json += "\\n";
        else if (code < ' ')
            ((json += "\\u00") += "01"[code / 16]) += "0123456789abcdef"[code % 16];
        else
            json += c;
    }
    json += '"';
}

template <class N> void writeNumber(std::string& json, N value) {
    char buffer[32];
    if constexpr (std::is_floating_point_v<N>)
        if (!std::isfinite(value)) return void(json += "null");
    json.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
}

// Remembers the way to a member, to name it when it cannot be read.
struct Way {
    const Way* up{};
    std::string_view name{};
    std::size_t index{};

    std::string text() const {
        const auto own = name.empty() ? std::to_string(index) : std::string(name);
        return up && up->up ? up->text() + "/" + own : own;
    }
};

class Reader {
public:
    bool good{true};

    // False when the value as a whole is of another type: the member is as it was.
    bool read(void* member, const Type& type, const Json& json, const Way& way) {
        if (json.is_null()) return true;
        if (type.readJson ? type.readJson(member, json) : readAs(member, type, json, way)) return true;
        refuse(way, fill("cannot be read ({0}) and keeps its default", json.type_name()));
        return false;
    }

private:
    static constexpr int mostLogged = 20;
    int refused_{};

    void refuse(const Way& way, std::string_view why) {
        good = false;
        if (++refused_ <= mostLogged)
            log(Level::Warning, fill("JSON: {0} {1}", way.up ? way.text() : "the value", why));
    }

    bool readAs(void* member, const Type& type, const Json& json, const Way& way) {
        switch (type.kind) {
        case Type::Bool:
            if (json.is_boolean()) *static_cast<bool*>(member) = json.get<bool>();
            return json.is_boolean();
        case Type::Int:
        case Type::Int64:
        case Type::Enum: return readWhole(member, type, json);
        case Type::Float:
            if (!json.is_number() || std::abs(json.get<double>()) > std::numeric_limits<float>::max()) return false;
            *static_cast<float*>(member) = static_cast<float>(json.get<double>());
            return true;
        case Type::Double:
            if (json.is_number()) *static_cast<double*>(member) = json.get<double>();
            return json.is_number();
        case Type::Text:
            if (json.is_string()) *static_cast<std::string*>(member) = json.get_ref<const std::string&>();
            return json.is_string();
        case Type::Vector:  // also by its text: "1,2.5", "#FFB48A"
            if (json.is_string()) return setText(member, type, json.get_ref<const std::string&>());
            [[fallthrough]];
        case Type::Record: return readRecord(member, type, json, way);
        case Type::List: return readList(member, type, json, way);
        case Type::Map: return readMap(member, type, json, way);
        case Type::Object:
        case Type::Asset:
        case Type::Own:
            return json.is_string() && type.setText && type.setText(member, json.get_ref<const std::string&>());
        }
        return false;
    }

    // 5.0 is a whole number too.
    static bool readWhole(void* member, const Type& type, const Json& json) {
        return withWidth(type, [&](auto value) {
            using N = decltype(value);
            const auto take = [&](auto from) {
                if (!std::in_range<N>(from)) return false;
                value = static_cast<N>(from);
                std::memcpy(member, &value, sizeof value);
                return true;
            };
            if (json.is_number_unsigned()) return take(json.get<std::uint64_t>());
            if (json.is_number_integer()) return take(json.get<std::int64_t>());
            const double real = json.is_number_float() ? json.get<double>() : 0.5;
            return real == std::trunc(real) && std::abs(real) < 9e18 && take(static_cast<std::int64_t>(real));
        });
    }

    // Members mostly come in the order of the record, so the search goes on where the last one was found.
    bool readRecord(void* record, const Type& type, const Json& json, const Way& way) {
        if (!json.is_object()) return false;
        const auto fields = type.fields();
        std::size_t next = 0;
        for (const auto& [name, value] : json.get_ref<const Json::object_t&>()) {
            const Field* field =
                next < fields.size() && fields[next].name == name ? &fields[next] : findField(fields, name);
            if (!field) continue;
            next = field - fields.data() + 1;
            read(memberOf(record, *field), field->type(), value, {&way, field->name});
        }
        return true;
    }

    // An item that cannot be read keeps its place, with the default value.
    bool readList(void* list, const Type& type, const Json& json, const Way& way) {
        if (!json.is_array()) return false;
        type.fill(list, json.size(), [&](std::size_t i, void* item) {
            read(item, type.item(), json[i], {&way, {}, i});
        });
        return true;
    }

    bool readMap(void* map, const Type& type, const Json& json, const Way& way) {
        if (!json.is_object()) return false;
        type.clear(map);
        for (const auto& [name, value] : json.get_ref<const Json::object_t&>()) {
            void* item = type.entry(map, [&](void* key) { return setText(key, type.key(), name); });
            if (item)
                read(item, type.item(), value, {&way, name});
            else
                refuse({&way, name}, "has an unreadable key and is left out");
        }
        return true;
    }
};

void write(std::string& json, const void* member, const Type& type);

void writeFields(std::string& json, const void* record, const Type& type) {
    char before = '{';
    for (const auto& field : type.fields()) {
        json += before;
        before = ',';
        ((json += '"') += field.name) += "\":";
        write(json, memberOf(record, field), field.type());
    }
    json += before == '{' ? "{}" : "}";
}

void writeItems(std::string& json, const void* container, const Type& type) {
    json += type.kind == Type::Map ? '{' : '[';
    const auto start = json.size();
    type.each(container, [&](const void* key, const void* item) {
        if (json.size() > start) json += ',';
        if (key) {
            if (type.key().kind == Type::Text)
                write(json, key, type.key());
            else
                ((json += '"'), write(json, key, type.key()), json += '"');
            json += ':';
        }
        write(json, item, type.item());
    });
    json += type.kind == Type::Map ? '}' : ']';
}

void write(std::string& json, const void* member, const Type& type) {
    if (type.writeJson) return type.writeJson(member, json);
    switch (type.kind) {
    case Type::Bool: json += *static_cast<const bool*>(member) ? "true" : "false"; break;
    case Type::Int:
    case Type::Int64:
    case Type::Enum:
        withWidth(type, [&](auto value) {
            std::memcpy(&value, member, sizeof value);
            writeNumber(json, value);
            return true;
        });
        break;
    case Type::Float: writeNumber(json, *static_cast<const float*>(member)); break;
    case Type::Double: writeNumber(json, *static_cast<const double*>(member)); break;
    case Type::Text: writeText(json, *static_cast<const std::string*>(member)); break;
    case Type::Vector:
    case Type::Record: writeFields(json, member, type); break;
    case Type::List:
    case Type::Map: writeItems(json, member, type); break;
    case Type::Object:
    case Type::Asset:
    case Type::Own:
        if (type.getText)
            writeText(json, type.getText(member));
        else
            json += "null";
        break;
    }
}
}

Json parseJson(std::string_view text) {
    Builder builder;
    if (Json::sax_parse(text.begin(), text.end(), &builder)) return std::move(builder.root);
    // Names typed by players and cut in the middle of a letter must not cost the whole text.
    const auto repaired = validUtf8(text);
    Builder second;
    if (repaired != text && Json::sax_parse(repaired, &second)) return std::move(second.root);
    return Json::value_t::discarded;
}

void writeJson(std::string& json, const void* member, const Type& type) { write(json, member, type); }

bool readJson(const Json& json, void* member, const Type& type, bool strict) {
    Reader reader;
    return !json.is_discarded() && reader.read(member, type, json, {}) && (reader.good || !strict);
}

bool readJson(std::string_view json, void* member, const Type& type, bool strict) {
    return readJson(parseJson(json), member, type, strict);
}
}
