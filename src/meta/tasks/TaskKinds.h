#pragma once

#include "meta/activities/Define.h"
#include "meta/player/Define.h"
#include "meta/shop/Define.h"
#include "meta/tables/ActivityTables.h"
#include "meta/tasks/Define.h"

namespace ZavUroz {

// What one task asks for: the parameters of its row. Those that it lacks are 0.
struct TaskAim {
    explicit TaskAim(const TaskCfg&);
    int first{}, second{};
    bool isToday{};  // only what was done today counts
};

// How a parameter reads in the task's title.
enum class TaskWord { None, Number, Level, Camp, Item, Technology, Box, Quality, Money, Price };

// A kind of task, one row of the table in TaskKinds.cpp.
struct TaskKind {
    TaskDefine::TaskType Type{};
    int TaskAim::*Target{};                      // how much it takes; none: once is enough
    int (*Done)(const TaskAim&){};               // since the first day or since this morning, or as things stand now
    bool (*Counts)(const TaskAim&, int what){};  // whether this item, box, quality … is meant; none: all are
    std::optional<PlayerSystemUnlock> System{};  // closed: the task waits for it
    std::optional<PlayerSystemUnlock> Way{};     // where it is done
    std::optional<EShopModule> Section{};        // of the shop, if that is where
    std::optional<EActivityType> Event{};        // that it is about
    bool IsFought{};                             // it is done in the battles of the campaign
    TaskWord Words[2]{};                         // the parameters in its title
};

const TaskKind& KindOf(TaskDefine::TaskType);
const TaskKind& KindOf(const TaskCfg&);
bool IsOpen(const TaskKind&);                 // the part of the game that it is about
std::string TitleOf(const TaskCfg&);          // in the player's language
std::string AmountText(const TaskCfg&, int);  // money is counted in cents

// Days with a payment of at least so much (0: any), from this one on. `more` is being paid right now.
int GetCumulativeRechargeDays(int amount, int sinceDay, int more = 0);

}
