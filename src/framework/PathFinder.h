#pragma once

#include "engine/task.h"

#include <map>

namespace Tessel {

// One cell of a grid that can be walked on.
struct AStarNode {
    eng::Int2 Pos;
    bool IsCanWalk{true};
    int Weight{};  // extra cost
    int G{}, H{};  // cost from the start, estimate to the target
    AStarNode* Parent{};
    int F() const { return G + H + Weight; }
};

struct AStarOrder {
    bool operator()(eng::Int2 a, eng::Int2 b) const { return a.x != b.x ? a.x < b.x : a.y < b.y; }
};
using AStarMap = std::map<eng::Int2, AStarNode, AStarOrder>;

// The cheapest way over the grid, diagonals included, from the first step to the target. Empty: no way, or already
// there. Nobody asks for one today.
std::vector<AStarNode*> FindPath(eng::Int2 start, eng::Int2 target, AStarMap&);
// The same on the worker, over the grid as it is now.
eng::Task<std::vector<eng::Int2>> ThreadFindPath(eng::Int2 start, eng::Int2 target, AStarMap);

}
