#pragma once

#include "data/DataBlock.h"
#include "framework/BaseManager.h"
#include "framework/Listed.h"
#include "meta/activities/Define.h"
#include "meta/city/Define.h"
#include "meta/common/Records.h"
#include "meta/tables/ActivityTables.h"

namespace ZavUroz {

// A kind of event that comes and goes: what its rounds begin and end with, and when its buttons have a red dot. Each
// feature lists its own beside its rules:
//
//   const Listed wheel{Activity{.Type = EActivityType::DragonTreasure,
//                                       .Begin = [](const ActiveCenterCfg& round) { Wheel().Begin(round.ID); },
//                                       .End = [] { Wheel().Reset(); },
//                                       .HasNews = [] { return Wheel().IsFree(); }}};
//
// and its window, which opens without arguments, in ui/activities/ActivityWindow.h.
struct Activity {
    EActivityType Type{};
    void (*Begin)(const ActiveCenterCfg& round){};  // once for each round
    void (*End)(){};      // once for each round. Its row may be gone from the table: forget all that was counted
    bool (*HasNews)(){};  // only asked while a round runs
    std::vector<RewardShow> (*TakeLeft)(){};  // before its end: presents that he has earned and not taken
};

struct ActivityData {
    int ActivityId{};  // ActiveCenterCfg
    std::int64_t EndTimestamp{};
};
FIELDS(ActivityData, ActivityId, EndTimestamp)

class OperationActivityData : public DataBlock {
public:
    OperationActivityData() : DataBlock("OperationActivity_DB") {}
    Prop<eng::OrderedMap<int, ActivityData>> ActivityDatas{this, "ActivityDatas"};  // by EActivityType
};

int GroupOf(const ActiveCenterCfg&);  // events of a group share a button in the city; 0: it has its own
int PlaceInGroup(const ActiveCenterCfg&);

// A button in the city, which leads to one event or to several that belong together.
struct ActivityShow {
    bool IsGroup{};
    int GroupId{};  // of one event: ActiveCenterCfg
    std::string GroupUI{};
    std::string GroupRule{}, GroupSumTitle{}, GroupOpenTitle{};  // text keys
    std::string GroupShow{};                                     // picture
    bool IsShowCount{};                                          // the time left stands on it
    ActivePosition Position{};
    std::vector<EActivityType> ActivityTypes{};  // those that run, in their order within the group
};

// The calendar of events. Which round of each kind runs is decided whenever the player comes into the city, by the
// server's clock; before that is known nothing begins or ends. A round that ends while he is there stays usable until
// he comes back, only its button goes.
class OperationActivityManager : public BaseManager<OperationActivityManager> {
public:
    OperationActivityManager();
    void EnterScene(BaseScene*) override;

    OperationActivityData& Data;
    void UpdateAllOperationActivites();

    bool IsActivityOpen(EActivityType) const;
    const ActiveCenterCfg* GetRound(EActivityType) const;  // the one that runs: its names, its RoundID. Null: none
    std::int64_t GetActivityEndTime(EActivityType) const;  // Unix seconds; 0: it does not run
    std::int64_t GetSecondsLeft(EActivityType) const;      // 0: it is over
    int GetMissingLevel(EActivityType) const;              // it runs for those of this level; 0: for nobody, or for him
    std::int64_t GetSecondsIn(EActivityType) const;        // since its round began
    int GetDayInActivity(EActivityType) const;             // whole days of them
    bool IsDue(EActivityType) const;                       // there is a round for him now: it opens when he comes home
    std::optional<int> GetDaysToNext(EActivityType) const;  // begun days until its next round; 0: not yet
    BtnState GetBtnState(EActivityType) const;

    const std::vector<ActivityShow>& Shows() const { return shows_; }
    int ClickGroupId{};  // whose window was opened last
    const ActivityShow* FindShow(int groupId) const;
    std::int64_t GetEndTime(const ActivityShow&) const;  // of the last of its events
    BtnState GetBtnState(const ActivityShow&) const;

private:
    void Open(const ActiveCenterCfg&);
    void Close(EActivityType);
    void AddShow(const ActiveCenterCfg&);

    std::vector<ActivityShow> shows_;
};

}
