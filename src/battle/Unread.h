#pragma once

#include "data/DataBlock.h"
#include "engine/base.h"
#include "engine/events.h"

#include <fmt/format.h>

// What an earlier battle kept and told: a record of the one that is fought, maps laid out in tiles, events, its
// colours. Stored data, map files and the numbers of events keep their places for them, and nothing reads these today.
namespace ZavUroz {

namespace GameConfig {
namespace Combat {  // a struck monster lights up
inline constexpr float flashTime = 0.2f, flashAlpha = 1, flashPower = 2;
}
namespace PotatoStory {
inline constexpr int PreWave = 3, LeastCount = 2;
}
}

struct BondsSkillEvent {
    int Index{};
};

namespace EventConfig {
inline constexpr eng::Event<> Sprint{1200};
inline constexpr eng::Event<> Runaway{1210};
inline constexpr eng::Event<> BagStartDrag{1801};
inline constexpr eng::Event<> BagEndDrag{1802};
inline constexpr eng::Event<ZavUroz::BondsSkillEvent> BondsSkillPlayerRelease{1803};
inline constexpr eng::Event<ZavUroz::BondsSkillEvent> BondsSkillOpponentRelease{1804};
}

}
namespace DAded {

namespace QualityColor {  // of frames and names
constexpr const char* GetColor(int quality) {
    constexpr const char* fromGreen[]{"#67c267", "#15aaff", "#9228ff", "#ffab33", "#ff0c0c"};
    return quality >= 2 && quality <= 6 ? fromGreen[quality - 2] : "#5881b1";
}
constexpr const char* GetColorInBattle(int quality) { return quality == 2 ? "#00ff9e" : GetColor(quality); }
}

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
