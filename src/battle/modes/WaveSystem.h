#pragma once

#include "battle/Define.h"

namespace DAded {
struct Wave {  // one wave, and who is in it; the row's numbers count from 1 into these lists
    const ZavUroz::XWaveCfg* row{};
    ZavUroz::Ints monsters{}, coins{}, scores{};  // what each pays; empty: experience
    ZavUroz::IntRows creatRate{};                 // the row's own; a story may change it
    int Seconds() const;                          // until the last one has come
};

// Sends the monsters of a wave when their time has come. It counts fighting time in whole seconds.
class WaveSystem {
public:
    std::vector<Wave> All;
    void Load(int waveId, const ZavUroz::Ints& monsters);  // all rows of a set, in order
    void Start(BaseBattle&, int wave);                     // from its first second: who was still to come is forgotten
    void Frame(BaseBattle&, float dt);
    bool IsSent() const { return Time > All.at(std::size_t(CurrentWaveIndex)).Seconds(); }
    bool IsEnd() const;                // after a second's tick nobody was left
    int CurrentWaveIndex{}, Time{-1};  // from 0; seconds of this wave
    bool IsIdle{};                     // waits for a story
};
}
