#pragma once

#include "engine/app.h"
#include "engine/fields.h"
#include "framework/Names.h"

#include <set>
#include <unordered_map>

namespace Tessel {

struct TableType;                               // how the rows of one class are made
template <class T> const TableType& TableOf();  // made by TABLE(XWaveCfg) in one source file: see TableReader.h

// The balance data of the game. The rows of XWaveCfg stand in the file Table/XWave.csv; a file of that name in the
// folder "hotfix" beside the saved data takes its place. A table is read when it is asked for first, and stays as it
// is.
//
//   const XWaveCfg* wave = TableManager::Ins().Row<XWaveCfg>(id);               none: logged once
//   for (const ItemsCfg& item : TableManager::Ins().Rows<ItemsCfg>()) …         in the order of the file
class TableManager {
public:
    static TableManager& Ins() { return eng::ins<TableManager>(); }

    // The row whose first column is the key. Find is for rows that may be missing.
    template <class T, class K> const T* Row(const K& key) {
        return static_cast<const T*>(Look(TableOf<T>(), key, true));
    }
    template <class T, class K> const T* Find(const K& key) {
        return static_cast<const T*>(Look(TableOf<T>(), key, false));
    }
    template <class T> const std::vector<T>& Rows() {
        return *static_cast<const std::vector<T>*>(Load(TableOf<T>()).rows.get());
    }
    void ReadNow(const TableType& type) { Load(type); }  // for whoever looks for slips before they matter

private:
    struct Table {
        std::shared_ptr<void> rows;  // std::vector<T>
        std::unordered_map<std::string, const void*> byText;
        std::unordered_map<int, const void*> byNumber;
    };
    const Table& Load(const TableType&);
    bool Read(const TableType&, const std::string& file, std::string_view text, Table&);

    const void* Look(const TableType&, int key, bool mustExist);
    const void* Look(const TableType&, std::string_view key, bool mustExist);
    template <class E>
    requires std::is_enum_v<E>
    const void* Look(const TableType& type, E key, bool mustExist) {
        return Look(type, static_cast<int>(key), mustExist);
    }
    const void* Missing(const TableType&, const std::string& key, bool mustExist);

    std::unordered_map<const TableType*, Table> tables_;
    std::set<std::pair<const TableType*, std::string>> logged_;
};
}
