#pragma once

#include "framework/BaseManager.h"
#include "meta/tables/CommonTables.h"
#include "meta/tables/GlobalConfig.h"

#include <set>
#include <unordered_map>

namespace MainGame {

// The value of one setting: rows of items, converted where they are read. What is missing or is no number reads as 0 or
// empty, and is logged once.
class GlobalValue {
public:
    GlobalValue(std::string_view key, const ZavUroz::TextRows& rows) : key_(key), rows_(rows) {}

    int Int(std::size_t item = 0) const;  // of the first row
    float Float(std::size_t item = 0) const;
    std::string Text(std::size_t item = 0) const;
    ZavUroz::Ints Ints(std::size_t row = 0) const;
    ZavUroz::Floats Floats(std::size_t row = 0) const;
    ZavUroz::IntRows IntRows() const;
    ZavUroz::FloatRows FloatRows() const;
    const ZavUroz::TextRows& TextRows() const { return rows_; }

private:
    template <class T> T Read(const std::string& text) const;
    template <class T> T Item(std::size_t item) const;
    template <class T> std::vector<T> Row(std::size_t row) const;
    template <class T> std::vector<std::vector<T>> Rows() const;

    std::string_view key_;
    const ZavUroz::TextRows& rows_;
};

// The settings of the rules, by name.
//
//   int free = DataManager::GlobalCfgs(GlobalConfig::DailyFreeTimes).Int();
class DataManager : public BaseManager<DataManager> {
public:
    static GlobalValue GlobalCfgs(ZavUroz::GlobalConfig key) { return GlobalCfgs(eng::nameOf(key)); }
    static GlobalValue GlobalCfgs(std::string_view key) { return Ins().Find(key); }

private:
    friend class GlobalValue;
    GlobalValue Find(std::string_view key);
    void Complain(std::string_view key, std::string_view what);

    std::unordered_map<std::string_view, const ZavUroz::GlobalCfg*> rows_;
    std::set<std::string, std::less<>> complaints_;
};

}
