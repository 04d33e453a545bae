#include "ui/tasks/TaskWays.h"

#include "data/sdk/TAParams.h"
#include "data/sdk/TASDK.h"
#include "framework/UIManager.h"
#include "meta/common/SimTools.h"
#include "meta/player/PlayerManager.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/campaign/MainLevelWindow.h"
#include "ui/common/CityEntry.h"

namespace ZavUroz {

namespace {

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
    const bool isThere = kind.IsFought  ? GoTo(EMainBtnTag::Combat) && UIManager::Ins().ShowWindow<MainLevelPresenter>()
                         : kind.Section ? GoTo(*kind.Section)
                                        : !kind.Way || GoTo(*kind.Way);  // some ask for nothing but to be here
    if (isThere) LeaveActivities();  // from there he comes back to the garden, not to the fair
    return isThere;
}
}

bool Follow(const TaskKind& kind, int task) {
    const bool isThere = Enter(kind);
    if (isThere) TASDK::Ins().Track(ta::TaskJump{.task_id = task});
    return isThere;
}

}
