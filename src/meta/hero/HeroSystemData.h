#pragma once

#include "data/DataBlock.h"
#include "meta/hero/Define.h"
#include "meta/hero/HeroData.h"

#include <map>

namespace ZavUroz {

// The heroes that the player owns. A record moves when others join: remember its Uid, never its address.
class HeroSystemData : public DataBlock {
public:
    HeroSystemData() : DataBlock("HeroSystem_DB") {}
    static HeroSystemData& Ins();

    Prop<eng::OrderedMap<HeroUid, HeroData>> AllHeros{this, "AllHeros"};
    Prop<int> HeroId{this, "HeroId"};  // the last Uid given out

    HeroUid CreateHero(HeroCid);
    void RemoveHero(HeroUid);  // out of the formation too
    const HeroData* GetHero(HeroUid) const;
    HeroData* EditHero(HeroUid);  // to change it; saved by itself

    // The best first, by what the player sorts for. Those outside the formation only, if asked.
    std::vector<HeroUid> SortHero(SortModeType, bool chooseUnDressed = false) const;

    // For tasks
    int GetCumulativeHeroLevel(int num) const;  // of the `num` greatest
    int GetHerosLvCount(int lv) const;          // heroes of at least this level

    eng::Signal<> Added;  // somebody joined
    // Kinds (HeroCfg.HeroType) of whom nobody was there, until they are introduced, and the frame in which they came
    std::map<int, long> Newcomers;
};

// Where a hero stands in a sorted list: smaller comes first.
using HeroRank = std::array<int, 6>;
HeroRank RankOf(const HeroCfg&, int lv, SortModeType);

}
