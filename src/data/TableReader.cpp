#include "data/TableReader.h"

namespace Tessel {
namespace {

using Line = std::vector<std::string>;

std::vector<const eng::Field*> FieldsOf(const Line& header, std::span<const eng::Field> fields) {
    std::vector<const eng::Field*> columns;
    for (const auto& name : header) {
        std::string_view column = name;
        if (column.ends_with('\r')) column.remove_suffix(1);
        columns.push_back(eng::findField(fields, column, true));
    }
    return columns;
}

// The text of a line's key in one form, so that " 7" and "7" are the same row. Empty: there is none.
std::string KeyOf(const std::string& cell, const eng::Type& type) {
    if (type.kind == eng::Type::Text) return cell;
    int number{};
    return !cell.empty() && eng::setText(&number, type, cell) ? std::to_string(number) : std::string();
}

}

std::map<std::string, const TableType*>& Tables() {
    static std::map<std::string, const TableType*> tables;
    return tables;
}

std::string TableType::Name() const {
    auto name = eng::typeName(rowClass);
    name.erase(0, name.rfind(':') + 1);
    return name.ends_with("Cfg") ? name.substr(0, name.size() - 3) : name;
}

bool ReadTable(std::string_view text, const eng::Type& list, void* rows,
               const std::function<void(const TableSlip&)>& onSlip) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // of editors that mark their files
    const auto fields = list.item().fields();
    const auto lines = eng::readCells(text, '^');
    if (lines.empty()) return false;
    const auto& header = lines.front();
    const auto columns = FieldsOf(header, fields);
    if (columns.front() != &fields.front()) return false;
    for (std::size_t i = 0; i < columns.size(); i++)
        if (!columns[i]) onSlip({TableSlip::UnknownColumn, 1, header[i], {}});
    for (const auto& field : fields)
        if (std::ranges::find(columns, &field) == columns.end())
            onSlip({TableSlip::MissingColumn, 1, std::string(field.name), {}});

    struct Row {
        int line;
        const Line* cells;
    };
    std::vector<Row> found;
    std::unordered_map<std::string, std::size_t> places;
    int at = 1;
    for (std::size_t i = 0; i < lines.size(); i++) {
        const int line = at++;
        for (const auto& cell : lines[i]) at += static_cast<int>(std::ranges::count(cell, '\n'));
        if (i < 2 || lines[i].front().starts_with("# ")) continue;
        const auto key = KeyOf(lines[i].front(), fields.front().type());
        if (key.empty()) {
            onSlip({TableSlip::NoKey, line, header.front(), lines[i].front()});
            continue;
        }
        const auto [place, isNew] = places.emplace(key, found.size());
        if (!isNew) onSlip({TableSlip::SameKey, line, header.front(), key});
        if (lines[i].size() > columns.size()) onSlip({TableSlip::TooManyCells, line, {}, lines[i].back()});
        if (isNew)
            found.push_back({line, &lines[i]});
        else
            found[place->second] = {line, &lines[i]};
    }

    list.fill(rows, found.size(), [&](std::size_t i, void* row) {
        const auto& [line, cells] = found[i];
        for (std::size_t c = 0; c < std::min(cells->size(), columns.size()); c++) {
            const auto* field = columns[c];
            if (field && !eng::setText(eng::memberOf(row, *field), field->type(), (*cells)[c]))
                onSlip({TableSlip::BadCell, line, header[c], (*cells)[c]});
        }
    });
    return true;
}

}
