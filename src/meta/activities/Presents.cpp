#include "meta/activities/Presents.h"

#include "data/LocalDataManager.h"
#include "meta/items/RewardTools.h"
#include "meta/shop/Goods.h"

namespace ZavUroz {
using enum TaskDefine::TaskBoxState;

TaskDefine::TaskBoxState Presents::StateOf(int place) const {
    if (std::ranges::count(*Taken, place)) return Opened;
    return Reached >= Rows.at(std::size_t(place)).at(0) ? Available : Deficiency;
}

bool Presents::HasEarned() const {
    for (int place = 0; place < std::ssize(Rows); place++)
        if (StateOf(place) == Available) return true;
    return false;
}

std::vector<RewardShow> Presents::Take(int place) const {
    if (place >= std::ssize(Rows) || StateOf(place) != Available) return {};
    const Ints& present = Rows[std::size_t(place)];
    if (!Goods::CanGiveDrop(present.at(1))) return {};  // it waits for its table
    Taken.Edit().push_back(place);
    auto got = RewardTools::ReceiveDrop(present.at(1), Why);
    LocalDataManager::Ins().CheckSave();
    Report(Reached, present[0]);
    return got;
}

std::vector<RewardShow> Presents::TakeAll() const {
    std::vector<RewardShow> got;
    for (int place = 0; place < std::ssize(Rows); place++)
        for (const auto& gift : Take(place)) RewardTools::RewardShowsMerge(got, gift);
    return got;
}

}
