#pragma once

#include "meta/model/Records.h"

// Rewards: what a drop table gives, how it is granted, and how its cells look. A reward is an id and a count, and the
// range of the id tells what it is.
namespace ZavUroz {

struct DropResult {
    ItemCounts items;
    std::vector<int> hits;  // the random rows that were drawn, from 0
};

namespace RewardTools {

RewardType GetRewardTypeById(int id);

// Draws from a table. Nothing is granted yet.
DropResult RollDrop(int dropId);

void MergeIntDic(ItemCounts& into, const ItemCounts& more);

void ReceiveCommonItemDict(const ItemCounts&, std::string_view reason);  // grants them all

}
}
