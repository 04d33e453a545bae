#include "meta/tables/DataManager.h"

#include "data/TableManager.h"

#include <fmt/format.h>

namespace MainGame {
using namespace ZavUroz;

GlobalValue DataManager::Find(std::string_view key) {
    if (rows_.empty())
        for (const GlobalCfg& row : TableManager::Ins().Rows<GlobalCfg>()) rows_.try_emplace(row.Key, &row);
    if (auto found = rows_.find(key); found != rows_.end()) return {found->first, found->second->Num};
    static const ZavUroz::TextRows nothing;
    Complain(key, "is missing");
    return {key, nothing};
}

void DataManager::Complain(std::string_view key, std::string_view what) {
    if (complaints_.emplace(key).second)
        eng::log(eng::Level::Error, fmt::format("The global setting {} {}", key, what));
}

template <class T> T GlobalValue::Read(const std::string& text) const {
    T value{};
    if (text.empty() || !eng::setText(&value, eng::typeOf<T>(), text))
        DataManager::Ins().Complain(key_, fmt::format("has an item that is no number: \"{}\"", text));
    return value;
}

template <class T> T GlobalValue::Item(std::size_t item) const {
    if (!rows_.empty() && item < rows_[0].size()) return Read<T>(rows_[0][item]);
    DataManager::Ins().Complain(key_, "has too few items");
    return {};
}

template <class T> std::vector<T> GlobalValue::Row(std::size_t row) const {
    std::vector<T> items;
    if (row >= rows_.size()) return items;
    for (const auto& text : rows_[row]) items.push_back(Read<T>(text));
    return items;
}

template <class T> std::vector<std::vector<T>> GlobalValue::Rows() const {
    std::vector<std::vector<T>> rows;
    for (std::size_t row = 0; row < rows_.size(); row++) rows.push_back(Row<T>(row));
    return rows;
}

int GlobalValue::Int(std::size_t item) const { return Item<int>(item); }
float GlobalValue::Float(std::size_t item) const { return Item<float>(item); }
std::string GlobalValue::Text(std::size_t item) const { return Item<std::string>(item); }
Ints GlobalValue::Ints(std::size_t row) const { return Row<int>(row); }
Floats GlobalValue::Floats(std::size_t row) const { return Row<float>(row); }
IntRows GlobalValue::IntRows() const { return Rows<int>(); }
FloatRows GlobalValue::FloatRows() const { return Rows<float>(); }

}
