#pragma once

#include "battle/Define.h"

namespace DAded {
struct Wave {  // one wave, and who is in it; the row's numbers count from 1 into these lists
    const XWaveCfg* row{};
    Ints monsters{}, coins{}, scores{};  // what each pays; empty: experience
    IntRows creatRate{};                 // the row's own; a story may change it
    int fromKills{};                     // comes when so many have fallen, where that counts
    int time{-1};                        // seconds that it has taken so far
    int Milliseconds() const;            // until the last one has come
    int Seconds() const { return Milliseconds() / 1000; }
};

// Sends the monsters of a wave when their time has come. It counts fighting time in whole seconds.
class WaveSystem {
public:
    std::vector<Wave> All;
    void Load(int waveId, const Ints& monsters);  // all rows of a set, in order
    void Start(int wave);                         // from its first second: who was still to come is forgotten
    void Frame(BaseBattle&, float dt);
    bool IsSent() const;
    bool IsEnd() const { return isCalledOff_ || isEnd_; }  // after a second's tick nobody was left
    void End();                                            // whoever was still to come stays at home
    bool IsBossWave() const;
    int TimeLeft() const;              // seconds that all waves take to come, less those that were fought
    int CurrentWaveIndex{}, Time{-1};  // from 0; seconds of this wave
    bool IsIdle{};                     // waits for a story

private:
    struct Newcomer {
        std::int64_t due{};  // ms of the battle's clock
        int monster{};       // place in the wave's lists, from 1
        std::optional<Vec2> at{};
    };
    void Tick(BaseBattle&);
    void Send(BaseBattle&, int monster, int ms, std::optional<Vec2> at = {});
    void SendFormation(BaseBattle&, const Ints& entry, int ms);
    void Create(BaseBattle&, const Newcomer&);

    std::vector<Newcomer> coming_;
    float sinceTick_{};        // seconds
    int allTake_{}, ticks_{};  // ms of all waves; of the whole battle
    bool isEnd_{}, isCalledOff_{};
};
}
