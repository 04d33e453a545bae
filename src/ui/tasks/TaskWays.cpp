#include "ui/tasks/TaskWays.h"

#include "data/sdk/TAParams.h"
#include "data/sdk/TASDK.h"
#include "framework/UIManager.h"
#include "meta/common/SimTools.h"
#include "meta/player/PlayerManager.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/common/CityEntry.h"

namespace ZavUroz {

namespace {

constexpr const char* campaign = "MainLevel";

bool Enter(const TaskKind& kind) {
    auto& player = PlayerManager::Ins();
    SystemUnlockStruct why;
    if (kind.System && !player.CheckSystemUnlock(*kind.System, &why, true)) {
        player.SystemUnlockHud(why, true, true);
        return false;
    }
    if (kind.Event) {
        const bool isOpen = EnterActivity(*kind.Event);
        if (!isOpen) SimTools::Refuse("Event_Later");
        return isOpen;
    }
    const bool isThere = kind.IsFought  ? UIManager::Ins().ShowWindowWithName(campaign) != nullptr
                         : kind.Section ? GoTo(*kind.Section)
                                        : kind.Way && GoTo(*kind.Way);
    if (isThere) LeaveActivities();  // from there he comes back to the garden, not to the fair
    return isThere;
}
}

bool HasWay(const TaskKind& kind) {
    if (kind.Event) return HasWindow(*kind.Event);
    return kind.IsFought ? UIManager::IsRegistered(campaign) : kind.Way && CanGoTo(*kind.Way);
}

bool Follow(const TaskKind& kind, int task) {
    const bool isThere = Enter(kind);
    if (isThere) TASDK::Ins().Track(ta::TaskJump{.task_id = task});
    return isThere;
}

}
