#include "meta/items/ShowSeniorRewardData.h"

#include "meta/items/RewardTools.h"

#include <algorithm>

namespace ZavUroz {

bool ShowSeniorRewardData::Meet(int id) {
    const auto type = RewardTools::GetRewardTypeById(id);
    const auto isKnown = [&](const ShowSeniorRewardItem& item) { return item.type == type && item.id == id; };
    if (std::ranges::any_of(*ShowSeniorRewardItems, isKnown)) return false;
    ShowSeniorRewardItems.Edit().push_back({type, id});
    return true;
}

}
