#pragma once

#include "meta/common/Records.h"

// Rewards: what a drop table gives, who gets it, and how it looks. A reward is an id and a count, and the range of the
// id tells what it is.
//
//   ItemCounts found = RewardTools::RollDrop(1001).items;
//   RewardTools::ReceiveCommonItemDict(found, Reason::AFKReward);
namespace ZavUroz {

struct DropResult {
    ItemCounts items;
    std::vector<int> hits;  // the random rows that were drawn, from 0; −1: none of them
};

namespace RewardTools {

RewardType GetRewardTypeById(int id);

// Draw, and grant nothing yet
DropResult RollDrop(int dropId);
ItemCounts CalRandomItems(const ItemCounts&);  // boxes are opened: in their place stands what was in them

// Grant
void ReceiveCommonItemDict(const ItemCounts&, std::string_view reason);
std::vector<RewardShow> ReceiveDrop(int dropId, std::string_view reason);  // what the player has got

// Show
RewardShow GetRewardShowById(int id, int count = 0);
std::vector<RewardShow> CommonItemDict2RewardShowList(const ItemCounts&);
ItemCounts RewardShowList2CommonItemDict(const std::vector<RewardShow>&);
std::vector<RewardShow> GetAllRewardShowListByDrop(int dropId);  // all that a table can give
void RewardShowSortBySortId(std::vector<RewardShow>&);
void RewardShowsMerge(std::vector<RewardShow>&, const RewardShow& more);

void MergeIntDic(ItemCounts& into, const ItemCounts& more);

}
}
