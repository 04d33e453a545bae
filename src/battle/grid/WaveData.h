#pragma once

#include "battle/Define.h"
#include "battle/grid/BagGrid.h"
#include "engine/fields.h"

namespace DAded {
FIELDS(BagItem, Type, Id, Star, Weight, IsAd, IsBuy, IsGift, FrozenRound, SpecialItemId)

struct HeroDeeds {
    int Cid{};
    std::string Icon{};
    std::int64_t Damage{}, Heal{};
};
FIELDS(HeroDeeds, Cid, Icon, Damage, Heal)

// A battle of the campaign between two waves, so that it could be taken up again. No way of the game writes one yet.
struct WaveData {
    int LevelId{}, WaveIndex{};
    std::vector<std::string> UnlockNodes{};                       // "x_y"
    eng::OrderedMap<std::string, BagItem> SelectedBagItemDict{};  // by their first cell
    std::vector<BagItem> UnselectedBagItems{};                    // in the row, during a wave those that nobody took
    BagItem CacheBagItem{};                                       // in the basket; without a type there is none
    int SilverCoin{}, TotalSliverCoin{}, Hp{}, Exp{}, Lv{1}, AdRefershCount{};
    eng::OrderedMap<std::string, HeroDeeds> StatisticsDic{};  // by their Cid
    eng::OrderedMap<int, int> SkillRandomPool{};              // card, how often
    int ResidueRefreshTimes{}, ResidueGetAllTimes{};
};
FIELDS(WaveData, LevelId, WaveIndex, UnlockNodes, SelectedBagItemDict, UnselectedBagItems, CacheBagItem, SilverCoin,
       TotalSliverCoin, Hp, Exp, Lv, AdRefershCount, StatisticsDic, SkillRandomPool, ResidueRefreshTimes,
       ResidueGetAllTimes)

void SaveWaveData(const BaseBattle&);
std::optional<WaveData> GetWaveData();        // none: there is none, or it cannot be read
void LoadWave(BaseBattle&, const WaveData&);  // into one that has been loaded and has not begun
void ClearWaveData();                         // it was left, or is over

// Who sets this and starts the battle of that level goes on with it there, once.
struct WaveAskedFor {
    std::optional<WaveData> data{};
};
void LoadWaveAskedFor(BaseBattle&);

}
