#pragma once

#include "data/DataBlock.h"
#include "engine/base.h"

#include <fmt/format.h>

// What an earlier battle kept: a record of the one that is fought, and maps laid out in tiles. Stored data and map
// files keep their places for them, and nothing reads these today.
namespace DAded {

class BattleRecord : public DataBlock {
public:
    BattleRecord() : DataBlock("BattleRecord_DB") {}
    Prop<int> BattleType{this, "BattleType"}, CurrentWaveIndex{this, "CurrentWaveIndex"},
        BattleState{this, "BattleState"};
};

struct MapPos {
    float MapX{}, MapY{};
};
struct XMapNode {
    int Uid{}, MapXInt{}, MapYInt{};
    std::string TileName{}, PrefabName{};
};
struct XTileMap {
    std::string TilemapName{};
    eng::OrderedMap<std::string, XMapNode> Nodes{};  // by their cell: "3_4_0"
    void AddNode(const XMapNode& node) {             // the first one in a cell stays
        const std::string cell = fmt::format("{}_{}_0", node.MapXInt, node.MapYInt);
        if (!Nodes.has(cell)) Nodes[cell] = node;
    }
};
struct XMap {
    std::vector<MapPos> SpawnDatas{};
    eng::OrderedMap<std::string, XTileMap> MapDatas{};
    std::vector<std::string> AllCanWalkNode{};
    int CanWalkWidth{}, CanWalkDepth{};
};

}
