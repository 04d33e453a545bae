#include "framework/PathFinder.h"

#include <cstdlib>
#include <set>

namespace Tessel {
namespace {

struct Step {
    int x, y, cost;
};
constexpr Step steps[] = {{0, 1, 10},  {0, -1, 10}, {-1, 0, 10},  {1, 0, 10},
                          {-1, 1, 14}, {1, 1, 14},  {-1, -1, 14}, {1, -1, 14}};

int Estimate(eng::Int2 from, eng::Int2 to) { return (std::abs(to.x - from.x) + std::abs(to.y - from.y)) * 10; }

AStarNode* NodeAt(AStarMap& map, eng::Int2 at) {
    auto node = map.find(at);
    return node == map.end() ? nullptr : &node->second;
}

}

std::vector<AStarNode*> FindPath(eng::Int2 start, eng::Int2 target, AStarMap& map) {
    AStarNode *first = NodeAt(map, start), *last = NodeAt(map, target);
    if (!first || !last || first == last) return {};
    first->G = 0;
    first->H = Estimate(start, target);
    first->Parent = nullptr;

    std::vector<AStarNode*> open{first};
    std::set<AStarNode*> closed;
    while (!open.empty()) {
        auto best = std::ranges::min_element(
            open, [](AStarNode* a, AStarNode* b) { return a->F() != b->F() ? a->F() < b->F() : a->H < b->H; });
        AStarNode* node = *best;
        open.erase(best);
        closed.insert(node);
        if (node == last) break;
        for (auto [x, y, cost] : steps) {
            AStarNode* next = NodeAt(map, {node->Pos.x + x, node->Pos.y + y});
            if (!next || !next->IsCanWalk || closed.contains(next)) continue;
            bool isOpen = std::ranges::count(open, next) > 0;
            if (isOpen && node->G + cost >= next->G) continue;
            next->Parent = node;
            next->H = Estimate(next->Pos, target);
            next->G = node->G + cost;
            if (!isOpen) open.push_back(next);
        }
    }
    if (!closed.contains(last)) return {};

    std::vector<AStarNode*> route;
    for (auto* node = last; node != first; node = node->Parent) route.push_back(node);
    std::ranges::reverse(route);
    return route;
}

eng::Task<std::vector<eng::Int2>> ThreadFindPath(eng::Int2 start, eng::Int2 target, AStarMap map) {
    co_return co_await eng::onWorker([start, target, map = std::move(map)]() mutable {
        std::vector<eng::Int2> route;
        for (const auto* node : FindPath(start, target, map)) route.push_back(node->Pos);
        return route;
    });
}

}
