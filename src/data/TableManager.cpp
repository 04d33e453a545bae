#include "data/TableReader.h"

#include "engine/assets.h"
#include "engine/codec.h"
#include "engine/device/device.h"

#include <fmt/format.h>

namespace Tessel {

const TableManager::Table& TableManager::Load(const TableType& type) {
    const auto [place, isNew] = tables_.try_emplace(&type);
    auto& table = place->second;
    if (!isNew) return table;

    table.rows = type.make();
    const auto name = type.Name();
    const auto file = "Table/" + name + ".csv";
    const auto hotfix = eng::readFile(eng::dataPath("hotfix/" + name + ".csv"));
    if (hotfix && !hotfix->empty()) {
        if (Read(type, "hotfix/" + name + ".csv", *hotfix, table)) return table;
        eng::log(eng::Level::Warning, "this hot-fix is no such table, and the shipped one is used: " + name);
    }
    const auto shipped = eng::load<std::string>(file);
    if (!shipped || !Read(type, file, *shipped, table))
        eng::log(eng::Level::Error, fmt::format("未加载名为:{}Cfg的表 (the table cannot be read)", name));
    return table;
}

bool TableManager::Read(const TableType& type, const std::string& file, std::string_view text, Table& table) {
    const auto onSlip = [&](const TableSlip& slip) {
        const auto place = fmt::format("{}:{} {} {}", file, slip.line, slip.column, slip.cell);
        switch (slip.kind) {
        case TableSlip::BadCell: eng::log(eng::Level::Error, "检查配表 (a bad cell) " + place); break;
        case TableSlip::NoKey: eng::log(eng::Level::Warning, "Deserialize error:" + place); break;
        case TableSlip::SameKey:
            eng::log(eng::Level::Warning, "a later row takes the place of this key: " + place);
            break;
        case TableSlip::UnknownColumn: eng::log(eng::Level::Warning, "nothing reads this column: " + place); break;
        case TableSlip::MissingColumn: eng::log(eng::Level::Warning, "this column is missing: " + place); break;
        case TableSlip::TooManyCells: eng::log(eng::Level::Warning, "more cells than columns: " + place); break;
        }
    };
    const auto& list = type.list();
    if (!ReadTable(text, list, table.rows.get(), onSlip)) return false;

    const auto& key = list.item().fields().front();
    list.each(table.rows.get(), [&](const void*, const void* row) {
        const void* value = eng::memberOf(row, key);
        if (key.type().kind == eng::Type::Text)
            table.byText[*static_cast<const std::string*>(value)] = row;
        else
            table.byNumber[*static_cast<const int*>(value)] = row;
    });
    return true;
}

const void* TableManager::Look(const TableType& type, int key, bool mustExist) {
    const auto& rows = Load(type).byNumber;
    const auto row = rows.find(key);
    return row != rows.end() ? row->second : Missing(type, std::to_string(key), mustExist);
}

const void* TableManager::Look(const TableType& type, std::string_view key, bool mustExist) {
    const auto& rows = Load(type).byText;
    const auto row = rows.find(std::string(key));
    return row != rows.end() ? row->second : Missing(type, std::string(key), mustExist);
}

const void* TableManager::Missing(const TableType& type, const std::string& key, bool mustExist) {
    if (mustExist && logged_.emplace(&type, key).second)
        eng::log(eng::Level::Error,
                 fmt::format("{}表中没有ID为{}的数据！ (no such row)", eng::typeName(type.rowClass), key));
    return nullptr;
}

}
