#pragma once

#include "data/DataBlock.h"
#include "framework/BaseManager.h"
#include "meta/modes/Define.h"
#include "meta/tables/ModeTables.h"
#include "meta/tasks/Define.h"

namespace ZavUroz {

// Today's challenge, and how far the player has come in it.
class DailyChallengeData : public DataBlock {
public:
    DailyChallengeData() : DataBlock("DailyChallengeDaya") {}

    Prop<int> Score{this, "Score"};                    // today's points open the boxes
    Prop<int> IsChallenged{this, "IsChallenged"};      // the cards of the very first day were given
    Prop<int> MaxLayerDaily{this, "MaxLayerDaily"};    // only reported
    Prop<int> MaxLayerWeekly{this, "MaxLayerWeekly"};  // the furthest wave of the week: a sweep is worth it
    Prop<int> ChallengeTimes{this, "ChallengeTimes",
                             GameConfig::DailyChallengeConfig::FreeDailyChallengTimes};  // tries left
    Prop<int> BuyTimes{this, "BuyTimes"};                                                // bought today
    Prop<int> ChallengeLevel{this, "ChallengeLevel"};  // XLevelCfg that pays for its waves
    Prop<int> MapLevelID{this, "MapLevelID", 1};       // MapTitleCfg of its ground
    Prop<Ints> BoxRewardList{this, "BoxRewardList"};   // 1: this box is taken
    Prop<Ints> MonsterList{this, "MonsterList"};       // XMonsterCfg, the last one leads
    Prop<Ints> BossList{this, "BossList"};             // XMonsterCfg; empty: today is not rolled yet
    Prop<Ints> BuffList{this, "BuffList"};             // SkillListCfg: a gift, then nuisances
};

// Each day other pests, a gift and a nuisance. Two tries a day bring points for every wave reached, and the points open
// three boxes. Who has a result this week may sweep instead of fighting.
class DailyChallengeManager : public BaseManager<DailyChallengeManager> {
public:
    DailyChallengeManager();
    void Init() override;

    DailyChallengeData& Data;
    const FightDayCfg& GetCurDifficultyCfg() const;  // the only one that is played

    void CheckContent();                 // rolls what today's battle is made of, if that is missing
    int CalScoreByWave(int wave) const;  // points of a try that reaches this wave

    enum class Way { Fight = 1, Sweep };
    bool Challenge(Way);        // pays for a try; false: there is none, or too few tickets
    bool Sweep();               // the week's best run once more, with all that its waves pay
    void AddResult(int waves);  // a battle has ended in that wave
    bool BuyTry();              // for diamonds; false: too few, and the player knows where there are more
    eng::Task<bool> WatchForTry();
    DailyChallengeState GetState() const;

    TaskDefine::TaskBoxState GetBoxState(int box) const;
    bool ReceiveBox(int box, eng::Vec3 from);  // its rewards fly from there
    bool HasSomethingToDo() const;             // no try used yet, or a box is ready

private:
    void ResetData(bool isNewWeek);
    void RandomBuff();
};

}
