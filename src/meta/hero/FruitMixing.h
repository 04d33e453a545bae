#pragma once

#include "meta/common/Records.h"

// Too many equal fruits become better ones, and one fruit can become another of its colour.
namespace ZavUroz::FruitMixing {

struct Plan {
    ItemCounts Used, Made;  // fruits
};
Plan PlanMix(int tree);  // what hangs on the tree stays there; nothing made: there are too few
bool Mix(const Plan&);   // false: what it uses is no longer there, and nothing has happened
int Refine(int fruit);   // pays, and answers the new fruit; 0: it cannot be paid, or there is no other one
ItemCounts RefineCost(int fruit);
std::vector<int> RefineResults(int fruit);  // what it can become

}
