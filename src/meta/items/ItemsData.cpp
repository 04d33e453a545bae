#include "meta/items/ItemsData.h"

#include "data/TableManager.h"
#include "meta/items/Define.h"
#include "meta/tables/ItemTables.h"

namespace ZavUroz {

ItemsData::ItemsData() : DataBlock("Items_DB") {
    auto& counts = ItemsDic.Edit();
    for (const auto& item : TableManager::Ins().Rows<ItemsCfg>()) counts[item.ID] = 0;
    for (auto [item, count] : GameConfig::WarehouseInitRes) counts[item] = count;
}

int ItemsData::GetNumById(int item) {
    if (const auto* count = ItemsDic->find(item)) return std::max(0, eng::clampInt(double(*count)));
    ItemsDic.Edit()[item] = 0;
    return 0;
}

int ItemsData::Add(int item, int more) {
    int count = std::max(0, eng::clampInt(double(GetNumById(item)) + more));
    ItemsDic.Edit()[item] = count;
    return count;
}

}
